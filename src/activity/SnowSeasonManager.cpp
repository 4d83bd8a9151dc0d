#include "activity/SnowSeasonManager.h"

#include <utility>

#include "activity/ActivityManager.h"
#include "activity/SnowSeasonActivityGroup.h"
#include "activity/SnowSeasonBonusGroup.h"
#include "activity/SnowSeasonTerm.h"
#include "activity/snowNodes.h"
#include "building/UBuilding.h"
#include "core/Loom.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "game/ActivityMsg.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "ui/wanted.h"

MEMBERS(SnowSeasonManager, BaseWindow, groupIndex, onClickClose, onClickChangeGroup, onClickChangeActivity,
        updateGroup, initUI, showTerm, initListener, clearListener, modeBtns, btnSps, eatGroup,
        liveOrPlayGroup, rankOrBonusGroup, bonusTerm, rankTerm, ShowWindow, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

const std::string SnowSeasonManager::snowseasonPage = "snowseason";
const std::vector<std::string> SnowSeasonManager::pageIdList{"snowseason_eating", "snowseason_living",
                                                             "snowseason_playing"};

namespace {

constexpr MSG::Id heard[] = {MSG::ActivityInfosRes, MSG::ActivityNodeRes};

}  // namespace

std::string SnowSeasonManager::tag() const {
  return str(object().number());
}

void SnowSeasonManager::initListener() {
  HOTFIX(this);
  MsgManager::listen(heard, this);
}

void SnowSeasonManager::clearListener() {
  HOTFIX(this);
  MsgManager::unlisten(heard, this);
}

// --- Opening: the list of activities, then the season's nodes, then the window ---

void SnowSeasonManager::ShowWindow(int type, bool needEffect, Ref<UBuilding> manager, Action callback,
                                   bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, manager, callback, FromMainUI, RequestCallback);
  want(type);
  initListener();
  checkcallback = mine([=, this] {
    BaseWindow::ShowWindow(
        type, needEffect, manager, [] {}, FromMainUI, mine([this] { updateGroup(0, true); }));
  });
  ActivityManager::requestActivities(tag(), nullptr);
}

void SnowSeasonManager::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  if (msg == MSG::ActivityInfosRes) {
    const auto reply = messageEvent.as<ActivityInfosRes>();
    // The registry may hear of the same list after this window.
    if (reply->msghash() == tag())
      Loom::QueueOnMainThread(mine([this] {
        if (isWanted(type)) want(type);  // the second answer may take as long
        askAgain();
      }));
  } else {
    const auto reply = messageEvent.as<ActivityNodeRes>();
    if (reply->msghash() == tag()) Loom::QueueOnMainThread(mine([this, reply] { opened(reply); }));
  }
}

void SnowSeasonManager::askAgain() {
  const auto season = ActivityManager::getActivity(snowseasonPage);
  if (season && ActivityManager::isActivityOpen(snowseasonPage))
    ActivityManager::requestActivityNodeInfo(season->activityId, tag());
  else
    object().setActive(false);
}

void SnowSeasonManager::opened(const Shared<const ActivityNodeRes>& reply) {
  if (!reply->has_activity()) return object().setActive(false);
  const Action show = std::exchange(checkcallback, nullptr);
  if (!show) return void(infoDic = childrenByPage(reply->activity()));  // it is open
  if (!isWanted(type)) return;
  guarded([&] {
    initUI(reply->activity());
    show();
  });
}

void SnowSeasonManager::initUI(const ActivityNodeInfo& info) {
  HOTFIX(this, info);
  eatGroup->hide();
  liveOrPlayGroup->hide();
  rankOrBonusGroup->hide();
  bonusTerm->hide();
  rankTerm->hide();
  infoDic = childrenByPage(info);
}

void SnowSeasonManager::onClickClose() {
  HOTFIX(this);
  close();
}

// --- Groups ---

void SnowSeasonManager::onClickChangeGroup(int groupIndex) {
  HOTFIX(this, groupIndex);
  updateGroup(groupIndex, false);
}

void SnowSeasonManager::onClickChangeActivity(int index) {
  HOTFIX(this, index);
  updateGroup(index, false);
}

void SnowSeasonManager::updateGroup(int groupIndex, bool force) {
  HOTFIX(this, groupIndex, force);
  if (groupIndex == this->groupIndex && !force) return;
  const auto* found = infoDic.get(pageIdList.at(size_t(groupIndex)));
  const auto info = found ? *found : nullptr;
  this->groupIndex = groupIndex;
  const bool eating = groupIndex == SnowSeasonActivityGroup::eating;
  (eating ? liveOrPlayGroup : eatGroup)->hide();
  (eating ? eatGroup : liveOrPlayGroup)->show(groupIndex, info);
  if (info)
    rankOrBonusGroup->show(info);
  else
    rankOrBonusGroup->hide();
  for (size_t i = 0; i < modeBtns.size(); ++i)
    modeBtns[i]->sprite = btnSps.at(int(i) == groupIndex ? i + modeBtns.size() : i);
}

void SnowSeasonManager::showTerm(int page) {
  HOTFIX(this, page);
  if (page)
    rankTerm->show();
  else
    bonusTerm->show();
}
