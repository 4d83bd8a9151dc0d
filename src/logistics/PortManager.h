#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/sprite.h"
#include "game/ActivityMsg.names.h"
#include "game/Exchange.names.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}
class Button;
class EffectsManager;
class FillTip;
class Image;
class PortTaskitem;
class Text;

// The port's board of orders. It belongs to the port's festival, whose time and score it shows. The badge on
// the main screen is worked out here, too, while the window is closed.
class PortManager : public BaseWindow {
 public:
  static Ref<PortManager> instance;
  Ref<UBuilding> currentBuilding;

  void showHelp();
  void onClickRank();

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);

  // --- The orders ---
  void requestExchangeList(Ref<UBuilding> building);  // of the port that is known, without one
  void requestFill(int id, int index, int repay);
  void sendPortSend(int id);
  void requestRefresh(int id);
  bool freeRefresh() const;
  bool waits(int id, int crate = 0) const;   // for the server, for a crate or the whole order
  void offerMissing(const PortInfo& order);  // what it lacks can be bought
  void requestJewelRefresh(int id);          // asks for its price first
  void onClickJewelRefresh(bool confirm);
  void showFillTip(Ref<PortTaskitem> target, int index);
  void closeFillTip();
  void updateExchangList(Shared<const PortListRes> res);
  void updateTaskInfo(Shared<const PortInfo> info, int refreshnum);  // below 0: as before
  void updateRedDot(Shared<const PortListRes> res);                  // none: the store has changed

  // --- The festival, in PortManager.festival.cpp ---
  void updateActivityInfo(const ActivityInfo& info);
  void updateTime();
  void askAgain() override;  // while it lasts, the orders follow, and then the score and the ranking

  // --- Its score ---
  void requestScoreInfo();
  void updateScoreInfo(Shared<const ScoreInfoRes> infoRes);
  void requestGetPointBonus(int index, int activityId);
  void showScoreBonus(int id);
  void hideScoreBonus();

  void created() override;
  void destroyed() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void stands() override;
  bool closes() override;

 private:
  void answered(const PortInfo& order, bool swapped);
  void showClosed();
  void showCountdown();
  void showRefreshes(int used);
  int swapping() const;  // how many orders are being swapped
  void heardActivities(const ActivityInfosRes& res);
  void replaceOrder(Shared<const PortInfo> info, int refreshnum);
  std::string tag() const;  // by which it knows the answers to its own requests

  Bound<SceneObject> taskListNode, taskListContent, noneTip, stateOpen, stateClose, refreshNode, fillBlank;
  Bound<SceneObject> bonusProcNode, bonusTip;
  std::vector<Ref<Text>> timeTextList;       // two digits each for days, hours and minutes
  std::vector<Ref<SceneObject>> timeEffect;  // stand in their places at first
  std::vector<Ref<SceneObject>> bonusList;   // the steps of the bar
  Bound<Text> leftRefreshTimes, refreshCostNum;
  Bound<Image> refreshUnitIcon, scoreProgress;
  Bound<Button> btnRank;
  Bound<FillTip> fillTip;
  Sprite pointReachBoard, pointUnReachBoard;

  std::vector<Shared<const PortInfo>> lastInfos;            // the orders, by their ids
  std::map<std::pair<int, int>, Net::Awaited> asked;        // by order and crate, or what else it is about
  int leftRefreshNum = 0, refreshNum = 0;                   // free ones left, and all that were used
  int refreshId = 0, refreshCost = 0, refreshCostUnit = 0;  // what the player is asked to pay for
  int activityState = -1;
  int64_t targetTime = 0;  // server seconds; 0 for no countdown
  Shared<const ScoreInfoRes> scoreInfoRes;
  std::vector<ScoreReward> scoreRewardsList;
};
