#pragma once

#include <vector>

#include "engine/sprite.h"
#include "game/ActivityMsg.names.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}  // namespace Message
class Image;
class Text;

// Who has most points in an activity, and what the best get.
class RankManager : public BaseWindow {
 public:
  static Ref<RankManager> instance;

  Shared<const ScoreRankInfo> ownInfo;  // the player's, if he is in the list
  int sectype = 0;                      // the page: 0 for the ranking, 1 for the rewards
  int activeType = 0;                   // the activity
  Shared<const ScoreRankRewardRes> rewardRes;

  RankManager() { asks = Asks::ByItself; }
  void ActiveType(int activity) { activeType = activity; }
  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void updateMode(int mode);
  void requestRankList();
  void askAgain() override;
  void requestRankBonus();
  void updateRankList(Shared<const ScoreRankRes> res);
  void updateRankBonusList(Shared<const ScoreRankRewardRes> res);
  void showHelp();
  void close();
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void appears() override;

 private:
  void askForPage();  // the one that is shown
  void showPlace(SceneObject& row, Image& medal, Text& number, int rank);
  void showOwn(const ScoreRankRes& res, const Sprite& unit);

  Bound<SceneObject> rankCell, rankBonusCell, rankBonusItemCell;  // templates
  Bound<SceneObject> rankContent, ownNode;
  Bound<Text> ownRank, ownScore, ownName, rankTip, rewardTip, scoreTip;
  Bound<Image> ownScoreUnit, ownRankIcon, btnRank, btnReward;
  Sprite btnSec, btnUnSec;                     // a tab that is chosen, and another one
  std::vector<Sprite> rankIcon, rankCellIcon;  // medals of the first three, and what their rows stand on
  Sprite ordinaryRow;
};
