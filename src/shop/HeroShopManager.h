#pragma once

#include "game/Item.names.h"
#include "ui/BaseWindow.h"

class Text;

// The talent market: one thing that stands out and six more, each day others. ShopManager hears its replies.
class HeroShopManager : public BaseWindow {
 public:
  static Ref<HeroShopManager> instance;
  Ref<UBuilding> currentBuilding;  // the market that was opened last

  void onClose();
  void onClickHelp();

  void sendGoodsRequest();
  void askAgain() override { sendGoodsRequest(); }
  void checkTime(bool immediately);
  void UpdateCommodity(Shared<const ShopGoodsRes> reply);
  void showGetItem(Shared<const ShopGoodsBuyRes> reply);

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void stands() override;
  bool closes() override;
  void closed() override;

 private:
  SceneObject* cell(int index);
  void showCommemorative(bool shown);

  Ref<SceneObject> commemorative;  // its amount in the bar
  Bound<SceneObject> heroItem, itemContent;
  Bound<Text> itemTip;
  int64_t nextUpdateTime = -1;  // server seconds
};
