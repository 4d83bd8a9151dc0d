/*
 * Shows one task with its rewards, its progress and a button whose meaning depends on the state.
 * updateInfo keeps a copy of the task and, through progressOf, the goal that counts for it;
 * showButton and onClickGet work from these two.
 */
#include "activity/SnowSeasonTaskCell.h"

#include "core/cooldown.h"
#include "core/tables/item.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Task.pb.h"
#include "main/MainButtonUi.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "task/TaskClaim.h"
#include "task/TaskJump.h"
#include "toast/ToastManager.h"
#include "ui/WindowManager.h"

MEMBERS(SnowSeasonTaskCell, Component, updateInfo, onClickGet, bonusTip, title, progress, btnText, btnGet,
        btnSps)

namespace {

// Numbered as the task's state() delivers them: 2, 3 and 4.
enum State { open = 2, done, claimed };
constexpr const char* unknown = "---";

}  // namespace

void SnowSeasonTaskCell::updateInfo(const TaskInfo& task) {
  HOTFIX(this, task);
  const auto row = TaskBaseJsonData::getItemData(task.taskid());
  if (!row) return object().setActive(false);
  info = std::make_shared<TaskInfo>(task);
  // progressOf can return before it sets a goal, and the button would then lead to the goal of the
  // task shown before.
  goal = nullptr;
  guarded([&] {
    title->setText(row->F_describe);
    progress->setText(progressOf(task, *row));
    // The labels set the count: with three labels and one reward the last two read "---", and
    // rewards beyond the labels are not listed.
    for (int i = 0; i < int(bonusTip.size()); ++i) {
      const auto item =
          i < task.rewards_size() ? ItemJsonData::getItemData(task.rewards(i).itemid()) : nullptr;
      bonusTip[size_t(i)]->setText(item ? str("+", task.rewards(i).num(), item->F_name) : unknown);
    }
    TaskClaim::show(btnGet->object(), task);
    // Has to follow progressOf, whose goal decides whether an open task can be pressed.
    showButton();
  });
}

// Also sets goal. A first count of 3 towards 10 gives "(3/10)"; a task without counts takes the
// first condition of its row and starts at "(0/10)".
std::string SnowSeasonTaskCell::progressOf(const TaskInfo& task, const TaskBaseJsonData& row) {
  const bool counted = task.counts_size() > 0;
  if (!counted && row.ConList().empty()) return unknown;
  goal = TaskCompJsonData::getItemData(counted ? task.counts(0).countid() : row.ConList()[0]);
  return goal ? str("(", counted ? task.counts(0).count() : 0, "/", goal->f_comp_num, ")") : unknown;
}

void SnowSeasonTaskCell::showButton() {
  const int state = info->state();
  const bool leads = state == open && goal && goal->f_comp_jump;
  // The comparison serves as index: 0 while the task is open, 1 once it is done or claimed.
  btnGet->sprite = btnSps.at(state != open);
  btnGet->object().get<Button>()->interactable = leads || state == done;
  btnText->setText(state == claimed ? "已领取" : state == done ? "领取" : leads ? "前往" : "进行中");
}

void SnowSeasonTaskCell::onClickGet() {
  HOTFIX(this);
  if (!info) return;
  if (info->state() == open) {
    if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindow(WindowType::SnowseasonWnd, nullptr);
    return TaskJump::OnClickSkip(goal);
  }
  if (info->state() != done || !mayAsk(MSG::TaskGetRewardReq)) return;
  if (!TaskClaim::send(info->taskid())) return;
  // The toasts follow the sending, not an answer; the button keeps its look until updateInfo
  // brings the new state.
  if (const Ref<ToastManager> toasts = ToastManager::Instance)
    for (const auto& reward : info->rewards())
      toasts->createGetItem(btnGet->object().worldPosition(), reward.itemid(), reward.num(), 1);
}
