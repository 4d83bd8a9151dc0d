/*
 * Shows one buff's chosen reward or a mark for choosing one, together with the uses left, and
 * passes a press on to Train with the values kept by Init.
 */
#include "logistics/PrivilegeNodeCell.h"

#include "core/AssetsManager.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Buff.pb.h"
#include "logistics/Train.h"
#include "net/messageValue.h"

MEMBERS(PrivilegeNodeCell, Component, Init, ShowBuffItemChoose, buffid, lockItemId, useNum, chooseItemGroup,
        times, add, item)

void PrivilegeNodeCell::Init(const BuildingBuffsRewardLockInfo& info) {
  HOTFIX(this, info);
  buffid = info.buffid();
  lockItemId = info.lockitemid();
  useNum = info.usenum();
  chooseItemGroup = info.chooseitemgroup();
  times->setText(str("剩余", useNum, "次"));
  // An item id of 0 or below means that nothing is chosen yet, so the add mark and the icon
  // exclude each other.
  const bool chosen = lockItemId > 0;
  add->setActive(!chosen);
  item->object().setActive(chosen);
  if (chosen) item->sprite = AssetsManager::LoadItemIcon(lockItemId);
}

void PrivilegeNodeCell::ShowBuffItemChoose() {
  HOTFIX(this);
  if (Train::instance) Train::instance->chooseReward(chooseItemGroup, buffid, lockItemId);
}
