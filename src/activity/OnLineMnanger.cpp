/*
 * Keeps the list of online rewards and the clock behind it. The static onDataRes finds the open
 * window through WelfareManager and hands the reply to its list; a full list restarts the clock,
 * fills the cells, updates the badge and sets a timer for the next reward. When the time for that
 * is past, either the timer or a cell's frame calls RequestOnLineBase, and the new list starts the
 * round again.
 */
#include "activity/OnLineMnanger.h"

#include <algorithm>

#include "activity/ActivityManager.h"
#include "activity/OnLineCell.h"
#include "activity/WelfareManager.h"
#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "engine/hotfix.h"
#include "game/Welfare.pb.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "ui/Help.h"
#include "ui/fillCells.h"

MEMBERS(OnLineMnanger, Component, initListener, clearListener, RequestOnLineBase, HelpShuoMing, onlineTime,
        content, onDataRes, UpdateOnlineBaseRes, UpdateGetOnLineCell)

using Message::MessageEvent;
using Tarn::MsgManager;

namespace {

constexpr MSG::Id told[] = {MSG::OnlineRewardBaseShowRes, MSG::OnlineRewardReceiveRes};

}  // namespace

void OnLineMnanger::destroyed() {
  clearListener();
}

void OnLineMnanger::initListener() {
  HOTFIX();
  MsgManager::listen(told, &onDataRes);
}

void OnLineMnanger::clearListener() {
  HOTFIX();
  MsgManager::unlisten(told, &onDataRes);
}

void OnLineMnanger::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  const Ref<WelfareManager> window = WelfareManager::instance;
  if (msg == MSG::OnlineRewardBaseShowRes) {
    const auto reply = event.as<OnlineRewardBaseShowRes>();
    if (window) window->onLineMnager->UpdateOnlineBaseRes(*reply);
  } else {
    const auto reply = event.as<OnlineRewardReceiveRes>();
    if (window) window->onLineMnager->UpdateGetOnLineCell(reply->reward());
  }
}

void OnLineMnanger::RequestOnLineBase() {
  HOTFIX(this);
  // A row whose time is over asks in each frame until the answer is there.
  if (!ActivityManager::getActivity(activity)) return;
  if (!mayAsk(MSG::OnlineRewardBaseShowReq)) return;
  OnlineRewardBaseShowReq request;
  request.set_activityid(activity);
  Net::send(request);
}

void OnLineMnanger::UpdateOnlineBaseRes(const OnlineRewardBaseShowRes& reply) {
  HOTFIX(this, reply);
  // Both values change together, and before the cells are filled, because InitCell reads
  // onlineTime through frame.
  onlineStartTime = Net::Connection::now();
  onLineStartOverTime = reply.onelinetime();
  // Has to come before the cells: each one with a reward to take sets it back to false, and
  // showNews reads the result.
  RedDotDataMgr::Main_Sign_OnLine_isRead = true;
  // With three rewards --left gives 2, 1 and 0, so only the last row is told that none follows.
  int left = reply.reward_size();
  fillCells(*content, reply.reward(), [&](SceneObject& row, const OnlineRewardDTO& reward) {
    row.get<OnLineCell>()->InitCell(reward, --left > 0, this);
  });
  showNews();
  awaitNext(reply);
}

// The badge tells of the next reward although nobody looks at the list.
void OnLineMnanger::awaitNext(const OnlineRewardBaseShowRes& reply) {
  // Without this, each new list would add one more timer; if no reward is pending, none is left
  // running.
  cancel(&OnLineMnanger::lookForNext);
  // This takes the first pending reward in the order of the reply, not the one with the smallest
  // score.
  const auto next =
      std::ranges::find(reply.reward(), WelfareManager::WELFARE_STATE::canNotSign, &OnlineRewardDTO::state);
  if (next == reply.reward().end()) return;
  nextReward = next->score();
  every(1, 1, &OnLineMnanger::lookForNext);
}

void OnLineMnanger::lookForNext() {
  if (onlineTime() > nextReward) RequestOnLineBase();
}

void OnLineMnanger::showNews() {
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainSign);
  if (WelfareManager::instance)
    WelfareManager::instance->mark(WelfareManager::Present::Online, !RedDotDataMgr::Main_Sign_OnLine_isRead);
}

void OnLineMnanger::UpdateGetOnLineCell(const OnlineRewardDTO& reward) {
  HOTFIX(this, reward);
  const int index = reward.index();
  // The server's index counts from 1, children from 0: index 3 is child 2. An inactive child shows
  // no reward of the present list, so it is turned down too.
  if (index < 1 || index > content->childCount() || !content->child(index - 1).active())
    return OrlDebug::LogError("an online reward that is not listed has been received");
  RedDotDataMgr::Main_Sign_OnLine_isRead = true;
  // A single reward does not tell whether more follow, so the row keeps its frame.
  content->child(index - 1).get<OnLineCell>()->InitCell(reward, std::nullopt, this);
}

int64_t OnLineMnanger::onlineTime() const {
  // Before the first list this is 0. If a list came at second 1000 and said 240, then at 1060 the
  // result is 300.
  return onlineStartTime < 1 ? 0 : Net::Connection::now() - onlineStartTime + onLineStartOverTime;
}

void OnLineMnanger::HelpShuoMing() {
  HOTFIX(this);
  showHelp(Tarn::Ids::TipType::helpWelfareOnLine);
}
