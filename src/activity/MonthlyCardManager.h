#pragma once

#include "game/Buff.names.h"
#include "game/Pay.names.h"
#include "net/awaited.h"
#include "shop/PayWindow.h"

class Text;

// The window of the monthly card: what it brings every day and all the time, and how long it still runs.
class MonthlyCardManager : public PayWindow {
 public:
  static Ref<MonthlyCardManager> instance;

  MonthlyCardManager() { asks = Asks::AtRest; }
  void InitListener();
  void ClearListener();

  void onClickClose();

  static void requestMonthlyCardInfo();
  void askAgain() override;
  void requestPayState();
  void tryPay();
  void getDailyReward();

  void InitUI();
  void UpdateInfos(Shared<const MonthlyCardInfoRes> reply);
  void UpdateTime();
  static std::string timeLeft(int64_t seconds);  // in its two greatest units, more or less

  void updateGoodsList(Shared<const PayOrdersListRes> reply) override;
  void onPaid(const std::vector<int>& goods) override;
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent) override;

  void created() override;
  void destroyed() override;
  void frame(float) override { UpdateTime(); }
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void stands() override;
  void closed() override { showing = false; }

 private:
  void showState(const MonthlyCardInfoRes& card);

  Bound<SceneObject> bonusContent, baseBuffContent, recommendBuffContent, btnGet, btnBuy;
  Bound<SceneObject> timeNode;  // around the time; without one it is hidden
  Bound<Text> mainTip, dailyTip, timeText, buyPrice;
  Net::Awaited gift;
  int cardGoodsId = 0;
  bool showing = false, isEnd = false;
  bool runs = false;    // the card, as the server said last
  int64_t endTime = 0;  // server milliseconds
};
