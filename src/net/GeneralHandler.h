#pragma once

#include <string>

#include "engine/class.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}

namespace Hanlder {

// Hears what belongs to the connection and to no feature: the server's clock, its tips, and its farewell.
struct GeneralHandler {
  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static std::string getCodeDataDesc(int code);  // why, for a code of the server; empty when nothing is known
  static void members(Class&);
};

}  // namespace Hanlder
