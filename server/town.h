#pragma once

#include <map>
#include <string>

#include "building/BuildingType.h"
#include "game.h"

namespace protocol {
class BuildingInfo;
}

// What stands in a player's town, by number: player.of<Standing>(). Plots of land are in it once they have
// been opened.
struct Standing {
  enum State : int { Broken = -1, Idle, Working, Removed };  // as the client knows them
  struct Building {
    int type = 0, x = 0, y = 0;
    int level = 1;
    int state = Idle;
    int64_t start = 0, end = 0;  // of its work, by the server's time
    int experience = 0;          // for its end
    int helps = 3;               // that visitors can still give

    // What is ready needs none.
    int helpsLeft(int64_t now) const { return state == Working && end <= now ? 0 : helps; }
  };
  std::map<int, Building> buildings;

  Standing() { take("home"); }
  // Puts up what is drawn in one of towns/*.buildings, in place of all that stood before.
  void take(const std::string& drawing);
  int add(const Building& building);  // gives it a number
};

void describe(int id, const Standing::Building& building, int64_t now, protocol::BuildingInfo& out);
// Each day visitors can help all buildings anew.
void renewHelps(Player& host, int64_t now);

int kindOf(int buildingType);  // one of Tarn::Ids::BUILDING_CODE

// The first of a few neighbours, whom the server plays itself.
constexpr int neighbour = 9001;
bool isNeighbour(int id);
// Somebody who lives somewhere, with his town in order; none for a number that nobody has.
Player* resident(Server& server, int id);

// Sends the player to another one's town, or home to the own one.
void visit(Player& player, int host, Reply& reply);
// Whether the player's client shows his own town. It would put news of that into another one's.
bool isAtHome(Player& player);
