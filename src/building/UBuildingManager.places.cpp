// Where a new building can stand.
#include "building/UBuildingManager.h"

#include <algorithm>

#include "building/workshops.h"
#include "core/CommonVariable.h"
#include "engine/hotfix.h"
#include "map/UTerrainManager.h"
#include "map/wayTypes.h"

using Type = BuildingType;

namespace {

// The ground that a type needs; without a row it fits nowhere.
class Footprint {
 public:
  explicit Footprint(int type) : row(BuildingBaseData::getItemData(type)) {
    if (row) surfaces = surfacesIn(row->F_apply_scene_type);
  }
  bool fits(Cell at) const {
    return row && UBuilding::BuildRegulation(at.x, at.y, row->F_size_x, row->F_size_y, surfaces);
  }
  // So many steps from another building; with 1 they touch.
  Cell beside(const UBuilding& other, Cell steps) const {
    const auto from = [](int start, int length, int count, int own) {
      if (count == 0) return start;
      return count > 0 ? start + length + count - 1 : start + count - own + 1;
    };
    if (!row) return {};
    return {from(other.dx, other.width, steps.x, row->F_size_x),
            from(other.dy, other.height, steps.y, row->F_size_y)};
  }

 private:
  Row<BuildingBaseData> row;
  std::vector<int> surfaces;
};

Cell times(Cell way, int count) {
  return {way.x * count, way.y * count};
}

}  // namespace

// Fields lie side by side, beginning with the last one. Others come near the middle of the screen or, where
// that is full, beside a factory or a farm.
std::optional<Cell> UBuildingManager::choosePlace(Cell middle) {
  constexpr int near = 3;
  const bool field = type == Type::gengdi;
  Cell place;
  dontHavNull = true;
  if (!field) place = findPoint(middle, type, near);
  if (!field && dontHavNull) place = findAround(middle);
  if (field && lastBuild) place = ChooseGengDiPos(lastBuild);
  if (dontHavNull) place = CheckBuildDic(field);
  return dontHavNull ? std::nullopt : std::optional(place);
}

Cell UBuildingManager::findPoint(Cell cell, int type, int count) {
  HOTFIX_VALUE(this, cell, type, count);
  const Footprint wanted(type);
  for (int x = 0; x < count; ++x)
    for (int y = 0; y < count; ++y)
      if (const Cell place = cell + Cell{x, y}; wanted.fits(place)) return dontHavNull = false, place;
  return dontHavNull = true, Cell{};
}

// In growing rings, as far as the player sees: a flight across the town would take him from what he looks at.
Cell UBuildingManager::findAround(Cell middle) {
  constexpr int inView = 9;
  UMap& map = *Tarn::UTerrainManager::instance->map;
  const Footprint wanted(type);
  for (int ring = 1; ring <= inView; ++ring)
    for (int x = -ring; x <= ring; ++x)
      for (int y = -ring; y <= ring; y += std::abs(x) == ring ? 1 : 2 * ring)
        if (const Cell place = middle + Cell{x, y}; map.CheckGridValid(place) && wanted.fits(place))
          return dontHavNull = false, place;
  return {};
}

// --- Beside what stands ---

Cell UBuildingManager::chooseBeside(const Building& other, const std::vector<Cell>& steps) {
  const auto sign = [](int number) { return (number > 0) - (number < 0); };
  const Footprint wanted(type);
  dontHavNull = true;
  for (const Cell step : steps) {
    const Cell place = wanted.beside(*other, step);
    if (!wanted.fits(place)) continue;
    dontHavNull = false;
    direction = {sign(step.x), sign(step.y)};
    return place;
  }
  return {};
}

Cell UBuildingManager::ChoosePos(Building other) {
  HOTFIX_VALUE(this, other);
  const Cell ahead = direction, left{-ahead.y, ahead.x};
  return chooseBeside(other, {left, ahead, times(left, -1), times(ahead, -1), times(left, 2), times(ahead, 2),
                              times(left, -2), times(ahead, -2)});
}

Cell UBuildingManager::ChooseGengDiPos(Building field) {
  HOTFIX_VALUE(this, field);
  const Cell ahead = direction, left{-ahead.y, ahead.x};
  return chooseBeside(field, {left, times(left, 2), ahead});
}

Cell UBuildingManager::CheckBuildDic(bool isField) {
  HOTFIX_VALUE(this, isField);
  dontHavNull = true;
  for (const auto& [id, other] : buildingDic) {
    if (!other || !isWorkshop(other->buildingType) || other->isField() != isField) continue;
    const Cell place = isField ? ChooseGengDiPos(other) : ChoosePos(other);
    if (!dontHavNull) return place;
  }
  return {};
}
