#include "building/buildingLevel.h"

#include "building/UBuilding.h"

Row<BuildingLevelJsonData> levelOf(const UBuilding& building) {
  const int copy = BuildingUnlockJsonData::numberUpTo(building.buildingType, building.ModelNum);
  const auto unlocked = BuildingUnlockJsonData::getItemData(tableKey(building.buildingType, copy));
  return unlocked ? BuildingLevelJsonData::getItemData(tableKey(unlocked->id, building.ModelLevel)) : nullptr;
}

int topCapacity(const BuildingLevelJsonData& level) {
  return BuildingLevelJsonData::getMaxLevelData(str("F_count_", level.F_building_id));
}
