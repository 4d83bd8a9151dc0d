#include "task/MasterTipCell.h"

#include "core/cooldown.h"
#include "engine/hotfix.h"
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
  currentComp = goal;
  canReceive = needed > 0 && have >= needed;
  detailTipText->setText(have < needed ? description + countOf(have, needed) : description);
  detailTipText->object().setActive(needed > 0);
  Over->setActive(canReceive);
}

void MasterTipCell::initTaskOver(const TaskInfo& task, Row<TaskCompJsonData> goal) {
  HOTFIX(this, task, goal);
  currentComp = goal;
  canReceive = true;
  detailTipText->setText("有主线任务已完成");
  detailTipText->object().setActive(true);
  Over->setActive(true);
}

void MasterTipCell::OnClick() {
  HOTFIX(this);
  if (!currentComp || !mayAsk(pointerupID)) return;
  if (canReceive) {
    if (const Ref<MasterTipsManager> tip = MasterTipsManager::current()) tip->onClickGet();
    return;
  }
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindowUI(WindowType::MasterStrokeManager);
  TaskJump::OnClickSkip(currentComp);
}
