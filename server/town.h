#pragma once

#include <map>
#include <string>

#include "game.h"

// What stands in a player's town, by number: player.of<Standing>().
struct Standing {
  struct Building {
    int type = 0, x = 0, y = 0;
    int level = 1;
  };
  std::map<int, Building> buildings;

  Standing() { take("home"); }
  // Puts up what is drawn in one of towns/*.buildings, in place of all that stood before.
  void take(const std::string& drawing);
};

// Everybody can visit this player.
constexpr int neighbour = 9001;

// Sends the player to another one's town, or home to the own one.
void visit(Player& player, int host, Reply& reply);
