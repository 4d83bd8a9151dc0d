#include "hero/heroLevelCell.h"

#include "core/LoadExcelData.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "hero/HeroLevelUp.h"
#include "market/InventoryManager.h"
#include "ui/ToastManager.h"
#include "ui/itemCell.h"

MEMBERS(heroLevelCell, Component, UpDateitemNum, OnClick, onLongPress, OnPressCancel, itemId, itemNum, favor,
        gain)

HeroLevelUp& heroLevelCell::panel() const {
  return *object().inParents<HeroLevelUp>();
}

void heroLevelCell::Init(const HeroItemExpJsonData& expItem) {
  itemId = expItem.f_item_id;
  favor->setActive(!expItem.f_like.empty());
  gain->setText(str("+", expItem.f_exp));
  UpDateitemNum();
}

void heroLevelCell::UpDateitemNum() {
  HOTFIX(this);
  itemNum = InventoryManager::inquireAmount(itemId) - panel().chosen(itemId);
  showItem(object(), itemId, str(itemNum));
}

// The highest level takes nothing more.
bool heroLevelCell::add() {
  constexpr int highest = 70710;
  if (itemNum < 1) return false;
  if (panel().isFull()) {
    if (LoadExcelData::AddLockMessageDic(highest, 5)) ToastManager::tip(highest);  // not for every present
    return false;
  }
  panel().addItemDic(itemId);
  UpDateitemNum();
  return true;
}

void heroLevelCell::OnClick() {
  HOTFIX(this);
  constexpr float pause = 0.1f;
  if (LoadExcelData::AddLockMessageDic(MSG::HeroLevelUpgradeReq, pause) && add()) panel().Use();
}

void heroLevelCell::onLongPress() {
  HOTFIX(this);
  add();
}

void heroLevelCell::OnPressCancel() {
  HOTFIX(this);
  panel().Use();
}
