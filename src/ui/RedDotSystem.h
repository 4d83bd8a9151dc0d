#pragma once

// Badges that tell where something waits for the player. There are none yet.
namespace Pim {

struct RedDotDefine {
  enum : int { MainTrain = 6, MainExpress = 18, MainPort = 19, MainSteal = 21 };
};

struct RedDotSystem {
  static void UpdateRedDotState(int /*badge*/) {}  // what it depends on has changed
};

}  // namespace Pim

struct RedDotDataMgr {
  inline static bool Main_Steal_isRead = true;  // nobody's fields are open to the player
};
