#pragma once

#include <map>

#include "engine/component.h"
#include "net/msg.h"

namespace Message {
class MessageEvent;
}

// Leads new players by the hand. There is no guide yet.
class Guide : public Component {
 public:
  static Ref<Guide> instance;
  inline static bool guiding = false;  // a step is shown

  // Steps done, by group. Until there is a guide, every player counts as having done some.
  inline static std::map<int, int> guidelist;
  static bool hasGuide() { return true; }
  static void initListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);
  static void Clear();

  void lockOperation();  // the player's clicks do nothing
  void unlockOperation();

  static void members(Class&);

 private:
  inline static bool told = false;  // that its list has come, once for each login
};
