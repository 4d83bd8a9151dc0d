#pragma once

#include <utility>

#include "engine/time.h"

// For what goes on while the program sleeps: frames leave pauses out.
class Lap {
 public:
  float next() {  // seconds since the last call
    const int64_t now = Clock::evenMillis();
    return float(now - std::exchange(last, now)) / 1000;
  }

 private:
  int64_t last = Clock::evenMillis();
};
