// Fences take the shape that joins them to their neighbours.
#include "building/UBuilding.h"

#include "core/AssetsManager.h"
#include "core/OrlDebug.h"
#include "core/chance.h"
#include "engine/hotfix.h"

namespace {

// By the neighbours, read as a number in base 2. Some shapes are others, mirrored.
constexpr struct {
  // This goes to LoadFenceIcon as the number of the shape.
  const char* picture;
  bool mirrored;
} shapes[16] = {{"01", false}, {"08", true}, {"09", false}, {"06", true},  {"09", true}, {"05", false},
                {"04", false}, {"02", true}, {"08", false}, {"07", false}, {"05", true}, {"03", false},
                {"06", false}, {"03", true}, {"02", false}, {"10", false}};

}  // namespace

void UBuilding::updateFenceModel(Neighbours neighbours, bool edit) {
  HOTFIX(this, neighbours, edit);
  if (!IsFence) return;
  // While editing, the neighbours are only tried out: fenceList keeps the settled ones, from which
  // the other overload starts.
  if (!edit) fenceList = neighbours;
  int shape = 0;
  // The first neighbour counts 8, then 4, 2 and 1. Neighbours at (x, y+1) and (x, y-1) give 8 + 2
  // = 10, which is picture 05 mirrored.
  for (const bool neighbour : neighbours) shape = shape * 2 + neighbour;
  // An unchanged shape keeps its picture, which would otherwise be drawn by chance again. The
  // initial -1 lets shape 0 through.
  if (shape == fenceModel) return;
  fenceModel = shape;
  OrlDebug::Log(str("fence update model:", shape, " ", dx, ",", dy));
  const auto [number, mirrored] = shapes[shape];
  // The remainder plus 1 runs from 1 to F_fence, which must not be 0.
  picture().sprite = AssetsManager::LoadFenceIcon(buildingType, number, chance(0, 63) % row()->F_fence + 1);
  SceneObject& shown = picture().object();
  shown.setScale({mirrored ? -1.f : 1.f, 1, 1});
  // Mirroring turns the picture over to the other side of its origin; the shift by 2 brings it
  // back.
  shown.setPosition({mirrored ? 2.f : 0.f, 0});
}

void UBuilding::updateFenceModel(int index, bool val, bool edit) {
  HOTFIX(this, index, val, edit);
  Neighbours changed = fenceList;
  // An index outside 0 to 3 throws; a negative one becomes a huge size_t and throws too.
  changed.at(size_t(index)) = val;
  updateFenceModel(changed, edit);
}
