#pragma once

#include <vector>

#include "core/orderedMap.h"
#include "engine/class.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}

namespace Pim {

// What a badge tells of. Templates name the badge that they show.
ENUM(RedDotDefine, None = 0, MainTask = 1, MainAchieve = 2, MainInventory = 5, MainTrain = 6, MainHero = 7,
     MainBuilding = 8, MainUnLockDiKuai = 9, MainNewFriend = 16, MainActivity = 17, MainExpress = 18,
     MainPort = 19, MainDraw = 20, MainSteal = 21, MainRecommendTask = 22, MainSign = 23, MainBaseBtn = 33,
     MainChargeBtn = 34, MainMail = 101, MainNotice = 102, MainTaskState = 103, MainShop = 104,
     MainWelfare = 105, BUilding_Gound = 201, BUilding_PaveMent = 202, BUilding_FloorTile = 203,
     BUilding_Breed = 204, BUilding_Factory = 205, BUilding_Decorate = 206)

// A plain dot; a number summed up from the badges below; a number that the badge's rule counts.
ENUM(RedDotType, Normal, RedDotNodeNum, RedDotDataNum)

// A badge. Its state is worked out by its rule, and shown by whoever listens.
struct RedDotTreeNode {
  RedDotType redDotType = RedDotType::Normal;
  RedDotDefine parentNode = RedDotDefine::None;
  RedDotDefine node = RedDotDefine::None;
  bool redDotActive = false;
  int redDotCount = 0;
  void (*logicHander)(RedDotTreeNode* node) = nullptr;
  Signal<RedDotType, bool, int> OnRedDotActiveChange;  // type, active, count

  bool RefreshRedDotState();
  int RefreshRedDotCount();
  static void members(Class&);
};

// All badges. Whoever has changed what a badge depends on, says so with UpdateRedDotState.
struct RedDotSystem {
  using onChange = Delegate<RedDotType, bool, int>;
  inline static OrderedMap<RedDotDefine, RedDotTreeNode> mRedDotLogicDic;

  static void InitlizateRedDotTree(std::vector<RedDotTreeNode> nodelist);
  static void clearListener();
  static OrderedMap<RedDotDefine, RedDotTreeNode*> GetmRedDotLogicDic();  // for scripts
  static void UpdateRedDotState(RedDotDefine redkey);                     // and of all badges above it
  static void RegisterRedDotChangeEvent(RedDotDefine redKey, onChange changeEvent);
  static void UnRegisterRedDotChangeEvent(RedDotDefine redKey, onChange changeEvent);
  static int GetChildNodeRedDotCount(RedDotDefine redKey);
  static void ComputeChildRedDotCount(RedDotDefine redKey, int& childRedDotCount);
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void members(Class&);
};

}  // namespace Pim
