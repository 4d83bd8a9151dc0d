/*
 * Shows one goal of the mayor's task with its icon, text, count and bar, and either the way to it
 * or the mark that it is done.
 */
#include "task/MasterTaskCell.h"

#include "core/AssetsManager.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Task.pb.h"
#include "net/messageValue.h"
#include "task/MasterStrokeManager.h"
#include "task/TaskJump.h"
#include "task/taskGoals.h"

MEMBERS(MasterTaskCell, Component, canReceive, currentComp, taskIcon, proGress, detailTipText, detailNumText,
        btnSkip, over, initTask, OnClickSkip)

void MasterTaskCell::initTask(const TaskInfo& task, Row<TaskCompJsonData> goal, std::string description,
                              const TaskCount& count) {
  HOTFIX(this, task, goal, description, count);
  const int needed = goal->f_comp_num, have = count.count();
  currentComp = goal;
  // A goal that needs nothing never counts as done, so it keeps its skip button and shows no text.
  // With 5 needed, 3 leave the button and 5 swap it for the mark.
  canReceive = needed > 0 && have >= needed;
  taskIcon->sprite = AssetsManager::LoadTaskTypeIcon(goal->f_icon);
  detailTipText->setText(needed > 0 ? description : "");
  detailNumText->setText(needed > 0 ? countOf(have, needed) : "");
  proGress->fillAmount = partOf(have, needed);
  btnSkip->setActive(!canReceive);
  over->setActive(canReceive);
}

void MasterTaskCell::OnClickSkip() {
  HOTFIX(this);
  if (MasterStrokeManager::instance) MasterStrokeManager::instance->Close();
  TaskJump::OnClickSkip(currentComp);
}
