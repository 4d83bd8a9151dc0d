/*
 * Keeps a tile's object, its size and the range of cells it covers in step. The object's position
 * is the middle of that range, with the map's y along the world's z, and the bounds are worked out
 * from it, so a tile needs its size before it is placed.
 */
#include "map/UTile.h"

#include "engine/hotfix.h"
#include "engine/spriteRenderer.h"
#include "map/UMap.h"

MEMBERS(UTile, Component, displayName, sprite, size2D, halfSize2D, anchoredPosition, anchoredBoundMin,
        anchoredBoundMax, map, Size2D, HalfSize, AnchoredBoundMin, AnchoredBoundMax, AnchoredPosition, SetMap,
        SetSize, SetupBySprite, UpdateAnchoredBound, PlaceFrontCornerAt,
        (PlaceUnitTileAt, void(int, int), void(Cell)), GetTileBoundMin, GetTileBoundMax,
        GetShapeIndexByTopoMask, setAnchoredPosition)

namespace {

// What a tile covers on its way along one axis begins and ends at whole cells; the little extra takes the
// error out of a sum of floats.
int cellAt(float place) {
  // 2.99997 counts as 3 rather than 2. Rounding down also holds below zero, where a plain cast
  // would turn -0.5 into 0.
  return int(std::floor(place + 0.0001f));
}

}  // namespace

void UTile::setAnchoredPosition(Vec2 place) {
  HOTFIX(this, place);
  anchoredPosition = place;
  // The bounds follow the object's own position, not `place`, so the object has to be moved there
  // before.
  UpdateAnchoredBound();
}

void UTile::SetMap(Ref<UMap> map) {
  HOTFIX(this, map);
  this->map = map;
}

void UTile::SetSize(int width, int height) {
  HOTFIX(this, width, height);
  halfSize2D = Vec2{float(width), float(height)} * 0.5f;
  object().child(0).setPosition({halfSize2D.x, 0, halfSize2D.y});
  size2D = {width, height};
  UpdateAnchoredBound();
}

void UTile::SetupBySprite(Sprite sprite, int width, int height) {
  HOTFIX(this, sprite, width, height);
  this->sprite = sprite;
  object().child(0).need<SpriteRenderer>().sprite = sprite;
  SetSize(width, height);
}

void UTile::UpdateAnchoredBound() {
  HOTFIX(this);
  anchoredBoundMin = GetTileBoundMin(object().position(), size2D);
  anchoredBoundMax = GetTileBoundMax(object().position(), size2D);
}

void UTile::PlaceFrontCornerAt(int x, int y) {
  HOTFIX(this, x, y);
  // The corner given is the first cell beyond the tile: 2 by 3 cells at (10, 10) have their middle
  // at (9, 8.5) and cover (8, 7) up to (10, 10).
  object().setPosition({float(x) - float(size2D.x) * 0.5f, 0, float(y) - float(size2D.y) * 0.5f});
  anchoredPosition = object().position();
  UpdateAnchoredBound();
}

void UTile::PlaceUnitTileAt(int x, int y) {
  HOTFIX(this, x, y);
  object().setPosition({float(x) + float(size2D.x) * 0.5f, 0, float(y) + float(size2D.y) * 0.5f});
  anchoredPosition = object().position();
  // One cell is covered here, whatever size2D says.
  anchoredBoundMin = {x, y};
  anchoredBoundMax = {x + 1, y + 1};
}

void UTile::PlaceUnitTileAt(Cell cell) {
  HOTFIX(this, cell);
  PlaceUnitTileAt(cell.x, cell.y);
}

Cell UTile::GetTileBoundMin(Vec3 pos, Cell size) {
  HOTFIX_VALUE(pos, size);
  return {cellAt(pos.x - float(size.x) * 0.5f), cellAt(pos.z - float(size.y) * 0.5f)};
}

Cell UTile::GetTileBoundMax(Vec3 pos, Cell size) {
  HOTFIX_VALUE(pos, size);
  return {cellAt(pos.x + float(size.x) * 0.5f), cellAt(pos.z + float(size.y) * 0.5f)};
}

int UTile::GetShapeIndexByTopoMask(int a, int b, int c, int d) {
  HOTFIX_VALUE(a, b, c, d);
  // 1, 0, 1, 1 gives 11.
  return a * 8 + b * 4 + c * 2 + d;
}
