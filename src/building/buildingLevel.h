#pragma once

#include "core/tables/building.h"

class UBuilding;

// What a building of its level holds, and what the next level costs; none for what has no levels.
Row<BuildingLevelJsonData> levelOf(const UBuilding& building);
// How much it holds at its top level.
int topCapacity(const BuildingLevelJsonData& level);
