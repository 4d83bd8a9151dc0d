/*
 * Chooses a road's picture by which of its four neighbours are roads too. The pictures are loaded
 * once for all tiles; a tile is then placed, which sets the cell it looks around from, given a
 * type, and evaluated. Placing or removing a road changes the shapes next to it, so the neighbours
 * need EvaluateConnectivity as well.
 */
#include "map/UTileRoad.h"

#include "engine/hotfix.h"
#include "map/wayTypes.h"

namespace Tarn {

MEMBERS(UTileRoad, WayTile, roadType, rendererRoad, rendererFlag, SetFlagShow, LoadRoadTileSprites,
        AddMirroredSprite, EvaluateConnectivity, setOffsetRenderOrder, PlaceFrontCornerAt)

bool UTileRoad::LoadRoadTileSprites() {
  HOTFIX_VALUE();
  roadSprites.clear();
  flipMasks = {};
  eachWaySprite("Art/Map/Road/MapRoadAtlas.spriteatlas",
                [](int type, const std::string& name, const Sprite& sprite) {
                  constexpr size_t fromEnd = 11;  // where the four digits of the shape begin
                  if (name.size() < fromEnd) return;
                  const char* digits = &name[name.size() - fromEnd];
                  roadSprites[type][size_t(GetShapeIndexByTopoMask(
                      digits[0] == '1', digits[1] == '1', digits[2] == '1', digits[3] == '1'))] = sprite;
                });
  // The mirror swaps x - 1 with y + 1 and x + 1 with y - 1. Six shapes get their picture this way
  // from six others; 0000, 0011, 1100 and 1111 are their own mirror images. It copies within the
  // types already loaded, so it must follow the atlas.
  AddMirroredSprite(0, 0, 0, 1, 0, 0, 1, 0);
  AddMirroredSprite(0, 1, 0, 1, 1, 0, 1, 0);
  AddMirroredSprite(0, 1, 1, 0, 1, 0, 0, 1);
  AddMirroredSprite(0, 1, 1, 1, 1, 0, 1, 1);
  AddMirroredSprite(1, 0, 0, 0, 0, 1, 0, 0);
  AddMirroredSprite(1, 1, 0, 1, 1, 1, 1, 0);
  return true;
}

void UTileRoad::AddMirroredSprite(int a, int b, int c, int d, int A, int B, int C, int D) {
  HOTFIX(a, b, c, d, A, B, C, D);
  const auto from = size_t(GetShapeIndexByTopoMask(a, b, c, d)),
             to = size_t(GetShapeIndexByTopoMask(A, B, C, D));
  for (auto& [type, shapes] : roadSprites) shapes[to] = shapes[from];
  flipMasks[to] = true;
}

void UTileRoad::setRoadType(int type) {
  roadType = type;
  takeSurfaces(type);
}

void UTileRoad::EvaluateConnectivity(const Tiles& matA, const Tiles* matB) {
  HOTFIX(this, matA, matB);
  const auto leadsTo = [&](int dx, int dy) {
    const Cell to = intCoord + Cell{dx, dy};
    return matA.get(to) || (matB && matB->get(to));
  };
  if (!rendererRoad) return;
  // Roads at x - 1 and y - 1 give 1001, number 9, which shows the picture of 0110 flipped. The
  // neighbour's type doesn't matter.
  const auto shape =
      size_t(GetShapeIndexByTopoMask(leadsTo(-1, 0), leadsTo(0, 1), leadsTo(1, 0), leadsTo(0, -1)));
  const auto shapes = roadSprites.find(roadType);
  rendererRoad->sprite = shapes == roadSprites.end() ? Sprite() : shapes->second[shape];
  rendererRoad->flipX = flipMasks[shape];
}

void UTileRoad::SetFlagShow(bool show) {
  HOTFIX(this, show);
  rendererFlag->setEnabled(show);
}

void UTileRoad::setOffsetRenderOrder(bool value) {
  HOTFIX(this, value);
  WayTile::setOffsetRenderOrder(value);
  rendererRoad->sortingOrder = value ? lift : 0;
  rendererFlag->sortingOrder = rendererRoad->sortingOrder + 3;
}

void UTileRoad::PlaceFrontCornerAt(int x, int y) {
  HOTFIX(this, x, y);
  UTile::PlaceFrontCornerAt(x, y);
  // The corner lies beyond the tile, so a road placed at (5, 5) is on cell (4, 4).
  intCoord = {x - 1, y - 1};
}

}  // namespace Tarn
