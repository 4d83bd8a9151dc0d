#pragma once

#include <array>
#include <unordered_map>

#include "map/WayTile.h"

namespace Tarn {

// The road on one cell. Its picture follows from the neighbours that it leads to.
class UTileRoad : public WayTile {
 public:
  using Tiles = Grid<Ref<UTileRoad>>;
  using Shapes = std::array<Sprite, 16>;  // by the neighbours: bits for x - 1, y + 1, x + 1, y - 1

  inline static std::unordered_map<int, Shapes> roadSprites;  // by way type
  inline static std::array<bool, 16> flipMasks{};             // drawn as in a mirror
  static bool LoadRoadTileSprites();
  static void AddMirroredSprite(int a, int b, int c, int d, int A, int B, int C, int D);

  int RoadType() const { return roadType; }
  void setRoadType(int type);

  // Takes the shape that leads to the roads in the first grid and, where there is one, in the second.
  void EvaluateConnectivity(const Tiles& matA, const Tiles* matB = nullptr);
  void SetFlagShow(bool show);  // an end of the path that is being drawn

  void setOffsetRenderOrder(bool value) override;
  void PlaceFrontCornerAt(int x, int y) override;

  static void members(Class&);

 private:
  int roadType = 0;
  Bound<SpriteRenderer> rendererRoad, rendererFlag;
};

}  // namespace Tarn
