#pragma once

#include "engine/time.h"

// The seconds of this frame for a game that can pause or hurry. Whatever appears around it goes on as ever.
inline float secondsPlayed() {
  return Time::delta * Time::scale;
}
