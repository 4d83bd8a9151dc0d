#pragma once

#include <map>

#include "game.h"
#include "game/Vedio.pb.h"

// The videos of a player: player.of<Videos>().
struct Videos {
  std::map<int, int> left;             // today, by module
  int64_t day = 0;                     // since 1970
  protocol::RewardAdStartReq started;  // the last one
  bool seen = false;                   // to its end
  std::map<int, int> rewards;          // seen to the end and not yet used, by module
};

// Whether the player has seen a video for this; it counts once.
bool useVideo(Player& player, int module);
// It has brought nothing: the player can watch another one today.
void returnVideo(Player& player, int module, int64_t now);
