// Which plots can be opened, and how the map shows it.
#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "engine/hotfix.h"

bool UBuilding::checkCanUnlock(Beside& besideList) {
  besideList.assign(size_t(width + height) * 2, {});
  return false;
}

bool UBuilding::GetCheckCanUnlock() {
  HOTFIX_VALUE(this);
  Beside beside;
  return checkCanUnlock(beside);
}

bool UBuilding::updateCanUnlockState() {
  HOTFIX_VALUE(this);
  return false;
}

void UBuildingManager::checkCanUnlock() {
  HOTFIX(this);
}
