// The designed town becomes the layer files when the content is packed.
#include "engine/pack/pack.h"
#include "map/layerFile.h"
#include "map/townDrawing.h"

namespace {

// Meadows lie in two greens, like a chessboard, with grass and flowers here and there. Which of its pictures
// a tile shows follows from this number: see UTerrainTile.
int variantOf(const TownDrawing::Cell& cell) {
  const uint32_t chance = uint32_t(cell.x * 73856093 ^ cell.y * 19349663) * 2654435761u >> 24;
  enum { dark = 0, tufts = 1, flowers = 2, plain = 5 };
  const bool decorated = chance % 16 == 0;
  const int picture = (cell.x + cell.y) % 2 ? (decorated ? flowers : dark) : (decorated ? tufts : plain);
  return picture + int(chance % 10) * 10;
}

PackedFiles packTown(const std::string& text) {
  const TownDrawing town = TownDrawing::read(text);
  MapBaseInfo ground;
  MapRoadInfo roads;
  MapPavementInfo pavement;
  MapBuildingInfo buildings;
  for (const TownDrawing::Cell& cell : town.cells) {
    const auto [x, y, type, things] = cell;
    ground.mapBases.push_back({x, y, type, type == 0, cell.thing("locked") != 0, variantOf(cell)});
    if (const int road = cell.thing("road")) roads.mapRoads.push_back({x, y, road});
    if (const int floor = cell.thing("pavement")) pavement.mapPavements.push_back({x, y, floor});
    if (const int building = cell.thing("building"))
      buildings.mapBuildings.push_back({x, y, building, cell.thing("closed") != 0, town.numberOf(cell),
                                        cell.thing("look"), cell.thing("level")});
  }
  return {{"base.bytes", encodeLayer(ground)},
          {"road.bytes", encodeLayer(roads)},
          {"pavement.bytes", encodeLayer(pavement)},
          {"building.bytes", encodeLayer(buildings)}};
}
const bool filed = packsAs(".town", &packTown);

}  // namespace
