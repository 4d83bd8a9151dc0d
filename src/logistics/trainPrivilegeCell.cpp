#include "logistics/trainPrivilegeCell.h"

#include "core/AssetsManager.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "logistics/TrainBuffItemChooseManager.h"

MEMBERS(trainPrivilegeCell, Component, InitItem, Choose, UnChoose, GetItemId, item, itemName, itemid,
        chooseTag)

void trainPrivilegeCell::InitItem(int itemid) {
  HOTFIX(this, itemid);
  this->itemid = itemid;
  item->sprite = AssetsManager::LoadItemIcon(itemid);
  const auto row = ItemJsonData::getItemData(itemid);
  itemName->setText(row ? std::string(row->F_name) : "");
  mark(false);
}

int trainPrivilegeCell::GetItemId() const {
  HOTFIX_VALUE(this);
  return itemid;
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
