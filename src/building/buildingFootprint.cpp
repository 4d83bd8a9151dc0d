// The cells under a building that is moved, and whether it may stand there.
#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "engine/hotfix.h"

void UBuilding::addEditSprites(bool canEdit) {
  HOTFIX(this, canEdit);
}

void UBuilding::showEdit(bool flag) {
  HOTFIX(this, flag);
}

void UBuilding::setSpineWorkerActive(bool active) {
  HOTFIX(this, active);
}

bool UBuilding::BuildRegulation() {
  HOTFIX_VALUE(this);
  return BuildRegulation(dx, dy, width, height, settleSurface);
}

bool UBuilding::BuildRegulation(int dx, int dy, int width, int height, std::vector<int> applySurface) {
  HOTFIX_VALUE(dx, dy, width, height, applySurface);
  return false;
}
