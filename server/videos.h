#pragma once

#include <map>

#include "game.h"
#include "game/Vedio.pb.h"

// The videos of a player: player.of<Videos>().
struct Videos {
  std::map<int, int> left;             // today, by module
  int64_t day = 0;                     // since 1970
  protocol::RewardAdStartReq started;  // the one that is being watched
};
