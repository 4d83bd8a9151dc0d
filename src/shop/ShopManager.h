#pragma once

#include <map>

#include "building/BuffManager.h"
#include "game/Item.names.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}
class Image;
class Text;

// The town's shop: goods for what the player has, which change by themselves and, for a price, at once. It
// also hears the replies for the talent market, which sells in the same way.
class ShopManager : public BaseWindow {
 public:
  static Ref<ShopManager> instance;

  void onClickClose();
  void onClickHelp();
  void onClose();  // gives the amounts back

  void sendGoodsRequest();
  void askAgain() override { sendGoodsRequest(); }
  void checkTime(bool immediately);  // the countdown; asks for new goods when they are due
  void updateGoodsList(Shared<const ShopGoodsRes> reply);
  void updateLevelInfo(int count);  // offers one more place behind so many goods
  void updateBuffList(const BuffManager::Buffs& list);

  // --- In ShopManager.trade.cpp ---
  // Says so when the player has too little of something.
  static bool affords(int item, int price);
  static void onBuyGoods(int index, int goodsId, int purchaseType, int price, int buildingId);
  void showGetItem(Shared<const ShopGoodsBuyRes> reply);
  void onClickRefresh();
  void onClickUnlock();
  void RequestBuildingUpgradeReq();
  void onBuildingUpgrade(bool islevelUp) override;
  bool lockOperate(float cdtime);  // true while the last press still counts

  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void appears() override;
  void stands() override;
  bool closes() override;

 private:
  static Ref<UBuilding> shop();

  Bound<SceneObject> listContent, refreshBtn, buffListContent;
  Bound<Text> timeText, refreshPriceText, refreshNum;
  Bound<Image> refreshUnitIcon;
  int64_t nextUpdateTime = -1;  // server seconds
  float requestLockTime = 0;
  int refreshPrice = 0, refreshUnit = 0;
  int offeredAt = 0;  // the level at which one more place was offered
  inline static std::map<std::pair<int, int>, Net::Awaited> purchases;  // by building and place
  Net::Awaited refresh, upgrade;
};
