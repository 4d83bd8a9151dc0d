/*
 * Shows one item with its count and keeps both numbers, since the tap asks for the item again and
 * TaskCellManager reads the count when the reward flies off.
 */
#include "task/TaskCellBonus.h"

#include "core/AssetsManager.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "main/MainButtonUi.h"

MEMBERS(TaskCellBonus, Component, itemId, itemNum, icon, num, Init, OpenItemMessage)

void TaskCellBonus::Init(int itemid, int count) {
  HOTFIX(this, itemid, count);
  itemId = itemid;
  itemNum = count;
  icon->sprite = AssetsManager::LoadItemIcon(itemid);
  num->setText(std::to_string(count));
  object().setActive(true);
}

void TaskCellBonus::OpenItemMessage() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->openItemMessage(itemId, icon->object(), 0);
}
