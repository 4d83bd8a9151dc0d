#include "logistics/trainPrivilegeCell.h"

#include "core/AssetsManager.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "logistics/TrainBuffItemChooseManager.h"

MEMBERS(trainPrivilegeCell, Component, InitItem, Choose, UnChoose, GetItemId, item, itemid, chooseTag)

void trainPrivilegeCell::InitItem(int itemid) {
  HOTFIX(this, itemid);
  this->itemid = itemid;
  item->sprite = AssetsManager::LoadItemIcon(itemid);
  mark(false);
}

void trainPrivilegeCell::mark(bool chosen) {
  chooseTag->setActive(chosen);
}

void trainPrivilegeCell::Choose() {
  HOTFIX(this);
  Ref<trainPrivilegeCell>& chosen = object().inParents<TrainBuffItemChooseManager>()->CurryPrivilegeCell;
  const bool another = chosen != this;
  if (chosen) chosen->UnChoose(this);
  mark(another);
  chosen = another ? this : nullptr;
}

void trainPrivilegeCell::UnChoose(Ref<trainPrivilegeCell> curryObj) {
  HOTFIX(this, curryObj);
  if (curryObj != this) mark(false);
}
