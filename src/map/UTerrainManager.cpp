#include "map/UTerrainManager.h"

#include <utility>

#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/chance.h"
#include "core/tables/map.h"
#include "engine/hotfix.h"
#include "engine/scene.h"
#include "game/BuildingMsg.pb.h"
#include "hero/HeroRoadManager.h"
#include "map/LoadingData.h"
#include "map/UPavementManager.h"
#include "map/layerFile.h"
#include "map/pace.h"

namespace Tarn {

Ref<UTerrainManager> UTerrainManager::instance;

MEMBERS(UTerrainManager, Component, instance, supplySurface, enterTerrainEditModeEvent,
        exitTerrainEditModeEvent, invisibleMode, protectFlag, map, terrainTile, tapEffect, waterTapEffect,
        panel, drawType, isTerrainEditMode, initover, (calMapPos, Vec2(int, int), Vec2(float, float)),
        getMapdata, TerrainTiles, getBuildable, isWalterPostion, startInit, updateTerrain, checkInit,
        brushMap, Clear, SwitchDrawType, StartTerrainEditMode, ConfirmOperation, CancelOperation, OnTap,
        OnDrag, OnTapEffect, isInUnlockBuilding, setVisibleMode, changeMapVisibility, clearTile,
        saveMapBaseInfo, WriteExcel, CreateTerrainTiles, SendTerrainAlterMessage)

namespace {

int randomVariant() {
  return chance(0, 99);
}

}  // namespace

void UTerrainManager::created() {
  instance = this;
}

void UTerrainManager::started() {
  supplySurface.clear();
  for (const auto& [id, row] : TileJsonData::dataDic) supplySurface[id] = row->F_supply_scene_type;
  UTerrainTile::LoadTerrainTileSprites();
  Brush::bind(panel, {{this, &UTerrainManager::ConfirmOperation}, {this, &UTerrainManager::CancelOperation}});
  UTouchManager::tapEvent.add({this, &UTerrainManager::OnTapEffect});
}

void UTerrainManager::destroyed() {
  UTouchManager::tapEvent.remove({this, &UTerrainManager::OnTapEffect});
}

// --- Questions of the other layers ---

Vec2 UTerrainManager::calMapPos(int x, int y) {
  HOTFIX_VALUE(this, x, y);
  const Cell size = map->Size2D();
  return {float(x + y - size.x), float(y - x) / 2 - float(size.y - 1) / 2};
}

Vec2 UTerrainManager::calMapPos(float x, float y) {
  HOTFIX_VALUE(this, x, y);
  const Cell size = map->Size2D();
  return {x + y - float(size.x) - 1, (y - x) / 2 - float(size.y) / 2 + 1};
}

bool UTerrainManager::getBuildable(Vec2 pos, std::optional<std::vector<int>> surfaces, int width,
                                   int height) {
  HOTFIX_VALUE(this, pos, surfaces, width, height);
  const Cell corner{int(pos.x), int(pos.y)};
  if (!mapBaseData.contains(corner) || mapBaseData[corner].locked) return false;
  if (!surfaces || width < 1 || height < 1) return true;
  const auto ground = TileJsonData::getItemData(mapBaseData[corner].type);
  return ground && std::ranges::count(*surfaces, ground->F_supply_scene_type);
}

bool UTerrainManager::isWalterPostion(int x, int y) {
  HOTFIX_VALUE(this, x, y);
  for (const auto& [way, index] : tilesOfCorner) {
    const Ref<UTerrainTile> tile = terrainTiles.get(Cell{x, y} + way);
    if (!tile || tile->CornerTypes()[size_t(index)] != TerrainTileType::Water) return false;
  }
  return true;
}

// --- Painting ---

Ref<UTerrainTile> UTerrainManager::initTile(Cell cell) {
  Ref<UTerrainTile>& tile = terrainTiles[cell];
  if (tile) return tile;
  if (!terrain) terrain = Scene::find("Terrain");
  SceneObject& made = copy(*terrainTile, &*terrain);
  made.name = str(cell.x, " ", cell.y);
  made.setPosition(calMapPos(cell.x, cell.y) - Vec2{1, 0});
  tile = made.get<UTerrainTile>();
  return tile;
}

void UTerrainManager::brushMap(Vec2 pos, int type, bool invisible, int randomSpriteId, bool locked,
                               bool modify, bool init) {
  HOTFIX(this, pos, type, invisible, randomSpriteId, locked, modify, init);
  ++changes;
  const Cell corner{int(pos.x), int(pos.y)};
  for (const auto& [way, index] : tilesOfCorner) {
    const Cell cell = corner + way;
    if (!terrainTiles.contains(cell)) continue;
    const Ref<UTerrainTile> tile = init ? initTile(cell) : terrainTiles[cell];
    if (invisible || !tile || !tile->object().active()) continue;
    tile->SetTileTypeByCornerIndex(TerrainTileType(type), index);
    tile->EvaluateLayerRender(randomSpriteId, locked, modify);
    tile->SetMarkIsEditing(modify);
  }
}

// --- Building the layer ---

void UTerrainManager::startInit() {
  HOTFIX(this);
  OrlDebug::Log("============> start load terrain");
  building.stop();
  building = CreateTerrainTiles(map, false);
}

void UTerrainManager::updateTerrain() {
  HOTFIX(this);
  building.stop();
  building = CreateTerrainTiles(map, true);
}

void UTerrainManager::fillCorners(const MapBaseInfo* designed) {
  const Cell size = map->corners();
  mapBaseData = Grid<MapBase>(size);
  for (int x = 0, entry = 0; x < size.x; ++x)
    for (int y = 0; y < size.y; ++y, ++entry) {
      const bool known = designed && size_t(entry) < designed->mapBases.size();
      mapBaseData[{x, y}] = known ? designed->mapBases[size_t(entry)]
                                  : MapBase{x, y, drawType, false, false, designed ? 0 : randomVariant()};
    }
}

Routine UTerrainManager::CreateTerrainTiles(Ref<UMap> map, bool update) {
  HOTFIX_ROUTINE(this, map, update);
  const bool stays = update && initover && town == LoadingData::shownTown();
  if (!stays) {
    initover = false;
    town = LoadingData::shownTown();
    if (terrainTiles.size() != map->Size2D()) terrainTiles = Grid<Ref<UTerrainTile>>(map->Size2D());
    const auto designed = loadLayer<MapBaseInfo>("base.bytes");
    fillCorners(designed.get());
    Pace pace;
    for (size_t i = 0; designed && i < designed->mapBases.size(); ++i) {
      const MapBase& corner = designed->mapBases[i];
      brushMap({float(corner.x), float(corner.y)}, corner.type, corner.invisible, corner.randomSpriteId,
               corner.locked, false, true);
      if (i % 1000 == 0 || pace.spent()) co_await endOfFrame();
    }
    checkInit();
    initover = true;
    if (!std::exchange(reported, true)) CommonVariable::checkDataInitOver();
  }
  if (const auto pavement = UPavementManager::Instance()) pavement->startInit(update);
  if (HeroRoadManager::instance) HeroRoadManager::instance->beginCheck();
}

void UTerrainManager::checkInit() {
  HOTFIX(this);
  const auto reply = LoadingData::take(LoadingData::terrainAlterData, town);
  if (!reply) return;
  for (const SceneTexturesDatas& told : reply->datas()) {
    const Cell at{told.x(), told.y()};
    if (!mapBaseData.contains(at)) {
      OrlDebug::LogWarning(str("the ground ends before ", at.x, " ", at.y));
      continue;
    }
    MapBase& corner = mapBaseData[at];
    corner.type = told.textures();
    brushMap({float(at.x), float(at.y)}, corner.type, false, randomVariant(), corner.locked, false, false);
  }
  for (const MapBase& stroke : modifiedMapList) show(stroke);  // the player goes on painting
}

void UTerrainManager::frame(float) {
  if (initover && LoadingData::terrainAlterData && LoadingData::mayTakeIn(town)) checkInit();
}

void UTerrainManager::Clear() {
  HOTFIX();
  Brush::leave(exitTerrainEditModeEvent);
  exitTerrainEditModeEvent.clear();
  invisibleMode = false;
  supplySurface.clear();
}

}  // namespace Tarn
