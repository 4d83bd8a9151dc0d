#pragma once

#include <string_view>

namespace Message {

// Knows the event of each reply, and turns what arrives into events. On any thread.
struct MessageHandlerManager {
  // An id without an event, or bytes that are no such reply, are logged and dropped.
  static void MessageArrived(int msgId, std::string_view datas);
};

}  // namespace Message
