/*
 * Keeps the bubble in step with the mayor's task and claims its reward. Either Init passes the
 * task to UpdateTaskContent, which picks the goal to show, and to UpdateItemList, which copies the
 * rewards. onClickGet works with that state and those rewards but sends the claim through
 * MasterStrokeManager, whose instance must exist and whose stored task id is the one claimed.
 */
#include "task/MasterTipsManager.h"

#include <algorithm>

#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Task.pb.h"
#include "main/MainMenuManager.h"
#include "net/messageValue.h"
#include "task/MasterStrokeManager.h"
#include "task/MasterTipCell.h"
#include "task/TaskClaim.h"
#include "task/taskGoals.h"
#include "toast/ToastManager.h"

MEMBERS(MasterTipsManager, Component, masterTaskState,
        (Init, void(Shared<const TaskListRes>), void(Shared<const TaskSingleRes>)), UpdateTaskContent,
        UpdateItemList, onClickGet, btnMaster, masterTipCell, masterTipsBoard)

Ref<MasterTipsManager> MasterTipsManager::current() {
  const Ref<MainMenuManager> menu = MainMenuManager::instance;
  return menu && menu->masterTipsManager ? menu->masterTipsManager->get<MasterTipsManager>() : nullptr;
}

void MasterTipsManager::Init(Shared<const TaskListRes> list) {
  HOTFIX(this, list);
  // Switched on first, because UpdateTaskContent switches it off again for a finished task. The
  // other Init doesn't switch it on.
  object().setActive(true);
  UpdateTaskContent(list->tasks(0));
  UpdateItemList(list->tasks(0));
}

void MasterTipsManager::Init(Shared<const TaskSingleRes> changed) {
  HOTFIX(this, changed);
  UpdateTaskContent(changed->tasks());
  UpdateItemList(changed->tasks());
}

// The first thing that is still to be done, or the last one. Once all tasks are over, the bubble goes.
void MasterTipsManager::UpdateTaskContent(const TaskInfo& task) {
  HOTFIX(this, task);
  masterTaskState = task.state();
  TaskClaim::show(masterTipCell->object(), task);
  if (masterTaskState == finished) return object().setActive(false);
  const TaskGoals goals = goalsOf(task.taskid());
  if (!goals.targets.empty()) {
    const auto open = std::ranges::find_if(
        goals.targets, [&](const auto& goal) { return doneFor(task, *goal) < goal->f_comp_num; });
    // With 3 goals of which the first is done, open stands at 1 and that goal is shown. With all
    // done it stands at the end, 3, and min brings it back to 2. The check for empty above keeps
    // size() - 1 from wrapping around.
    const size_t shown = std::min(size_t(open - goals.targets.begin()), goals.targets.size() - 1);
    if (masterTaskState == toreward)
      masterTipCell->initTaskOver(task, goals.targets[0]);
    else
      masterTipCell->initTask(task, goals.targets[shown], goals.describe[shown],
                              countFor(task, *goals.targets[shown]));
  }
  // Measured after the cell has set its text, so that the board fits the new one. A text of 200 by
  // 40 gets a board of 380 by 100.
  const Text& text = *masterTipCell->detailTipText;
  masterTipsBoard->setSize({text.preferredWidth() + 180, text.preferredHeight() + 60});
}

void MasterTipsManager::UpdateItemList(const TaskInfo& task) {
  HOTFIX(this, task);
  itemList.clear();
  for (const Item& item : task.rewards()) itemList.push_back({item.itemid(), item.num()});
}

void MasterTipsManager::onClickGet() {
  HOTFIX(this);
  constexpr float size = 0.25f;
  const Ref<ToastManager> toasts = ToastManager::Instance;
  const Ref<MasterStrokeManager> window = MasterStrokeManager::instance;
  if (masterTaskState != toreward || !window || !window->requestReward() || !toasts) return;
  for (const auto& [item, count] : itemList)
    toasts->createGetItem(btnMaster->worldPosition(), item, count, size);
}
