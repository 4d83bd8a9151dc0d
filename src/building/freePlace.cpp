#include "building/freePlace.h"

#include "building/UBuildingManager.h"
#include "core/CommonVariable.h"
#include "map/wayTypes.h"

using Code = Tarn::CommonVariable::BUILDING_CODE;

struct FreePlace::Wanted {
  bool isField;
  Cell size;
  std::vector<int> surfaces;
  bool fits(Cell at) const { return UBuilding::BuildRegulation(at.x, at.y, size.x, size.y, surfaces); }
};

namespace {

// Where something begins that stands so many steps from what begins at `start`; with 1 they touch.
int stepsFrom(int start, int length, int steps, int ownLength) {
  if (steps == 0) return start;
  return steps > 0 ? start + length + steps - 1 : start + steps - ownLength + 1;
}

int sign(int number) {
  return (number > 0) - (number < 0);
}

}  // namespace

std::optional<Cell> FreePlace::find(int type, Cell middle, const Ref<UBuilding>& lastField) {
  const auto row = BuildingBaseData::getItemData(type);
  if (!row) return {};
  const Wanted wanted{
      type == BuildingType::gengdi, {row->F_size_x, row->F_size_y}, surfacesIn(row->F_apply_scene_type)};
  constexpr int near = 3;
  for (int x = 0; x < near && !wanted.isField; ++x)
    for (int y = 0; y < near; ++y)
      if (const Cell cell = middle + Cell{x, y}; wanted.fits(cell)) return cell;

  if (wanted.isField && lastField)
    if (const auto place = beside(*lastField, wanted)) return place;
  for (const auto& [id, other] : UBuildingManager::buildingDic) {
    const auto kind = other ? other->row() : nullptr;
    const bool works = kind && (kind->F_code_type == Code::FACTORY || kind->F_code_type == Code::BREEDING);
    if (!works || other->isField() != wanted.isField) continue;
    if (const auto place = beside(*other, wanted)) return place;
  }
  return {};
}

std::optional<Cell> FreePlace::beside(const UBuilding& other, const Wanted& wanted) {
  const Cell ahead = direction, left{-ahead.y, ahead.x};
  const auto times = [](Cell way, int n) { return Cell{way.x * n, way.y * n}; };
  const std::vector<Cell> steps =
      wanted.isField ? std::vector{left, times(left, 2), ahead}
                     : std::vector{left,           ahead,           times(left, -1), times(ahead, -1),
                                   times(left, 2), times(ahead, 2), times(left, -2), times(ahead, -2)};
  for (const Cell step : steps) {
    const Cell place{stepsFrom(other.dx, other.width, step.x, wanted.size.x),
                     stepsFrom(other.dy, other.height, step.y, wanted.size.y)};
    if (!wanted.fits(place)) continue;
    direction = {sign(step.x), sign(step.y)};
    return place;
  }
  return {};
}
