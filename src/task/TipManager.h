#pragma once

#include "engine/class.h"
#include "game/General.names.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}

// Celebrates what the server finds worth it: so far the tasks that the player has completed.
struct TipManager {
  enum Type : int { task = 2 };

  // Waits while something else is celebrated. A later one takes its place.
  inline static Shared<const GeneralTipRes> TipRes;

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);
  static void handler(const GeneralTipRes& res);
  static void Clear() { TipRes = nullptr; }

  static void members(Class&);
};
