#pragma once

#include "core/orderedMap.h"
#include "engine/sprite.h"
#include "game/ActivityMsg.names.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}
class Image;
class SnowSeasonActivityGroup;
class SnowSeasonBonusGroup;
class SnowSeasonBonusTerm;
class SnowSeasonRankTerm;

// The snow season: what there is to eat, to live in and to play with, each a group with tasks, a shop and a
// ranking. The window appears only once the server has told what the season consists of.
class SnowSeasonManager : public BaseWindow {
 public:
  static const std::string snowseasonPage;
  static const std::vector<std::string> pageIdList;  // of the groups

  int groupIndex = -1;

  SnowSeasonManager() { asks = Asks::ByItself; }
  void ShowWindow(int type, bool needEffect, Ref<UBuilding> manager, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void onClickClose();
  void onClickChangeGroup(int groupIndex);
  void onClickChangeActivity(int index);
  void updateGroup(int groupIndex, bool force);
  void askAgain() override;
  void initUI(const ActivityNodeInfo& info);
  void showTerm(int page);  // what the exchange is about, or the ranking

  void initListener();
  void clearListener();
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override { initListener(); }
  void destroyed() override { clearListener(); }
  static void members(Class&);

 private:
  std::string tag() const;
  void opened(const Shared<const ActivityNodeRes>& reply);

  std::vector<Ref<Image>> modeBtns;
  std::vector<Sprite> btnSps;  // of the tabs: first as they are, then as they are when chosen
  Bound<SnowSeasonActivityGroup> eatGroup, liveOrPlayGroup;
  Bound<SnowSeasonBonusGroup> rankOrBonusGroup;
  Bound<SnowSeasonBonusTerm> bonusTerm;
  Bound<SnowSeasonRankTerm> rankTerm;
  Action checkcallback;                                             // shows the window
  OrderedMap<std::string, Shared<const ActivityNodeInfo>> infoDic;  // the groups by their pages
};
