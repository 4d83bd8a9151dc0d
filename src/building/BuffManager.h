#pragma once

#include <string>
#include <vector>

#include "engine/class.h"
#include "engine/signal.h"
#include "game/Buff.names.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}

// What speeds the player's buildings up, or makes them yield more, for a time. The server tells all of it at
// once; what has ended goes by itself.
struct BuffManager {
  struct Buff {
    int id = 0;
    std::string name, des;
    std::vector<int> buildingList;  // the types that it helps; empty for all
    int64_t endTime = 0;            // in server seconds

    static void members(Class&);
  };
  using Buffs = std::vector<Shared<Buff>>;

  inline static Buffs buffList;  // in force
  inline static Signal<const Buffs&> changed;
  static bool updateBuffTime();  // takes out what has ended; true when there was something
  static void end(const Shared<Buff>& buff);
  static void updateBuffList(const GlobalBuffsRes& buffs);

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void members(Class&);
};
