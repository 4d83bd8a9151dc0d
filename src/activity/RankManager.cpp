/*
 * Shows an activity's ranking and its rewards as two pages that share rankContent. updateMode
 * chooses the page in sectype and requests its data or uses the rewards kept in rewardRes;
 * onDataRes passes each reply to its own method, which rebuilds the rows only if its page is still
 * chosen. activeType must be set before a request, which the callback of ShowWindow does. The
 * player's own row is filled from ownInfo, found while the ranking is built.
 */
#include "activity/RankManager.h"

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/tables/activity.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "ui/Help.h"
#include "ui/fillCells.h"

MEMBERS(RankManager, BaseWindow, instance, ownInfo, sectype, activeType, rewardRes, ActiveType, updateMode,
        requestRankList, requestRankBonus, updateRankList, updateRankBonusList, showHelp, close, rankCell,
        rankBonusCell, rankBonusItemCell, rankContent, ownNode, ownRank, ownScore, ownName, rankTip,
        rewardTip, scoreTip, ownScoreUnit, ownRankIcon, btnRank, btnReward, btnSec, btnUnSec, rankIcon,
        rankCellIcon, ordinaryRow, onDataRes, ShowWindow)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<RankManager> RankManager::instance;

namespace {

enum Page { Opening = -1, Ranking, Rewards };

Text& textIn(SceneObject& row, int child) {
  return *row.child(child).get<Text>();
}
Image& imageIn(SceneObject& row, int child) {
  return *row.child(child).get<Image>();
}

template <class Request>
void ask(int activity) {
  if (!mayAsk(MSG::ScoreRankReq)) return;  // one lock for both pages
  Request request;
  request.set_activityid(activity);
  Net::send(request);
}

}  // namespace

void RankManager::created() {
  instance = this;
  MsgManager::listen({MSG::ScoreRankRes, MSG::ScoreRankRewardRes}, this);
}

void RankManager::destroyed() {
  MsgManager::unlisten({MSG::ScoreRankRes, MSG::ScoreRankRewardRes}, this);
}

void RankManager::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  if (msg == MSG::ScoreRankRes) {
    const auto reply = messageEvent.as<ScoreRankRes>();
    updateRankList(reply);
  } else {
    const auto reply = messageEvent.as<ScoreRankRewardRes>();
    updateRankBonusList(reply);
  }
}

// --- The window ---

// The callback says of which activity it is.
void RankManager::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                             bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  // The callback runs before the base class opens the window, so that activeType is right for the
  // first request. The base class gets nullptr in its place, otherwise it would be handed the same
  // callback again.
  if (callback) callback();
  BaseWindow::ShowWindow(type, needEffect, building, nullptr, FromMainUI, RequestCallback);
}

bool RankManager::opens(Ref<UBuilding>) {
  // Rows and kept rewards may belong to another activity, since the window can be opened again
  // with a different activeType.
  rankContent->destroyChildren();
  scoreTip->setText("");
  rewardRes = nullptr;
  return true;
}

void RankManager::appears() {
  // Opening is -1 and sectype is 0 or 1, so the test for an unchanged page in updateMode cannot
  // stop the first request, even if the ranking was shown last.
  updateMode(Opening);
}

void RankManager::close() {
  HOTFIX(this);
  BaseWindow::close();
}

void RankManager::showHelp() {
  HOTFIX(this);
  ::showHelp(Tip::helpPortRank);
}

void RankManager::updateMode(int mode) {
  HOTFIX(this, mode);
  constexpr int lock = 721000;
  if (!mayAsk(lock, 1.2f) || mode == sectype) return;
  // Turns Opening into Ranking: -1 becomes 0, while 0 and 1 stay.
  sectype = std::max<int>(mode, Ranking);
  // Old rows are only hidden here; the update methods destroy them when they build the new page.
  // Until a reply arrives the list is empty.
  for (const Ref<SceneObject>& row : rankContent->children()) row->setActive(false);
  rankContent->inParents<ScrollView>()->toStart();
  const bool rewards = sectype != Ranking;
  // Rewards are requested once for each opening and then taken from rewardRes; the ranking is
  // requested at each switch to it.
  if (rewards && rewardRes)
    updateRankBonusList(rewardRes);
  else
    askForPage();
  ownNode->setActive(!rewards);
  btnRank->sprite = rewards ? btnUnSec : btnSec;
  btnReward->sprite = rewards ? btnSec : btnUnSec;
  Color::parse("#AD6D4A", rankTip->color);
  Color::parse("#9A673E", rewardTip->color);
  btnRank->setNaturalSize();
  btnReward->setNaturalSize();
}

void RankManager::askAgain() {
  // Without this the next switch to the rewards would show the old reply and not a new one.
  rewardRes = nullptr;
  askForPage();
}

void RankManager::askForPage() {
  sectype == Ranking ? requestRankList() : requestRankBonus();
}

void RankManager::requestRankList() {
  HOTFIX(this);
  ask<ScoreRankReq>(activeType);
}

void RankManager::requestRankBonus() {
  HOTFIX(this);
  ask<ScoreRankRewardReq>(activeType);
}

// --- The ranking ---

void RankManager::showPlace(SceneObject& row, Image& medal, Text& number, int rank) {
  // Ranks count from 1, and the smaller of the two sizes keeps both lookups in range. With three
  // sprites in each, rank 3 uses index 2, and rank 4 gets its number and ordinaryRow. Rank 0
  // stands for a player outside the list and gets no medal either.
  const bool best = rank >= 1 && rank <= int(std::min(rankIcon.size(), rankCellIcon.size()));
  medal.object().setActive(best);
  number.object().setActive(!best);
  if (best) medal.sprite = rankIcon[rank - 1];
  row.get<Image>()->sprite = best ? rankCellIcon[rank - 1] : ordinaryRow;
}

void RankManager::updateRankList(Shared<const ScoreRankRes> res) {
  HOTFIX(this, res);
  enum Part { Medal, Place, Level, Name, Score, Unit };
  constexpr int usualScore = 11;
  // A reply can come after the player has changed to the rewards; building it then would replace
  // their rows.
  if (sectype != Ranking) return;
  rankContent->destroyChildren();
  // Must be cleared before the loop, or a player who has dropped out of the list would keep his
  // former place in showOwn.
  ownInfo = nullptr;
  const auto activity = ActivityJsonData::getItemData(activeType);
  const Sprite unit = AssetsManager::LoadItemIcon(activity ? activity->f_score_type : usualScore);
  for (const ScoreRankInfo& info : res->infos()) {
    // Entries without points get no row, and if the player's own is among them, ownInfo stays
    // null.
    if (info.num() <= 0) continue;
    SceneObject& row = copy(*rankCell, rankContent.get());
    showPlace(row, imageIn(row, Medal), textIn(row, Place), info.rank());
    textIn(row, Place).setText(str(info.rank()));
    textIn(row, Level).setText(str(info.player().level()));
    textIn(row, Name).setText(info.player().name());
    textIn(row, Score).setText(str("x", info.num()));
    if (unit) imageIn(row, Unit).sprite = unit;
    row.setActive(true);
    // This is a copy, so ownInfo stays valid after the reply is gone.
    if (info.player().playerid() == Tarn::UserData::userId) ownInfo = std::make_shared<ScoreRankInfo>(info);
  }
  showOwn(*res, unit);
}

void RankManager::showOwn(const ScoreRankRes& res, const Sprite& unit) {
  showPlace(*ownNode, *ownRankIcon, *ownRank, ownInfo ? ownInfo->rank() : 0);
  if (unit) ownScoreUnit->sprite = unit;
  if (ownInfo) {
    ownRank->setText(str(ownInfo->rank()));
    ownName->setText(ownInfo->player().name());
    ownScore->setText(str("x", ownInfo->num()));
    return scoreTip->setText("");
  }
  // From here on the player is not in the list: the tip names the score that is needed, and name
  // and score come from UserData and from the reply's own field.
  scoreTip->setText(str("积分需要达到", res.rankneedminscore(), "以上才能参加排行活动"));
  ownRank->setText("暂无排名");
  ownName->setText(Tarn::UserData::townName);
  ownScore->setText(str(res.ownscore()));
}

// --- The rewards ---

void RankManager::updateRankBonusList(Shared<const ScoreRankRewardRes> res) {
  HOTFIX(this, res);
  enum Part { Places, PlacesToo, Items };
  // Kept before the page is checked, so a reply that arrives while the ranking is shown still
  // serves the next switch to the rewards.
  rewardRes = res;
  if (sectype == Ranking) return;
  ownNode->setActive(false);
  scoreTip->setText("");
  rankContent->destroyChildren();
  for (const ScoreRankReward& band : res->rewards()) {
    SceneObject& row = copy(*rankBonusCell, rankContent.get());
    // A band from 4 to 10 reads "4~10"; the same text goes into two children of the row.
    const std::string places = str(band.rankmin(), "~", band.rankmax());
    textIn(row, Places).setText(places);
    textIn(row, PlacesToo).setText(places);
    fillCells(
        row.child(Items), band.rewards(),
        [](SceneObject& slot, const Item& reward) {
          imageIn(slot, 0).sprite = AssetsManager::LoadItemIcon(reward.itemid());
          textIn(slot, 1).setText(str(reward.num()));
        },
        &*rankBonusItemCell);
    // The row is switched on last, when its texts and items are in place.
    row.setActive(true);
  }
}
