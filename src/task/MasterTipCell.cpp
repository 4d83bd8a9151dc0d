/*
 * Writes the text of the bubble and decides what a tap on it does. MasterTipsManager calls
 * initTask for a goal or initTaskOver for a waiting reward. Both go through show, which keeps the
 * goal and whether it is done, and OnClick then claims or jumps accordingly.
 */
#include "task/MasterTipCell.h"

#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/Task.pb.h"
#include "main/MainButtonUi.h"
#include "net/messageValue.h"
#include "task/MasterStrokeManager.h"
#include "task/MasterTipsManager.h"
#include "task/TaskJump.h"
#include "task/taskGoals.h"
#include "ui/WindowManager.h"

MEMBERS(MasterTipCell, Component, detailTipText, initTask, initTaskOver, OnClick, canReceive, currentComp,
        Over)

void MasterTipCell::initTask(const TaskInfo& task, Row<TaskCompJsonData> goal, std::string description,
                             const TaskCount& count) {
  HOTFIX(this, task, goal, description, count);
  const int needed = goal->f_comp_num, have = count.count();
  show(goal, needed > 0 && have >= needed);
  // The count is added just while something is missing: 3 of 5 gets it, 5 of 5 leaves the plain
  // description.
  detailTipText->setText(have < needed ? description + countOf(have, needed) : description);
  detailTipText->object().setActive(needed > 0);
}

void MasterTipCell::initTaskOver(const TaskInfo& task, Row<TaskCompJsonData> goal) {
  HOTFIX(this, task, goal);
  show(goal, true);
  detailTipText->setText("有主线任务已完成");
  detailTipText->object().setActive(true);
}

// Counts go up while the player taps; a reward that becomes a way to somewhere is something else.
void MasterTipCell::show(Row<TaskCompJsonData> goal, bool done) {
  // This has to compare before the two fields take their new values.
  if (goal != currentComp || done != canReceive) meansAnew(object());
  currentComp = goal;
  canReceive = done;
  Over->setActive(done);
}

void MasterTipCell::OnClick() {
  HOTFIX(this);
  if (!currentComp || !mayAsk(pointerupID)) return;
  if (canReceive) {
    // onClickGet checks the state of the whole task, so a done goal in a task still in progress
    // claims nothing.
    if (const Ref<MasterTipsManager> tip = MasterTipsManager::current()) tip->onClickGet();
    return;
  }
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindowUI(WindowType::MasterStrokeManager);
  TaskJump::OnClickSkip(currentComp);
}
