#pragma once

#include "core/orderedMap.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace protocol {
class ItemChangeRes;
class ItemInfo;
class ItemShowRes;
}  // namespace protocol
using namespace protocol;

namespace Message {
class MessageEvent;
}  // namespace Message
class ExchangeItem;
class Image;
class ItemPackUse;
class ItemUse;
class NotEnoughUIManager;
class SellBoard;
class Text;

// What the player holds, as the server tells it: nothing in the client adds or takes items by itself. The
// warehouse, in which the player sees it all, is the window of this class.
class InventoryManager : public BaseWindow {
 public:
  static Ref<InventoryManager> instance;

  // --- The store. Main thread only; counts are whole numbers ---
  inline static OrderedMap<int, double> itemDic;
  inline static OrderedMap<int, int64_t> itemLimitTime;  // when items expire, in server seconds
  inline static int nowtotalnum = 0;                     // units that take room in the warehouse
  static int inquireAmount(int id);                      // 0 for what the player has none of
  void updateItemData(int ID, int increment);            // until the server tells the next count

  inline static int sortIndex = 0;  // the window's open tab
  // The item that is being sold, or `awaitsReward`: money that comes meanwhile is shown on its way to the
  // bar.
  static constexpr int awaitsReward = 99999;
  inline static int sellOperateId = -1, priceType = -1;

  // Put off until the pop-up that is open has closed, which then calls showPutOff().
  using Shown = Shared<const ItemShowRes>;
  inline static Shown CurryLevelUp, CurryBonus;
  static void showPutOff();

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void loadRes(const ItemChangeRes& change);
  static void Clear();

  // --- The window, in InventoryManager.window.cpp ---
  void showInventory();  // shows everything anew
  void changeSort(int sort);
  void Resort();     // if it is open
  void updateNum();  // the room has changed
  void onItemClick(int itemId, int itemNum);
  void checkSellStatus();  // after a sale
  void GetGoldNode();      // borrows the amounts of the main screen, and
  void onClose();          // gives them back
  void onClickHelp();
  void onClickClose();
  static std::string getItemNameByID(int id);

  // --- More room, in InventoryManager.upgrade.cpp ---
  bool IsNotEnough = false;  // something is missing for it
  void checkPriceInfo();  // what the next upgrade costs, and the badges that depend on what the player holds
  void toShowUpgrade();
  void hideUpgrade();
  void requestUpgrade();
  void UpdateDateShow();  // what was missing has been bought
  void onBuildingUpgrade(bool islevelUp) override;

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

  Bound<SceneObject> recycleIcon;  // to which vouchers fly

 protected:
  bool opens(Ref<UBuilding> building) override;
  void appears() override;
  void stands() override;
  bool closes() override;

 private:
  static double take(const ItemInfo& item);
  static void showGain(int item, double gain);
  static void countRoom();
  static void show(const Shown& shown);
  static void showBonus(const Shown& bonus);
  static void showLevelUp(const Shown& rewards);
  static void refreshOthers();
  inline static bool told = false;  // that the first list has come, once for each login

  void showCells();
  void showCell(SceneObject& cell, int item);
  void showRoom();
  void showRecycled();
  void closePanels();
  void checkUpgrade();
  void checkLand();

  Net::Awaited upgrade;

  std::vector<int> listed;  // what the open tab shows
  int cells = 0;            // of which so many have one

  std::vector<Ref<SceneObject>> btn;  // the tabs
  Bound<SceneObject> content;         // the cells
  Bound<Text> itemNum, recycleText;
  Bound<Image> roomBar, recycleProgress;
  Bound<SellBoard> sellBoard;
  Bound<ExchangeItem> exchangeBoard;
  Bound<ItemUse> itemUseBoard;
  Bound<ItemPackUse> itemPackUseBoard;
  Bound<SceneObject> upgradeBtn, upgradeNode, upgradeCostContent;
  Bound<Text> upgradeTip;
  Bound<NotEnoughUIManager> notEnough;
};
