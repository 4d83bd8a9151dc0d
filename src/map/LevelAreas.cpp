#include "map/LevelAreas.h"

#include "core/UserData.h"
#include "core/tables/map.h"
#include "game/General.pb.h"
#include "main/MainButtonUi.h"
#include "map/LoadingData.h"
#include "map/ULevelArea.h"
#include "map/UTerrainManager.h"

MEMBERS(LevelAreas, Component)

using Tarn::UserData;

void LevelAreas::frame(float) {
  if (!Tarn::UTerrainManager::instance->initover) return;
  const auto& visited = UserData::TargetFriend;
  const int level = UserData::IsVisitor && visited ? visited->level() : UserData::level;
  const int shown = LoadingData::shownTown();
  if (std::exchange(town, shown) != shown) cover(level);
  const auto isWatched = [] {  // the news of the level itself come first
    return !UserData::isLevelUp && (!MainButtonUi::_instance || MainButtonUi::_instance->checkNoneWindow());
  };
  std::erase_if(closed, [&](const Ref<ULevelArea>& area) {
    if (area->Level() > level || !isWatched()) return false;
    area->unlock();
    return true;
  });
}

void LevelAreas::cover(int level) {
  closed.clear();
  object().destroyChildren();
  for (const auto& [id, row] : BlockareaJsonData::dataDic) {
    if (row->level <= level) continue;
    SceneObject& place = object().addChild(str("area ", id));
    place.setWorldPosition(Tarn::UTerrainManager::instance->calMapPos(row->x, row->y));
    closed.push_back(place.add<ULevelArea>());
    closed.back()->init({row->x, row->y}, {row->sizeX, row->sizeY}, row->level);
  }
}
