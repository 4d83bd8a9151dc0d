#pragma once

#include <cstdint>

#include "core/OrlDebug.h"
#include "protocol/messages.h"

// The level pass. There is none yet.
struct ActiveTicket {
  static int64_t updateActivityTime() { return -1; }  // seconds left; -1 without a pass
  static void updateActivityInfo(const ActivityInfo&) { OrlDebug::Log("there is no level pass yet"); }
};
