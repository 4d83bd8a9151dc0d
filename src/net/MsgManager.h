#pragma once

#include <atomic>
#include <vector>

#include "net/msg.h"

namespace Tarn {

// Events from the server, on their way to their listeners.
struct MsgManager {
  inline static std::vector<MSG> forwardMsgList;  // kept back until KeyMsgOver
  inline static std::atomic<bool> KeyMsgOver = false;

  static void RegisterForwardMsg(MSG msg) { forwardMsgList.push_back(msg); }
};

}  // namespace Tarn
