#pragma once

#include <cstdint>

// The level pass. There is none yet.
struct ActiveTicket {
  static int64_t updateActivityTime() { return -1; }  // seconds left; -1 without a pass
};
