#pragma once

#include "core/table.h"
#include "game/Pay.names.h"
#include "game/RechargeGift.names.h"
#include "shop/PayWindow.h"

class Text;
struct ChargeJsonData;
struct GiftPckJsonData;

// The annual pass: what it brings, and what it costs. The window opens once the server has told that it can
// be bought.
class AnnualPassManager : public PayWindow {
 public:
  static Ref<AnnualPassManager> instance;
  inline static bool canBuy = false;
  static Row<ChargeJsonData> currentChargeInfo;  // what is to be paid

  AnnualPassManager() { asks = Asks::ByItself; }

  static void initListener();
  static void clearListener();
  static void OnDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void requestAnnualPassInfo();
  void askAgain() override;
  static void Clear();

  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void onClickClose();
  void InitUI();
  void UpdateInfos(Shared<const RechargeGiftInfoRes> reply);
  void requestPayState();
  void tryPay();

  void updateGoodsList(Shared<const PayOrdersListRes> reply) override;
  // Whoever has closed the window wants to pay no more.
  bool takesOrders() const override { return object().active(); }
  void onPaid(const std::vector<int>& goods) override;

  void created() override;
  void frame(float) override;
  static void members(Class&);

 protected:
  void stands() override;
  void closed() override;

 private:
  void showSpecial();

  Bound<SceneObject> bonusContent, detailBoard, targetFromNode, btnBuy;
  Bound<Text> detailTitle, detailDescribe, targetFrom, buyPrice;
  int cardGoodsId = 0;
  bool showing = false, needToShow = false;
  Action initCallBack;              // opens the window
  Row<GiftPckJsonData> spGiftData;  // the special gift
};
