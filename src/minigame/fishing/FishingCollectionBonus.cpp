/*
 * Shows the fisher's rewards in two halves, the day's tasks and the current step of the
 * collection, each filled by its own answer from the server. Show blanks the collection half and
 * asks for both lists; OnDataRes hears the answers, moves to the main thread and passes each list
 * to its half. A claimed reward changes nothing here directly: its answer makes the list be asked
 * for again, and the new list redraws the half.
 */
#include "minigame/fishing/FishingCollectionBonus.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/Loom.h"
#include "core/ids.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Info.pb.h"
#include "game/Task.pb.h"
#include "minigame/fishing/FishingHandbook.h"
#include "minigame/fishing/FishingTaskItem.h"
#include "minigame/fishing/FishingWindow.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "task/TaskClaim.h"
#include "task/taskGoals.h"
#include "ui/itemCell.h"

MEMBERS(FishingCollectionBonus, ServerView, Show, Hide, RequestTaskList, UpdateTaskList, OnClickGet,
        OnClickToFinish, InitListener, ClearListener, bonusIcon, progressImg, bonusName, progressNum,
        progressTip, progressNode, btnGet, btnToFinish, achieveNoneTip, taskContent, taskItemPrefab,
        taskListNoneTip, currentTaskId, OnDataRes, UpdateAchieveTask)

using Tarn::MsgManager;
using Tarn::Ids::MODEL_ID;

namespace {

// One list for both listen and unlisten, so that what is added is also taken away.
constexpr MSG::Id heard[] = {MSG::TaskListRes, MSG::TaskGetRewardRes};

}  // namespace

void FishingCollectionBonus::created() {
  InitListener();
}

void FishingCollectionBonus::destroyed() {
  ClearListener();
}

void FishingCollectionBonus::Show() {
  HOTFIX(this);
  object().setActive(true);
  // Hidden until the server answers, so that the state of an earlier visit is not shown or
  // clicked.
  for (SceneObject* part : {&bonusIcon->object(), &*progressNode, &*btnGet, &*btnToFinish, &*achieveNoneTip})
    part->setActive(false);
  bonusName->setText("");
  askAgain();
}

void FishingCollectionBonus::askAgain() {
  RequestTaskList(MODEL_ID::FishingDaily);
  RequestTaskList(MODEL_ID::FishingAchievement);
}

void FishingCollectionBonus::Hide() {
  HOTFIX(this);
  // The handbook asks for the daily list and, once that is there, for the achievements, which
  // brings its badge up to date after rewards were claimed here.
  if (FishingHandbook::instance) FishingHandbook::instance->RequestTaskState(0);
  object().setActive(false);
}

// --- The tasks of the day ---

void FishingCollectionBonus::UpdateTaskList(Shared<const TaskListRes> tlRes) {
  HOTFIX(this, tlRes);
  // An answer may come after the panel was closed; it is dropped, as Show asks again.
  if (!object().active()) return;
  std::vector<TaskInfo> tasks(tlRes->tasks().begin(), tlRes->tasks().end());
  // Rewards that can be claimed come first, the others by the number of their state. The sort is
  // stable, so tasks in the same state keep the server's order.
  std::ranges::stable_sort(
      tasks, {}, [](const TaskInfo& task) { return task.state() == toreward ? -1 : int(task.state()); });
  taskListNoneTip->setActive(tasks.empty());
  int shown = 0;
  for (const TaskInfo& task : tasks) {
    SceneObject& cell = cellAt(*taskContent, shown, *taskItemPrefab);
    ++shown;
    cell.setActive(true);
    cell.get<FishingTaskItem>()->Init(task);
  }
  endCells(*taskContent, shown);
}

// --- The collection ---

void FishingCollectionBonus::UpdateAchieveTask(Shared<const TaskInfo> task) {
  HOTFIX(this, task);
  if (!object().active()) return;
  // A task without rewards is treated like no task, since rewards(0) is read further down.
  const bool any = task && task->rewards_size();
  const int state = any ? int(task->state()) : 0;
  progressNode->setActive(any);
  bonusIcon->object().setActive(any);
  btnToFinish->setActive(state == progressing);
  btnGet->setActive(state == toreward);
  achieveNoneTip->setActive(state == finished);
  progressNum->setText("");
  progressTip->setText("");
  progressImg->fillAmount = 0;
  // OnClickGet sends this id, so it has to change together with the task that is shown.
  currentTaskId = any ? task->taskid() : 0;
  // Everything above has been reset by now, so nothing of the task before stays visible.
  if (!any) return bonusName->setText("暂无任务");
  TaskClaim::show(*btnGet, *task);
  const int reward = task->rewards(0).itemid();
  const auto row = ItemJsonData::getItemData(reward);
  bonusIcon->sprite = AssetsManager::LoadItemIcon(reward);
  bonusName->setText(row ? std::string(row->F_name) : "");
  FishingTaskItem::showProgress(*task, *progressTip, *progressNum, *progressImg);
}

void FishingCollectionBonus::OnClickGet() {
  HOTFIX(this);
  TaskClaim::send(currentTaskId);
}

void FishingCollectionBonus::OnClickToFinish() {
  HOTFIX(this);
  if (FishingWindow::instance) FishingWindow::instance->CloseHandBook();
}

// --- What the server says ---

void FishingCollectionBonus::RequestTaskList(int moduleId) {
  HOTFIX(this, moduleId);
  TaskListReq request;
  request.set_moduleid(moduleId);
  Net::send(request);
}

void FishingCollectionBonus::InitListener() {
  HOTFIX(this);
  MsgManager::listen(heard, {this, &FishingCollectionBonus::OnDataRes});
}

void FishingCollectionBonus::ClearListener() {
  HOTFIX(this);
  MsgManager::unlisten(heard, {this, &FishingCollectionBonus::OnDataRes});
}

void FishingCollectionBonus::OnDataRes(MSG msg, const Message::MessageEvent& event) {
  HOTFIX(this, msg, event);
  // Answers about the lists of other modules arrive here as well and are passed over.
  const auto ours = [](int list) {
    return list == MODEL_ID::FishingDaily || list == MODEL_ID::FishingAchievement;
  };
  if (msg == MSG::TaskGetRewardRes) {
    const int list = event.as<TaskGetRewardRes>()->moduleid();
    // Only the number goes into the queued call, so it needs nothing of the event later on.
    if (ours(list)) Loom::QueueOnMainThread(mine([=, this] { RequestTaskList(list); }));
  } else if (msg == MSG::TaskListRes) {
    // The closure holds the message until the main thread gets to it. The achievement half takes
    // only the first task, through a pointer that shares ownership of the whole list and so keeps
    // it alive; an empty list is passed on as null.
    Loom::QueueOnMainThread(mine([this, list = event.as<TaskListRes>()] {
      if (list->moduleid() == MODEL_ID::FishingDaily)
        UpdateTaskList(list);
      else if (list->moduleid() == MODEL_ID::FishingAchievement)
        UpdateAchieveTask(list->tasks_size() ? Shared<const TaskInfo>(list, &list->tasks(0)) : nullptr);
    }));
  }
}
