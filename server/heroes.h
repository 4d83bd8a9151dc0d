#pragma once

#include <map>
#include <set>

#include "game.h"
#include "game/heroMsg.pb.h"

// The heroes of a player: player.of<Roster>().
struct Roster {
  std::map<int, protocol::HeroInfo> all;
  std::map<int, protocol::HeroFavor> favors;  // by model
  std::set<int> told;                         // whom the client has in its list
  std::map<int, int> unseen;                  // drawn last: the client may not have heard of it
  int drawn = 0;                              // today
  int64_t day = -1;
};

// A hero who has lived there before.
protocol::HeroInfo& settle(Player& player, int model, int star);
// New heroes of a model come to the player's town.
void hire(Player& player, int model, int count, Reply& reply);
// With each login: what was drawn when the line broke.
void tellDraws(Player& player, Reply& reply);
// All of them, for the client's list.
void tellHeroes(Player& player, protocol::HeroInfosRes& out);
