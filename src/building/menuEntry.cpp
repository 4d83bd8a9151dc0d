#include "building/menuEntry.h"

#include "building/UBuildingCell.h"
#include "core/UserData.h"
#include "core/parse.h"
#include "map/wayTypes.h"

MenuEntry::MenuEntry(const std::string& buildingType) {
  const size_t stroke = buildingType.rfind('_');
  if (stroke == buildingType.npos) return;
  id = wholeNumber(buildingType.substr(stroke + 1)).value_or(0);
  const std::string name = buildingType.substr(0, stroke);
  if (name == "building_base") kind = Building;
  if (name == "tile") kind = Ground;
  if (name == "scene_way" || name == "scene_brick")
    kind = wayKind(id) == roadWay ? Road : wayKind(id) == pavementWay ? Pavement : Unknown;
}

int MenuEntry::allowed(const MenuIconJsonData& row) const {
  if (kind == Building) return UBuildingCell::checkBuildLocked(id);
  return Tarn::UserData::Level() >= row.level;
}
