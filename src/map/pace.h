#pragma once

#include "engine/time.h"

// Long work in a routine leaves most of each frame to the others:
// while (pace.spent()) co_await endOfFrame();
// Asked again after the wait, it counts the next frame's work from its beginning.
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
  int64_t frame = Time::frame;
  double began = Clock::seconds();
};
