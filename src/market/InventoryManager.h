#pragma once

#include "core/orderedMap.h"
#include "net/msg.h"
#include "protocol/messages.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}

// What the player holds, as the server tells it: nothing in the client adds or takes items by itself. The
// bag's window will be of this class.
class InventoryManager : public BaseWindow {
 public:
  static Ref<InventoryManager> instance;

  // Main thread only. Counts are whole numbers.
  inline static OrderedMap<int, double> itemDic;
  inline static OrderedMap<int, int64_t> itemLimitTime;  // when items expire, in server seconds
  inline static int nowtotalnum = 0;                     // units that take room in the warehouse
  static int inquireAmount(int id);                      // 0 for what the player has none of

  inline static int sortIndex = 0;  // the bag's open tab
  // The item that is being sold, or `awaitsReward`: money that comes meanwhile is shown on its way to the
  // bar.
  static constexpr int awaitsReward = 99999;
  inline static int sellOperateId = -1, priceType = -1;

  // Put off until the pop-up that is open has closed, which then calls showPutOff().
  using Shown = std::shared_ptr<const ItemShowRes>;
  inline static Shown CurryLevelUp, CurryBonus;
  static void showPutOff();

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void loadRes(const ItemChangeRes& change);
  static void Clear();
  static void members(Class&);

 private:
  static double take(const ItemInfo& item);
  static void showGain(int item, double gain);
  static void countRoom();
  static void show(const Shown& shown);
  static void showBonus(const Shown& bonus);
  static void showLevelUp(const Shown& rewards);
  inline static bool told = false;  // that the first list has come, once for each login
};
