#include "map/URoadManager.h"

#include <algorithm>
#include <utility>

#include "building/UBuildingManager.h"
#include "core/AssetsConf.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "hero/HeroRoadManager.h"
#include "map/LoadingData.h"
#include "map/layerFile.h"
#include "map/onlyOne.h"
#include "map/pace.h"
#include "map/spreadsheet.h"
#include "map/wayTypes.h"

namespace Tarn {

Ref<URoadManager> URoadManager::instance;

MEMBERS(URoadManager, Component, instance, Instance, enterRoadEditModeEvent, exitRoadEditModeEvent,
        protectFlag, map, roadTile, panel, tip, drawType, isRoadAddMode, isRoadEreaseMode, isLegalToAdd,
        isLegalToErease, initover, RoadTileMatrix, IsOccupying, startInit, checkInit, loadMapRoadData,
        saveMapRoadInfo, createRoadAt, SpawnNewTempRoadTile, WriteExcel, Clear, UpdateTileDisplayByCoord,
        UpdateTileDisplayWithTempMatrixAroundCoord, UpdateTileDisplayWithoutTempMatrix, SwitchDrawType,
        StartRoadEdit, startEraseRoad, ConfirmRoadOperation, CancelRoadOperation, OnDrag, OnTouchEnd,
        isInBuildArea, IsCoordLegalToDraw, IsCoordLegalToErease, TryAddRoadAt, TryMarkRoadToErease,
        DoesCoordContainsRoad, IsCoordConnectToTempEnd, GetTopoConnectivity, DrawAtScreenPosition,
        TryMoveTempEndTileTo, OnEnterRoadEditMode, CreateRoadTiles, RetrieveFourNeighbours,
        TryGetTileInMatrix, OnExitRoadEditMode, SendRoadAlterMessage)

Ref<URoadManager> URoadManager::Instance() {
  HOTFIX_VALUE();
  return onlyOne(instance);
}

// --- Building the layer ---

void URoadManager::startInit(bool update) {
  HOTFIX(this, update);
  building.stop();
  building = CreateRoadTiles(map, update);
}

void URoadManager::loadMapRoadData() {
  HOTFIX(this);
  if (const auto designed = loadLayer<MapRoadInfo>("road.bytes")) mapRoadList = designed->mapRoads;
}

void URoadManager::saveMapRoadInfo(std::vector<MapRoad> list) {
  HOTFIX(this, list);
  saveLayer("road.bytes", MapRoadInfo{list});
  OrlDebug::Log("save MapRoad Success!");
}

void URoadManager::WriteExcel(std::string excelName, std::string sheetName) {
  HOTFIX(this, excelName, sheetName);
  std::vector<SheetRow> rows{{"x", "y", "type"}};
  for (const MapRoad& designed : mapRoadList) rows.push_back({designed.x, designed.y, designed.drawType});
  writeSpreadsheet(excelName, sheetName, rows);
}

void URoadManager::clearTiles() {
  if (HeroRoadManager::instance) HeroRoadManager::instance->clear();
  for (Tiles* tiles : {&roadTileMatrix, &tempRoadTileMatrix}) {
    for (const Ref<UTileRoad>& tile : *tiles)
      if (tile) tile->object().destroy();
    *tiles = Tiles(map->corners());
  }
  tempRoadTileList.clear();
  tempRemoveRoadTileList.clear();
}

Routine URoadManager::CreateRoadTiles(Ref<UMap> map, bool update) {
  HOTFIX_ROUTINE(this, map, update);
  const bool stays = update && initover && town == LoadingData::shownTown();
  if (!stays) {
    initover = false;
    town = LoadingData::shownTown();
    clearTiles();
    co_await Assets::loadLater<Atlas>(AssetsConf::assetPath + AssetsConf::roadPath);
    UTileRoad::LoadRoadTileSprites();
    mapRoadList.clear();
    loadMapRoadData();
    Pace pace;
    for (size_t i = 0; i < mapRoadList.size(); ++i) {
      const MapRoad designed = mapRoadList[i];
      createRoadAt({designed.x, designed.y}, designed.drawType);
      if (i % 10 == 0 || pace.spent()) co_await endOfFrame();
    }
    checkInit();
    initover = true;
    co_await endOfFrame();
    if (!std::exchange(reported, true)) CommonVariable::checkDataInitOver();
  } else {
    checkInit();  // what is missing then was taken away while the server couldn't hear of it
    for (const auto& [x, y, type] : mapRoadList)
      if (!roadTileMatrix.get({x, y})) take({x, y}, type);
  }
  if (const auto buildings = UBuildingManager::Instance()) buildings->startInit(update);
  if (HeroRoadManager::instance) HeroRoadManager::instance->beginCheck();
}

// --- What the server tells ---

void URoadManager::checkInit() {
  HOTFIX(this);
  const auto reply = LoadingData::take(LoadingData::roadData, town);
  if (!reply) return;
  for (const auto& [cell, way] : LoadingData::waysIn(*reply)) take(cell, way);
}

void URoadManager::take(Cell cell, int way) {
  if (!roadTileMatrix.contains(cell))
    return OrlDebug::LogWarning(str("no road can lie at ", cell.x, " ", cell.y));
  if (way == 0) {
    std::erase_if(mapRoadList, [&](const MapRoad& road) { return Cell{road.x, road.y} == cell; });
    return remove(cell);
  }
  if (wayKind(way) != roadWay) return;
  if (const Ref<UTileRoad> there = roadTileMatrix[cell]; there && there->RoadType() == way) return;
  dropPreview(cell);
  createRoadAt(cell, way);
}

void URoadManager::remove(Cell cell) {
  const Ref<UTileRoad> tile = std::exchange(roadTileMatrix[cell], nullptr);
  if (!tile) return;
  std::erase(tempRemoveRoadTileList, tile);  // where the player may have marked it
  tile->object().destroy();
  UpdateTileDisplayWithTempMatrixAroundCoord(cell);
}

void URoadManager::dropPreview(Cell cell) {
  const Ref<UTileRoad> preview = std::exchange(tempRoadTileMatrix[cell], nullptr);
  if (!preview) return;
  std::erase(tempRoadTileList, preview);
  preview->object().destroy();
  showEnds();
  UpdateTileDisplayWithTempMatrixAroundCoord(cell);
}

void URoadManager::frame(float) {
  if (initover && LoadingData::roadData && LoadingData::mayTakeIn(town)) checkInit();
}

// --- Tiles ---

Ref<UTileRoad> URoadManager::make(Cell cell, int type) {
  if (!road) road = Scene::find("Road");
  SceneObject& made = copy(*roadTile, &*road);
  made.name = str(cell.x, cell.y);
  const Ref<UTileRoad> tile = made.get<UTileRoad>();
  tile->SetMap(map);
  tile->PlaceUnitTileAt(cell);
  tile->setRoadType(type);
  return tile;
}

Ref<UTileRoad> URoadManager::createRoadAt(Cell cell, int type) {
  HOTFIX_VALUE(this, cell, type);
  if (!roadTileMatrix.contains(cell)) {
    OrlDebug::LogWarning(str("no road can lie at ", cell.x, " ", cell.y));
    return {};
  }
  remove(cell);
  const Ref<UTileRoad> tile = roadTileMatrix[cell] = make(cell, type);
  UpdateTileDisplayByCoord(cell);
  UpdateTileDisplayWithTempMatrixAroundCoord(cell);
  return tile;
}

Ref<UTileRoad> URoadManager::SpawnNewTempRoadTile(int coordX, int coordZ) {
  HOTFIX_VALUE(this, coordX, coordZ);
  const Cell cell{coordX, coordZ};
  if (tempRoadTileMatrix[cell]) return tempRoadTileMatrix[cell];
  const Ref<UTileRoad> tile = tempRoadTileMatrix[cell] = make(cell, drawType);
  tile->setOffsetRenderOrder(true);
  tile->SetIsEditing(true);
  UpdateTileDisplayByCoord(cell);
  UpdateTileDisplayWithTempMatrixAroundCoord(cell);
  return tile;
}

void URoadManager::UpdateTileDisplayByCoord(Cell cell) {
  HOTFIX(this, cell);
  for (const Tiles* tiles : {&tempRoadTileMatrix, &roadTileMatrix})
    if (const Ref<UTileRoad> tile = tiles->get(cell))
      tile->EvaluateConnectivity(roadTileMatrix, &tempRoadTileMatrix);
}

void URoadManager::UpdateTileDisplayWithTempMatrixAroundCoord(Cell cell) {
  HOTFIX(this, cell);
  for (const Tiles* tiles : {&tempRoadTileMatrix, &roadTileMatrix})
    for (const Ref<UTileRoad>& tile : RetrieveFourNeighbours(*tiles, cell.x, cell.y))
      if (tile) tile->EvaluateConnectivity(roadTileMatrix, &tempRoadTileMatrix);
}

void URoadManager::UpdateTileDisplayWithoutTempMatrix(Cell cell) {
  HOTFIX(this, cell);
  for (const Ref<UTileRoad>& tile : RetrieveFourNeighbours(roadTileMatrix, cell.x, cell.y))
    if (tile) tile->EvaluateConnectivity(roadTileMatrix);
}

std::array<Ref<UTileRoad>, 4> URoadManager::RetrieveFourNeighbours(const Tiles& grid, int x, int z) {
  HOTFIX_VALUE(grid, x, z);
  return {grid.get({x, z - 1}), grid.get({x - 1, z}), grid.get({x, z + 1}), grid.get({x + 1, z})};
}

Ref<UTileRoad> URoadManager::TryGetTileInMatrix(const Tiles& grid, Cell cell) {
  HOTFIX_VALUE(grid, cell);
  return grid.get(cell);
}

void URoadManager::Clear() {
  HOTFIX();
  OnExitRoadEditMode();
  protectFlag = false;
  instance = nullptr;
  enterRoadEditModeEvent.clear();
  exitRoadEditModeEvent.clear();
}

}  // namespace Tarn
