#include "building/UBuildingCell.h"

#include <algorithm>

#include "building/UBuildingManager.h"
#include "building/UBuildingWindow.h"
#include "building/menuEntry.h"
#include "core/AssetsManager.h"
#include "core/PlayerPrefsOverride.h"
#include "core/UserData.h"
#include "core/tables/building.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "toast/ToastManager.h"

MEMBERS(UBuildingCell, Component, type, locked, lockedtip, textName, buildNum, unlocktip, cellIcon, numboard,
        redDotItem, select, init, SetRedDot, checkBuildLocked, onClickCell, onHold, onRelease)

void UBuildingCell::init(Row<MenuIconJsonData> data, int nownum, std::function<void()> action, bool Select) {
  HOTFIX(this, data, nownum, action, Select);
  constexpr int noLimit = 9999;
  const MenuEntry entry(data->building_type);
  const int allowed = entry.allowed(*data);
  const bool counted = entry.kind == MenuEntry::Building;
  type = entry.id;
  locked = nownum >= allowed;
  needshowcost = counted;
  clickAction = std::move(action);
  if (allowed == 0) lockedtip = str(data->level, "级解锁");

  SetRedDot(data);
  PlayerPrefsOverride::SetInt(UBuildingWindow::buildingRedDot + data->building_type, allowed);
  select->setActive(Select);
  object().name = data->name;
  textName->setText(data->name);
  cellIcon->sprite = AssetsManager::LoadBuildingMenuIcon(data->icon);
  cellIcon->tint = locked ? Tint::Grey : Tint::Plain;
  numboard->setActive(counted && allowed > 0);
  buildNum->setText(allowed >= noLimit ? "不限" : str(std::min(nownum, allowed), "/", allowed));
  unlocktip->object().setActive(allowed == 0);
  unlocktip->setText(lockedtip);
}

void UBuildingCell::SetRedDot(Row<MenuIconJsonData> data) {
  HOTFIX(this, data);
  if (const RedDotDataMgr::Seen* seen = UBuildingWindow::seenIn(data->menu_type)) {
    const auto entry = seen->find(data->building_type);
    redDotItem->setActive(entry != seen->end() && !entry->second);
  }
}

int UBuildingCell::checkBuildLocked(int type) {
  HOTFIX_VALUE(type);
  int allowed = 0;
  for (int level = 0; level <= Tarn::UserData::Level(); ++level)
    if (const int* most = BuildingUnlockJsonData::buildingUnlockLevelDic.get(tableKey(type, level)))
      allowed = *most;
  return allowed;
}

void UBuildingCell::onClickCell() {
  HOTFIX(this);
  select->setActive(false);
  if (locked) return ToastManager::tip(lockedtip);
  if (clickAction) clickAction();
  UBuildingManager::Instance()->menuCell = this;  // whoever makes one field can go on with the next
}

void UBuildingCell::onHold() {
  HOTFIX(this);
  if (needshowcost) UBuildingWindow::instance->showInfo(type, object());
}

void UBuildingCell::onRelease() {
  HOTFIX(this);
  UBuildingWindow::instance->hideInfoNode();
}
