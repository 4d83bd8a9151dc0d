/*
 * Lists the recommended tasks, works out how many rewards can still be taken or multiplied, and
 * updates their badge. updateTaskList stores the limits before it fills the cells, because the
 * cells read them through instance. The first list after opening also starts showTaskCell, which
 * lets the cells appear one after the other. Until spineEnd is back at 0, close() does nothing.
 */
#include "task/RecommendTaskManager.h"

#include <algorithm>

#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "building/UBuilding.h"
#include "core/ids.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Task.pb.h"
#include "main/MainButtonUi.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "task/Guide.h"
#include "task/RecommendTaskCell.h"
#include "task/TaskManager.h"
#include "task/taskGoals.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

MEMBERS(RecommendTaskManager, BaseWindow, instance, magnific, spineEnd, canRewardNum, canUseNum, initListener,
        close, taskDataRequest, updateTaskList, UpDateRedDot, showTaskCell, content, reward, rewardTwo)

using MODEL_ID = Tarn::Ids::MODEL_ID;

Ref<RecommendTaskManager> RecommendTaskManager::instance;

namespace {

constexpr int guide = Tarn::Ids::GUIDE_ENTRY::RecommendTASK_GUIDE;

}  // namespace

void RecommendTaskManager::created() {
  instance = this;
}

// The task window hands over what concerns this one.
void RecommendTaskManager::initListener() {
  HOTFIX();
  TaskManager::initListener();
}

// --- Opening and closing ---

void RecommendTaskManager::stands() {
  Guide::explain(guide);
}

void RecommendTaskManager::closed() {
  for (RecommendTaskCell* cell : content->inChildren<RecommendTaskCell>()) cell->spineKill();
  endCells(*content, 0);
  // Entrances that were cut short may not have counted themselves down, and a count left above 0
  // would block close() the next time. The field is static, so a new window wouldn't reset it.
  spineEnd = 0;
}

void RecommendTaskManager::close() {
  HOTFIX(this);
  if (spineEnd < 1 && MainButtonUi::_instance)
    MainButtonUi::_instance->CloseWindow(WindowType::RecommendTask, nullptr);
}

// --- The list ---

void RecommendTaskManager::taskDataRequest() {
  HOTFIX(this);
  TaskListReq request;
  request.set_moduleid(MODEL_ID::recommendTask);
  Net::send(request);
}

int RecommendTaskManager::claims() const {
  return int(std::ranges::count_if(content->inChildren<RecommendTaskCell>(), &RecommendTaskCell::isClaimed));
}

// The badge depends on what can still be taken, so the limits come first.
void RecommendTaskManager::updateTaskList(Shared<const TaskListRes> res) {
  HOTFIX(this, res);
  const TaskRecommendInfo& limits = res->recommend();
  canRewardNum = limits.getmaxnum() - limits.finishtasknum();
  // This may fall below 0. With limits of 10 and 3 and 5 tasks finished, canRewardNum is 5 and
  // canUseNum is -2, which is displayed as 0.
  canUseNum = limits.rewardmaxnum() - limits.finishtasknum();
  magnific = limits.rewardredio();
  reward->setText(std::to_string(canRewardNum));
  rewardTwo->setText(std::to_string(std::max(canUseNum, 0)));
  UpDateRedDot(res);

  // The limits and the badge are kept up to date even while the window is hidden; the cells are
  // not.
  if (!object().active()) return;
  std::vector<TaskInfo> tasks(res->tasks().begin(), res->tasks().end());
  std::ranges::sort(tasks, {}, &TaskInfo::taskid);
  // showSpine activates the cells, so an active first cell means that the entrance has already
  // been started. Later lists then just refresh the data.
  const bool shown = content->child(0).active();
  for (int i = 0; i < int(tasks.size()); ++i) {
    const TaskInfo& task = tasks[size_t(i)];
    TaskGoals goals = goalsOf(task.taskid());
    if (!goals.targets.empty())
      cellAt(*content, i)
          .get<RecommendTaskCell>()
          ->initTask(task, goals.targets, goals.describe, res->moduleid());
  }
  if (shown) return;
  spineEnd = int(tasks.size());
  showTaskCell(spineEnd, spineEnd, nullptr);
}

// Each begins when the portrait of the one before it has come. A task that has no cell holds up none.
void RecommendTaskManager::showTaskCell(int index, int count, Action callback) {
  HOTFIX(this, index, count, callback);
  if (index < 1) {
    if (callback) callback();
    return;
  }
  // The chain is built from its end. A call with 3 wraps cells 3, 2 and 1 in callbacks, and the
  // call with 0 runs the one for cell 1. Each came starts the next cell and then lowers spineEnd,
  // which so gets from 3 to 0.
  showTaskCell(index - 1, count, mine([=, this] {
                 const Action came = [callback] {
                   if (callback) callback();
                   --spineEnd;
                 };
                 if (index > content->childCount()) return came();
                 content->child(index - 1).get<RecommendTaskCell>()->showSpine(came);
               }));
}

void RecommendTaskManager::UpDateRedDot(Shared<const TaskListRes> res) {
  HOTFIX(this, res);
  // Cleared first, so that tasks no longer listed leave no entry. The value is false for a task
  // whose reward waits and true for the others.
  RedDotDataMgr::Main_RecommendTaskDic.clear();
  for (const TaskInfo& task : res->tasks())
    RedDotDataMgr::Main_RecommendTaskDic[str("RecommendTask", task.taskid())] = task.state() != toreward;
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainRecommendTask);
}
