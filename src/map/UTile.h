#pragma once

#include <string>

#include "engine/component.h"
#include "engine/sprite.h"
#include "map/cell.h"

class UMap;

// Everything that stands on cells of the town. The picture hangs on the object's first child.
class UTile : public Component {
 public:
  Cell Size2D() const { return size2D; }
  Vec2 HalfSize() const { return halfSize2D; }
  Cell AnchoredBoundMin() const { return anchoredBoundMin; }  // the first cell that is covered
  Cell AnchoredBoundMax() const { return anchoredBoundMax; }  // the first one beyond
  Vec2 AnchoredPosition() const { return anchoredPosition.xy(); }
  void setAnchoredPosition(Vec2 place);

  void SetMap(Ref<UMap> map);
  void SetSize(int width, int height);
  void SetupBySprite(Sprite sprite, int width, int height);
  void UpdateAnchoredBound();

  virtual void PlaceFrontCornerAt(int x, int y);
  virtual void PlaceUnitTileAt(int x, int y);
  virtual void PlaceUnitTileAt(Cell cell);

  static Cell GetTileBoundMin(Vec3 pos, Cell size);
  static Cell GetTileBoundMax(Vec3 pos, Cell size);
  // The number of one of 16 shapes; each argument is 0 or 1.
  static int GetShapeIndexByTopoMask(int a, int b, int c, int d);

  static void members(Class&);

 protected:
  std::string displayName;
  Sprite sprite;
  Cell size2D{1, 1};
  Vec2 halfSize2D{1, 1};
  Vec3 anchoredPosition;
  Cell anchoredBoundMin, anchoredBoundMax;
  Ref<UMap> map;
};
