#pragma once

#include "engine/time.h"

// Long work in a routine leaves most of each frame to the others:
// if (pace.spent()) co_await endOfFrame();
class Pace {
 public:
  // Whether this frame's share is used up.
  bool spent() {
    constexpr double share = 0.006;  // seconds
    const double now = Clock::seconds();
    if (frame != Time::frame) {
      frame = Time::frame;
      began = now;
    }
    return now - began >= share;
  }

 private:
  int64_t frame = -1;
  double began = 0;
};
