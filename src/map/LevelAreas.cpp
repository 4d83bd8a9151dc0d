#include "map/LevelAreas.h"

#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "core/UserData.h"
#include "core/tables/map.h"
#include "game/General.pb.h"
#include "main/MainButtonUi.h"
#include "map/LoadingData.h"
#include "map/ULevelArea.h"
#include "map/UTerrainManager.h"

MEMBERS(LevelAreas, Component)

using Tarn::UserData;

namespace {

// Each lies over a plot. Land may be opened before its level comes, and then nobody wants a cloud over it.
bool isClosed(Cell area) {
  const auto* there = UBuildingManager::buildingCoordList.get(area);
  return there && *there && (*there)->isPlot() && (*there)->state == UBuilding::Idle;
}

}  // namespace

void LevelAreas::frame(float) {
  if (!UBuildingManager::stands()) return;
  const auto& visited = UserData::TargetFriend;
  const int level = UserData::IsVisitor && visited ? visited->level() : UserData::level;
  const int shown = LoadingData::shownTown();
  if (std::exchange(town, shown) != shown) cover(level);
  const auto isWatched = [] {  // the news of the level itself come first
    return !UserData::isLevelUp && (!MainButtonUi::_instance || MainButtonUi::_instance->checkNoneWindow());
  };
  std::erase_if(closed, [&](const Ref<ULevelArea>& area) {
    if ((area->Level() > level && isClosed(area->Coord())) || !isWatched()) return false;
    area->unlock();
    return true;
  });
}

void LevelAreas::cover(int level) {
  closed.clear();
  object().destroyChildren();
  for (const auto& [id, row] : BlockareaJsonData::dataDic) {
    if (row->level <= level || !isClosed({row->x, row->y})) continue;
    SceneObject& place = object().addChild(str("area ", id));
    place.setWorldPosition(Tarn::UTerrainManager::instance->calMapPos(row->x, row->y));
    closed.push_back(place.add<ULevelArea>());
    closed.back()->init({row->x, row->y}, {row->sizeX, row->sizeY}, row->level);
  }
}
