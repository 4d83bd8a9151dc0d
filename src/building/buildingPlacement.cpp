// New buildings find their place, and standing ones move.
#include "building/UBuildingManager.h"
#include "engine/hotfix.h"

void UBuildingManager::SwitchType(int type) {
  HOTFIX(this, type);
  this->type = type;
}

void UBuildingManager::createNewBuilding(int index) {
  HOTFIX(this, index);
}

void UBuildingManager::moveBuilding() {
  HOTFIX(this);
}

void UBuildingManager::onClickBuildingEdit(bool candelete) {
  HOTFIX(this, candelete);
}

void UBuildingManager::ExitBuildingEditMode() {
  HOTFIX(this);
}

void UBuildingManager::settleDownBuilding() {
  HOTFIX(this);
}

void UBuildingManager::cancelToAnotherBuildingEdit() {
  HOTFIX(this);
}

void UBuildingManager::onClickDelete() {
  HOTFIX(this);
}

void UBuildingManager::lockedBuilding() {
  HOTFIX(this);
}

void UBuildingManager::OnExitBuildingEditMode() {
  HOTFIX(this);
  isEditMode = false;
}

void UBuildingManager::updateCreateCurrentInfo(const BuildingInfo& info) {
  takeIn(info);
}
