/*
 * Shows the first task of the list it gets, with a cell for each goal and each reward, and claims
 * that task's reward. RequestTaskList asks for the list, and updateTaskList fills the window from
 * it and stores the task's id and state. requestReward sends the claim for the stored id, for the
 * button here as well as for the bubble on the main screen, so a list must have come first.
 */
#include "task/MasterStrokeManager.h"

#include "building/UBuilding.h"
#include "core/LoadExcelData.h"
#include "core/chance.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/Task.pb.h"
#include "main/MainButtonUi.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "net/send.h"
#include "task/MasterReward.h"
#include "task/MasterTaskCell.h"
#include "task/TaskClaim.h"
#include "task/taskGoals.h"
#include "toast/ToastManager.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

MEMBERS(MasterStrokeManager, BaseWindow, instance, masterTaskId, masterTaskState, Close, RequestTaskList,
        updateTaskList, onClickGet, requestReward, content, rewardContent, btnGet, btnUnOver, taskTxt)

Ref<MasterStrokeManager> MasterStrokeManager::instance;

constexpr int listing = 601016;  // the lock of the question for the list

void MasterStrokeManager::created() {
  instance = this;
}

bool MasterStrokeManager::opens(Ref<UBuilding>) {
  endCells(*content, 0);
  endCells(*rewardContent, 0);
  const auto& hints = TipJsonData::MasterDic;
  // The upper bound for chance is size - 1, which an empty table would turn into -1. With 5 hints
  // the step into the map is at most 4.
  if (!hints.empty())
    taskTxt->setText(std::next(hints.begin(), chance(0, int(hints.size()) - 1))->second->F_explain);
  return true;
}

// A reward may have asked for it a moment ago, and its answer come too early.
void MasterStrokeManager::appears() {
  LoadExcelData::RemoveLockMessageDic(listing);
}

void MasterStrokeManager::Close() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindow(WindowType::MasterStrokeManager, nullptr);
}

void MasterStrokeManager::RequestTaskList() {
  HOTFIX(this);
  if (!mayAsk(listing)) return;
  TaskListReq request;
  request.set_moduleid(Tarn::Ids::MODEL_ID::taskLine);
  Net::send(request);
}

// The server lists the mayor's present task first; the window shows no other.
void MasterStrokeManager::updateTaskList(Shared<const TaskListRes> list) {
  HOTFIX(this, list);
  const TaskInfo& task = list->tasks(0);
  // exchange stores the new id and returns the old one, so the button is told of a change just
  // when the task is another one. Setting masterTaskId earlier would hide the change.
  if (std::exchange(masterTaskId, task.taskid()) != task.taskid()) meansAnew(*btnGet);
  masterTaskState = task.state();
  const TaskGoals goals = goalsOf(masterTaskId);
  const int count = int(goals.targets.size());
  for (int i = 0; i < count; ++i) {
    SceneObject& cell = cellAt(*content, i);
    cell.setActive(true);
    cell.get<MasterTaskCell>()->initTask(task, goals.targets[size_t(i)], goals.describe[size_t(i)],
                                         countFor(task, *goals.targets[size_t(i)]));
  }
  endCells(*content, count);
  TaskClaim::show(*btnGet, task);
  btnGet->setActive(masterTaskState == toreward);
  btnUnOver->setActive(masterTaskState != toreward);
  btnUnOver->child(0).need<Text>().setText(masterTaskState == finished ? "全部完成" : "进行中");
  for (int i = 0; i < task.rewards_size(); ++i)
    cellAt(*rewardContent, i).get<MasterReward>()->Init(task.rewards(i));
  endCells(*rewardContent, task.rewards_size());
}

void MasterStrokeManager::onClickGet() {
  HOTFIX(this);
  const Ref<ToastManager> toasts = ToastManager::Instance;
  // The claim comes first in the test, so it is sent even when there is no ToastManager. A refused
  // claim lets nothing fly.
  if (!requestReward() || !toasts) return;
  for (const MasterReward* reward : rewardContent->inChildren<MasterReward>())
    toasts->createGetItem(reward->object().worldPosition(), reward->itemId, reward->itemNum,
                          reward->itemIcon->object().scale().x);
}

bool MasterStrokeManager::requestReward() {
  HOTFIX_VALUE(this);
  // RecommendTaskCell asks with the same key, so claims from both windows share one lock. When
  // mayAsk refuses, nothing is sent.
  return mayAsk(MSG::TaskGetRewardReq) && TaskClaim::send(masterTaskId);
}
