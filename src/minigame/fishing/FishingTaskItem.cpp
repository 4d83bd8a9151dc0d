#include "minigame/fishing/FishingTaskItem.h"

#include "core/parse.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/Info.pb.h"
#include "game/Task.pb.h"
#include "minigame/fishing/FishingWindow.h"
#include "net/messageValue.h"
#include "task/TaskClaim.h"
#include "task/TaskJump.h"
#include "task/taskGoals.h"
#include "toast/ToastManager.h"
#include "ui/itemCell.h"

MEMBERS(FishingTaskItem, Component, Init, OnClickGet, OnClickToFinish, taskTip, progressNum, progressImg,
        btnToFinish, btnGet, finishTag, bonusContent, bonusNodes, bonusId, bonusNum, taskComp, taskId)

void FishingTaskItem::Init(const TaskInfo& task) {
  HOTFIX(this, task);
  bonusId.clear();
  bonusNum.clear();
  bonusNodes.clear();
  for (int i = 0; i < bonusContent->childCount(); ++i) {
    SceneObject& cell = bonusContent->child(i);
    cell.setActive(i < task.rewards_size());
    if (!cell.active()) continue;
    const Item& reward = task.rewards(i);
    showItem(cell, reward.itemid(), str("x", reward.num()));
    bonusId.push_back(reward.itemid());
    bonusNum.push_back(int(reward.num()));
    bonusNodes.push_back(cell);
  }
  if (std::exchange(taskId, task.taskid()) != task.taskid()) meansAnew(*btnGet);  // others have moved up
  const bool open = task.state() == progressing, ready = task.state() == toreward;
  btnToFinish->setActive(open);
  TaskClaim::show(*btnGet, task);
  btnGet->setActive(ready);
  finishTag->setActive(!open && !ready);
  taskComp = showProgress(task, *taskTip, *progressNum, *progressImg);
}

Row<TaskCompJsonData> FishingTaskItem::showProgress(const TaskInfo& task, Text& tip, Text& number,
                                                    Image& bar) {
  const TaskGoals goals = goalsOf(task.taskid());
  if (goals.targets.empty()) return nullptr;
  const auto goal = goals.targets[0];
  tip.setText(goals.describe[0]);
  const auto& counts = task.counts();
  if (std::ranges::none_of(counts, [&](const auto& one) { return one.countid() == goal->id; }))
    return nullptr;
  const int done = doneFor(task, *goal), needed = goal->f_comp_num;
  number.setText(done < needed ? str("<color=#f81213>", done, "</color>/", needed) : str(done, "/", needed));
  bar.fillAmount = partOf(done, needed);
  return goal;
}

// What it brings flies off at once.
void FishingTaskItem::OnClickGet() {
  HOTFIX(this);
  constexpr float size = 0.45f;
  if (!TaskClaim::send(taskId)) return;
  for (size_t i = 0; i < bonusNodes.size(); ++i)
    if (const Ref<ToastManager> toasts = ToastManager::Instance)
      toasts->createGetItem(bonusNodes[i]->worldPosition(), bonusId[i], bonusNum[i], size);
}

void FishingTaskItem::OnClickToFinish() {
  HOTFIX(this);
  constexpr int fishery = 2404;
  const Ref<FishingWindow> window = FishingWindow::instance;
  if (!taskComp || !window) return;
  if (taskComp->f_comp_jump == fishery) return window->CloseHandBook();
  window->OnClickClose();
  TaskJump::OnClickSkip(taskComp);
}
