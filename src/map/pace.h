#pragma once

#include "engine/time.h"

// Long work in a routine leaves most of each frame to the others:
// if (pace.spent()) co_await endOfFrame();
class Pace {
 public:
  // Whether this frame's share is used up; a new one begins with the answer.
  bool spent() {
    constexpr double share = 0.012;  // seconds
    const double now = Clock::seconds();
    if (now - began < share) return false;
    began = now;
    return true;
  }

 private:
  double began = Clock::seconds();
};
