/*
 * Shows a recommended task with its hero, progress and rewards, and takes the player's claim.
 * initTask fills in the data, and showSpine plays the entrance: the hero, then the board, then the
 * bar. OnClickGet sends the claim, lets the rewards fly, closes both panels and has comeBack open
 * them again later. The limits and the multiplier come from RecommendTaskManager, which must have
 * stored them before.
 */
#include "task/RecommendTaskCell.h"

#include "core/AssetsManager.h"
#include "core/chance.h"
#include "core/cooldown.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/Task.pb.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "task/Guide.h"
#include "task/RecommBonusPoints.h"
#include "task/RecommendTaskManager.h"
#include "task/TaskClaim.h"
#include "task/TaskJump.h"
#include "toast/ToastManager.h"
#include "ui/EffectsManager.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

MEMBERS(RecommendTaskCell, Component, heroSpineDic, initTask, TaskStatus, TotalRate, OnClickGet, OnClickGoTo,
        showSpine, CloseSpine, spineKill, showScoreBonus, hideScoreBonus, taskStatus, taskId, totalrate, fill,
        index, currentComp, detailTipText, detailNumText, bonusCell, derailProgress, TaskTypeIcon, libao,
        btnGoto, finishedTag, btnGet, rewardTow, FlyItemSwitchPos, heroSpineParent, bonEff, board,
        heroSpineNode, bonusPoints, GetItemFly)

using Window = RecommendTaskManager;

namespace {

// The guide explains the window and lets nothing else be done.
bool isExplained() {
  return Guide::awaits(Act::Closed, WindowType::RecommendTask);
}

}  // namespace

void RecommendTaskCell::initTask(const TaskInfo& data, TaskTargets targetList,
                                 std::vector<std::string> describe, int model) {
  HOTFIX(this, data, targetList, describe, model);
  taskStatus = data.state();
  taskId = data.taskid();
  // Just the first goal is shown. at() throws on an empty list, so the window skips tasks without
  // goals.
  currentComp = targetList.at(0);
  TaskTypeIcon->sprite = AssetsManager::LoadTaskTypeIcon(currentComp->f_icon);
  rewardTow->setActive(Window::instance->canUseNum > 0 && taskStatus != finished);

  const int needed = currentComp->f_comp_num, have = doneFor(data, *currentComp);
  totalrate = partOf(have, needed);
  detailTipText->object().setActive(needed > 0);
  if (needed > 0) {
    detailTipText->setText(describe.empty() ? "" : describe[0]);
    detailNumText->setText(countOf(have, needed));
    derailProgress->fillAmount = fill = totalrate;
  }

  rewardlist = rewardsOf(data.rewards());
  index = 0;
  for (const Ref<SceneObject>& cell : bonusCell) cell->setActive(false);
  // index ends as the number of cells filled. With 5 rewards and 4 cells it stops at 4, while
  // rewardlist keeps all 5 for GetItemFly.
  for (const auto& [item, count] : rewardlist)
    if (index < int(bonusCell.size())) showItem(*bonusCell[size_t(index++)], item, str("x", count));

  btnGoto->setActive(taskStatus == progressing);
  TaskClaim::show(*btnGet, data);
  btnGet->setActive(taskStatus == toreward);
  finishedTag->setActive(taskStatus == finished);
  bonusPoints->init();
}

bool RecommendTaskCell::isClaimed() const {
  return TaskClaim::waits(taskId);
}

// --- Coming and going ---

void RecommendTaskCell::showSpine(Action callback) {
  HOTFIX(this, callback);
  bonusPoints->object().setActive(true);
  object().setActive(true);
  // Both panels are stopped and hidden first, so the entrance begins from the same state even in
  // the middle of another movement.
  for (const Ref<EffectsManager>& panel : {Ref<EffectsManager>(heroSpineNode), Ref<EffectsManager>(board)}) {
    Tween::stop(panel->Plan);
    panel->Plan->setActive(false);
  }
  const Action grow = mine([this] {
    derailProgress->fillAmount = 0;
    Tween::fill(derailProgress, fill, 1);
  });
  // callback runs before the board opens, so the next cell doesn't wait for this one's board and
  // bar.
  const Action came = mine([=, this] {
    if (callback) callback();
    board->Open(grow, false, nullptr);
  });
  heroSpineNode->Open(came, false, mine([this] { showHero(); }));
}

void RecommendTaskCell::showHero() {
  const auto& heroes = HeroStarJsonData::RecommendTaskdataDic;
  if (heroes.empty()) return;
  // try_emplace keeps the hero that a task already has, and the random one counts just for a new
  // task. All cells share the map, so the hero stays the same when the window opens again.
  const int hero =
      heroSpineDic.try_emplace(taskId, heroes[size_t(chance(0, int(heroes.size()) - 1))]).first->second;
  const Vec2 size = HeroStarJsonData::star(hero, 1)->Scale();
  if (size.x > 0) heroSpineParent->setScale({size.x, size.y, 1});
  heroSpine.show(hero, *heroSpineParent, 1);
}

void RecommendTaskCell::CloseSpine(Action callback) {
  HOTFIX(this, callback);
  // The reverse of showSpine: the board goes first, then the hero, and callback comes last.
  board->Close(mine([=, this] { heroSpineNode->Close(callback, false); }), false);
}

void RecommendTaskCell::comeBack() {
  showSpine(nullptr);
}

void RecommendTaskCell::spineKill() {
  HOTFIX(this);
  // A comeBack may still be due from OnClickGet and would play the entrance after the window has
  // closed.
  cancel(&RecommendTaskCell::comeBack);
  for (const Ref<EffectsManager>& panel : {Ref<EffectsManager>(heroSpineNode), Ref<EffectsManager>(board)})
    Tween::stop(panel->Plan);
}

// --- What the player does ---

void RecommendTaskCell::OnClickGet() {
  HOTFIX(this);
  if (isExplained()) return;
  // canRewardNum changes when a list arrives, so claims still under way have to be counted against
  // it. With 3 left and 3 under way, another is refused.
  if (Window::instance->canRewardNum <= Window::instance->claims())
    return ToastManager::tip("已达到每日领取上限");
  if (!mayAsk(MSG::TaskGetRewardReq)) return;
  if (!TaskClaim::send(taskId)) return;
  GetItemFly();
  CloseSpine(mine([this] { later(1, &RecommendTaskCell::comeBack); }));
}

void RecommendTaskCell::GetItemFly() {
  HOTFIX(this);
  const Ref<ToastManager> toasts = ToastManager::Instance;
  const int multiplied = Window::instance->canUseNum, claims = Window::instance->claims();
  // The claim has been sent by now, so claims() includes it. With canUseNum at 2, the first and
  // second claims under way are multiplied and the third isn't.
  const int times = multiplied > 0 && multiplied >= claims ? Window::magnific : 1;
  const SceneObject& box = bonusPoints->object();
  for (const auto& [item, count] : rewardlist)
    if (toasts)
      toasts->createGetItemTipFormRecommendTask(item, count * times, bonusPoints->object(), FlyItemSwitchPos,
                                                libao, box.scale().x, nullptr);
  bonusPoints->object().setActive(false);
}

void RecommendTaskCell::OnClickGoTo() {
  HOTFIX(this);
  // close() refuses by itself while cells are appearing, but the jump would still go ahead, so
  // spineEnd is tested here too.
  if (isExplained() || Window::spineEnd >= 1) return;
  Window::instance->close();
  TaskJump::OnClickSkip(currentComp);
}

void RecommendTaskCell::showScoreBonus() {
  HOTFIX(this);
  SceneObject& tip = bonusPoints->object().child(0);
  // The tip grows with the cells filled: 3 make it 3 * 120 + 32 = 392 wide.
  tip.setSize({float(index * 120 + 32), tip.size().y});
  bonEff->Open(nullptr, false, nullptr);
}

void RecommendTaskCell::hideScoreBonus() {
  HOTFIX(this);
  bonEff->Close(nullptr, false);
}
