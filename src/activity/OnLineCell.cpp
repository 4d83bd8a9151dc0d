/*
 * Shows one reward for online time and counts down to it. InitCell copies the reward and sets the
 * cell up by its state; frame then compares the needed score with the manager's running onlineTime
 * and asks for a new list once that is past. OnClickGet requests the reward itself.
 */
#include "activity/OnLineCell.h"

#include "activity/OnLineMnanger.h"
#include "activity/WelfareManager.h"
#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "core/cooldown.h"
#include "core/parse.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Welfare.pb.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "net/sendOnce.h"
#include "ui/fillCells.h"

MEMBERS(OnLineCell, Component, OnClickGet, canReceive, shader, Check, content, onLineTime, lackTime, Board,
        boardSpr, InitCell)

using State = WelfareManager::WELFARE_STATE;

void OnLineCell::InitCell(const OnlineRewardDTO& reward, std::optional<bool> moreFollow,
                          Ref<OnLineMnanger> list) {
  HOTFIX(this, reward, moreFollow, list);
  info = std::make_shared<OnlineRewardDTO>(reward);
  manager = list;
  const int state = reward.state();
  canReceive->setActive(state == State::canSign);
  Check->setActive(state == State::hasSign);
  shader->setActive(state == State::hasSign);
  lackTime->object().setActive(state == State::canNotSign);
  // A cell can only clear this flag, so one reward that can be taken is enough for the badge. The
  // manager sets it to true before it fills its cells.
  if (state == State::canSign) RedDotDataMgr::Main_Sign_OnLine_isRead = false;
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainSign);

  onLineTime->setText(needed(reward.score()));
  fillCells(*content, reward.reward(), [](SceneObject& cell, const Item& item) {
    showItem(cell, item.itemid(), item.num() > 1 ? str(item.num()) : "");
  });
  if (moreFollow) Board->sprite = boardSpr.at(*moreFollow);
  // Seconds left are never negative where they are compared, so -1 makes frame write the text at
  // once.
  remainderTime = -1;
  frame(0);
}

void OnLineCell::frame(float) {
  if (!info || info->state() != State::canNotSign) return;
  const int64_t left = info->score() - manager->onlineTime();
  if (left < 0) return manager->RequestOnLineBase();
  if (std::exchange(remainderTime, left) != left) lackTime->setText(countDown(left));
}

std::string OnLineCell::needed(int seconds) {
  constexpr int hour = 3600;
  // Rounded down, and an hour needs more than 3600 seconds: 3600 gives 60 minutes, 7199 gives 1
  // hour.
  return seconds > hour ? str(seconds / hour, "小时") : str(seconds / 60, "分钟");
}

std::string OnLineCell::countDown(int64_t seconds) {
  return seconds < 60 ? str(seconds) : str(seconds / 60, ":", seconds % 60);
}

void OnLineCell::OnClickGet() {
  HOTFIX(this);
  // Shared with the boxes of the cumulative sign-in.
  if (!mayAsk(MSG::SginSourceRewardReq)) return;
  OnlineRewardReceiveReq request;
  request.set_activityid(OnLineMnanger::activity);
  request.set_index(info->index());
  if (Net::sendOnce(request, {MSG::OnlineRewardReceiveRes})) manager->RequestOnLineBase();
}
