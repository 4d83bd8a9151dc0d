/*
 * Lists, for each holder and its record, the members known by name, which are the names that the
 * layer files use for them.
 */
#include "map/layers.h"

MEMBERS(MapBaseInfo::MapBase, void, x, y, type, invisible, locked, randomSpriteId)
MEMBERS(MapBaseInfo, void, mapBases)
MEMBERS(MapRoadInfo::MapRoad, void, x, y, drawType)
MEMBERS(MapRoadInfo, void, mapRoads)
MEMBERS(MapPavementInfo::MapPavement, void, x, y, drawType)
MEMBERS(MapPavementInfo, void, mapPavements)
MEMBERS(MapBuildingInfo::MapBuilding, void, x, y, type, locked, id, materialIndex, areaLevel)
MEMBERS(MapBuildingInfo, void, mapBuildings)
