#pragma once

#include "engine/time.h"

// How fast the mini game goes that is played; 0 while it pauses. Whatever appears around it goes on as ever.
inline float gamePace = 1;

// The seconds of this frame, as the game counts them.
inline float secondsPlayed() {
  return Time::delta * gamePace;
}
