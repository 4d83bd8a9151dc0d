// The port's festival: its time, its ranking and its score.
#include "logistics/PortManager.h"

#include <algorithm>
#include <array>

#include "activity/ActivityManager.h"
#include "activity/scoreSteps.h"
#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/ids.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "logistics/PortBonusPoints.h"
#include "main/MainButtonUi.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "toast/ToastManager.h"
#include "ui/EffectsManager.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

namespace {

// The value none equals the initial activityState and means that no deadline is being watched;
// updateActivityInfo stores just the other two.
enum ActivityState { none = -1, announced = 2, running = 3 };
}  // namespace

std::string PortManager::tag() const {
  // The window object's number goes out with a request and comes back as the message hash, which
  // heardActivities compares.
  return std::to_string(object().number());
}

void PortManager::askAgain() {
  ActivityManager::requestActivity(Activity::port, tag());
}

void PortManager::heardActivities(const ActivityInfosRes& res) {
  if (!object().active()) return;
  // Two hashes tell the askers apart: the rank button's number marks an answer to a press, the
  // window's own number an answer to askAgain.
  const bool pressed = res.msghash() == std::to_string(btnRank->object().number());
  const auto isRanking = [](const ActivityInfo& info) { return info.activityid() == Activity::portRanking; };
  // The tip is for a press alone; an answer to another request may lack the ranking without a word
  // to the player.
  if (pressed && std::ranges::none_of(res.infos(), isRanking)) ToastManager::tip("当前排行榜活动未开启");
  for (const ActivityInfo& info : res.infos()) {
    if (info.activityid() == Activity::port && res.msghash() == tag()) updateActivityInfo(info);
    if (!isRanking(info)) continue;
    if (pressed && MainButtonUi::_instance) MainButtonUi::_instance->showRank(Activity::portRanking);
    if (!pressed) btnRank->interactable = true;
  }
}

void PortManager::onClickRank() {
  HOTFIX(this);
  closeFillTip();
  ActivityManager::requestActivity(Activity::portRanking, std::to_string(btnRank->object().number()));
}

void PortManager::updateActivityInfo(const ActivityInfo& info) {
  HOTFIX(this, info);
  const int state = info.activitystate();
  // A running festival counts down to its end, an announced one to its opening. Other states give
  // 0, which shows dashes. Both times are divided by 1000 below to match the server seconds of the
  // clock.
  const int64_t end = state == running ? info.endtime() : state == announced ? info.opentime() : 0;
  stateOpen->setActive(state == running);
  stateClose->setActive(state != running);
  // Another state leaves the old value standing, which does no harm: targetTime is then 0 and
  // updateTime returns before it looks at activityState.
  if (state == running || state == announced) activityState = state;
  targetTime = end / 1000;
  noneTip->setActive(targetTime < 1);
  if (targetTime >= 1) requestExchangeList(nullptr);
  updateTime();
}

void PortManager::frame(float) {
  updateTime();
}

void PortManager::updateTime() {
  HOTFIX(this);
  // This is 100 days less one second, the longest time that two digits for the days can show.
  // Beyond it the days stay at 99.
  constexpr int64_t most = 8639999;
  if (targetTime < 1) {
    for (const Ref<Text>& digit : timeTextList) digit->setText("-");
    return;
  }
  const int64_t left = std::max<int64_t>(targetTime - Net::Connection::now(), 0);
  // The exchange runs only once the time is up, and it resets the state, so the window is opened
  // anew a single time and not in each frame that follows.
  if (left == 0 && std::exchange(activityState, none) != none && MainButtonUi::_instance)
    return MainButtonUi::_instance->InitWindow(WindowType::Port, currentBuilding, nullptr);
  // With 93784 seconds left this gives 1 day, 2 hours and 3 minutes, so the digits are 0 1 0 2 0
  // 3.
  const int64_t days = left > most ? 99 : left / 86400, hours = left / 3600 % 24, minutes = left / 60 % 60;
  const std::array digits{days / 10, days % 10, hours / 10, hours % 10, minutes / 10, minutes % 10};
  for (size_t i = 0; i < std::min(digits.size(), timeTextList.size()); ++i)
    timeTextList[i]->setText(str(digits[i]));
}

// --- The score ---

void PortManager::requestScoreInfo() {
  HOTFIX(this);
  ScoreSteps::ask(Activity::port, tag());
}

void PortManager::updateScoreInfo(Shared<const ScoreInfoRes> infoRes) {
  HOTFIX(this, infoRes);
  scoreInfoRes = infoRes;
  scoreRewardsList = ScoreSteps::sorted(*infoRes);
  bonusProcNode->setActive(true);
  // Values beyond the points of the bar are cut before the filling is worked out. The minimum
  // keeps resize from adding zeros when there are fewer steps than points.
  std::vector<float> ways = ScoreSteps::ways(infoRes->scorehas(), scoreRewardsList);
  ways.resize(std::min(ways.size(), bonusList.size()));
  scoreProgress->fillAmount = ScoreSteps::filled(ways);
  for (size_t i = 0; i < bonusList.size(); ++i) {
    SceneObject& point = *bonusList[i];
    // With five points and three steps, the last two points are hidden and skipped, as there is no
    // step to read for them.
    point.setActive(i < scoreRewardsList.size());
    if (i >= scoreRewardsList.size()) continue;
    enum Part { frame, threshold, claimable, reached };
    const ScoreReward& step = scoreRewardsList[i];
    // This relies on the states being ordered from Ahead to Claimed. A state outside that range
    // leaves the frame and the claimable mark as they were.
    if (step.state() >= ScoreSteps::Ahead && step.state() <= ScoreSteps::Claimed) {
      point.child(frame).get<Image>()->sprite =
          step.state() == ScoreSteps::Ahead ? pointUnReachBoard : pointReachBoard;
      point.child(claimable).setActive(step.state() == ScoreSteps::Ready);
    }
    point.child(threshold).get<Text>()->setText(str(step.score()));
    point.child(reached).setActive(infoRes->scorehas() >= step.score());
    point.child(frame).get<PortBonusPoints>()->init(int(i));
  }
}

void PortManager::requestGetPointBonus(int index, int activityId) {
  HOTFIX(this, index, activityId);
  closeFillTip();
  // The index comes from the list last stored by updateScoreInfo; before the first answer that
  // list is empty and any index is refused.
  if (!currentBuilding || index < 0 || size_t(index) >= scoreRewardsList.size()) return;
  if (scoreRewardsList[size_t(index)].state() != ScoreSteps::Ready) return;
  // The server is told the step's score, not its index, so the sorting done here doesn't matter to
  // it.
  ScoreSteps::claim(activityId, scoreRewardsList[size_t(index)].score());
}

void PortManager::showScoreBonus(int id) {
  HOTFIX(this, id);
  constexpr float cell = 120, edges = 32, above = 36;
  closeFillTip();
  // The id is used for both the rewards and the point's position, so it must lie within the
  // shorter of the two lists.
  if (bonusTip->active() || id < 0 || size_t(id) >= std::min(scoreRewardsList.size(), bonusList.size()))
    return;
  const auto& rewards = scoreRewardsList[size_t(id)].rewards();
  SceneObject &board = bonusTip->child(0), &list = bonusTip->child(1);
  for (int i = 0; i < rewards.size(); ++i) {
    SceneObject& item = cellAt(list, i);
    item.child(0).get<Image>()->sprite = AssetsManager::LoadItemIcon(rewards[i].itemid());
    item.child(1).get<Text>()->setText(str("x", int64_t(rewards[i].num())));
    item.setActive(true);
  }
  endCells(list, rewards.size());
  // The board's width follows the number of rewards: three of them give 3 * 120 + 32 = 392. Its
  // height is kept.
  board.setSize({float(rewards.size()) * cell + edges, board.size().y});
  bonusTip->setPosition(bonusList[size_t(id)]->position() + Vec3{0, above});
  board.get<EffectsManager>()->Open(nullptr, false, nullptr);
}

void PortManager::hideScoreBonus() {
  HOTFIX(this);
  bonusTip->child(0).get<EffectsManager>()->Close(nullptr, false);
}
