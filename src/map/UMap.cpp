#include "map/UMap.h"

#include "engine/hotfix.h"
#include "engine/visual.h"
#include "map/UTile.h"

MEMBERS(UMap, Component, size2D, validRangeLeft, validRangeRight, validRangeTop, validRangeBottom, Size2D,
        Tiles, GetTile, (CheckGridValid, bool(int, int), bool(Cell)), IsCoordValid, CheckPosValid, CanPlaceAt,
        RegisterTile)

void UMap::created() {
  nameSortingLayers({"Sea", "Terrain", "Pavement", "Road", "Building", "default"});
  tileMatrix = Grid<Ref<UTile>>(size2D);
}

Ref<UTile> UMap::GetTile(int x, int y) {
  HOTFIX_VALUE(this, x, y);
  return tileMatrix[{x, y}];
}

bool UMap::CheckGridValid(int x, int y) {
  HOTFIX_VALUE(this, x, y);
  return x >= 0 && x < size2D.x && y >= 0 && y < size2D.y;
}

bool UMap::CheckGridValid(Cell gridCoord) {
  HOTFIX_VALUE(this, gridCoord);
  return CheckGridValid(gridCoord.x, gridCoord.y);
}

bool UMap::IsCoordValid(Cell coord) {
  HOTFIX_VALUE(this, coord);
  return CheckGridValid(coord.x, coord.y);
}

bool UMap::CheckPosValid(Vec3 pos) {
  HOTFIX_VALUE(this, pos);
  return CheckGridValid(int(pos.x), int(pos.z));
}

bool UMap::CanPlaceAt(Ref<UTile> building, Vec3 pos) {
  HOTFIX_VALUE(this, building, pos);
  return false;  // buildings test their footprint on the ground instead
}

void UMap::RegisterTile(Ref<UTile> tile) {
  HOTFIX(this, tile);
  fill(tile->AnchoredBoundMin(), tile->AnchoredBoundMax(), tile);
}

void UMap::fill(Cell min, Cell max, Ref<UTile> tile) {
  for (int x = min.x; x < max.x; ++x)
    for (int y = min.y; y < max.y; ++y) tileMatrix[{x, y}] = tile;
}
