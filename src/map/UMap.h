#pragma once

#include "engine/component.h"
#include "map/cell.h"

class UTile;

// The town's grid, and which tile stands on each cell.
class UMap : public Component {
 public:
  Cell size2D{100, 100};
  Grid<Ref<UTile>> tileMatrix;
  int validRangeLeft = 100, validRangeRight = 100, validRangeTop = 0, validRangeBottom = 200;

  Cell Size2D() const { return size2D; }
  // One less on each axis: the corners that cells share. Ground, roads and pavement lie on them.
  Cell corners() const { return {size2D.x - 1, size2D.y - 1}; }
  const Grid<Ref<UTile>>& Tiles() const { return tileMatrix; }
  Ref<UTile> GetTile(int x, int y);
  bool CheckGridValid(int x, int y);
  bool CheckGridValid(Cell gridCoord);
  bool IsCoordValid(Cell coord);
  bool CheckPosValid(Vec3 pos);  // x and z count
  bool CanPlaceAt(Ref<UTile> building, Vec3 pos);
  void RegisterTile(Ref<UTile> tile);

  void created() override;
  static void members(Class&);

 private:
  friend class UTileMovable;
  void fill(Cell min, Cell max, Ref<UTile> tile);
};
