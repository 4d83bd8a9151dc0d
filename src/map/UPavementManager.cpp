#include "map/UPavementManager.h"

#include <algorithm>
#include <utility>

#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/tables/map.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "map/LoadingData.h"
#include "map/URoadManager.h"
#include "map/layerFile.h"
#include "map/onlyOne.h"
#include "map/pace.h"
#include "map/wayTypes.h"

namespace Tarn {

Ref<UPavementManager> UPavementManager::instance;

MEMBERS(UPavementManager, Component, instance, Instance, applySurface, enterPavementEditModeEvent,
        exitPavementEditModeEvent, protectFlag, map, pavementTile, panel, tip, drawType, isPavementAddMode,
        isPavementEreaseMode, isLegalToAdd, isLegalToErease, initover, PavementMatrix, IsOccupying, getSprite,
        startInit, checkInit, loadMapPavementData, saveMapPavementInfo, SpawnNewTempPavementTile,
        initApplySurface, Clear, SwitchDrawType, StartPavementEdit, StartErasePavement, ConfirmOperation,
        CancelOperation, OnDrawPavementAt, isInBuildArea, IsCoordValidForPavementDrawing,
        IsCoordValidForPavementEreasing, TryDrawAt, MarkTileForDelete, OnEnterPavementEditMode,
        OnExitPavementEditMode, SendRoadAlterMessage, CreatePavementTiles)

Ref<UPavementManager> UPavementManager::Instance() {
  HOTFIX_VALUE();
  return onlyOne(instance);
}

Sprite UPavementManager::getSprite(int type) {
  HOTFIX_VALUE(type);
  const auto sprite = UTilePavement::pavementSprites.find(type);
  return sprite == UTilePavement::pavementSprites.end() ? Sprite() : sprite->second;
}

void UPavementManager::created() {
  initApplySurface();
}

void UPavementManager::initApplySurface() {
  HOTFIX(this);
  applySurface.clear();
  for (const auto& [type, row] : SceneWayJsonData::dataDic)
    applySurface[type] = surfacesIn(row->F_apply_scene_type);
}

// --- Building the layer ---

void UPavementManager::startInit(bool update) {
  HOTFIX(this, update);
  OrlDebug::Log("=====> start load pavement");
  building.stop();
  building = CreatePavementTiles(update);
}

void UPavementManager::loadMapPavementData() {
  HOTFIX(this);
  if (const auto designed = loadLayer<MapPavementInfo>("pavement.bytes"))
    mapPavementList = designed->mapPavements;
}

void UPavementManager::saveMapPavementInfo(std::vector<MapPavement> list) {
  HOTFIX(this, list);
  saveLayer("pavement.bytes", MapPavementInfo{list});
  OrlDebug::Log("save MapPavement Success!");
}

void UPavementManager::clearTiles() {
  for (Tiles* tiles : {&pavementMatrix, &tempPavementMatrix}) {
    for (const Ref<UTilePavement>& tile : *tiles)
      if (tile) tile->object().destroy();
    *tiles = Tiles(map->corners());
  }
  tempPavementTileList.clear();
}

Routine UPavementManager::CreatePavementTiles(bool update) {
  HOTFIX_ROUTINE(this, update);
  const bool stays = update && initover && town == LoadingData::shownTown();
  if (!stays) {
    initover = false;
    town = LoadingData::shownTown();
    clearTiles();
    UTilePavement::LoadPavementTileSprites();
    mapPavementList.clear();
    loadMapPavementData();
    Pace pace;
    for (size_t i = 0; i < mapPavementList.size(); ++i) {
      const MapPavement designed = mapPavementList[i];
      const Cell cell{designed.x, designed.y};
      if (!pavementMatrix.get(cell)) place(cell, designed.drawType);
      if (i % 10 == 0 || pace.spent()) co_await endOfFrame();
    }
    checkInit();
    initover = true;
    co_await endOfFrame();
    if (!std::exchange(reported, true)) CommonVariable::checkDataInitOver();
  } else {
    checkInit();  // what is missing then was taken away while the server couldn't hear of it
    for (const auto& [x, y, type] : mapPavementList)
      if (!pavementMatrix.get({x, y})) take({x, y}, type);
  }
  if (const auto roads = URoadManager::Instance()) roads->startInit(update);
}

// --- What the server tells ---

void UPavementManager::checkInit() {
  HOTFIX(this);
  const auto reply = LoadingData::take(LoadingData::pavementData, town);
  if (!reply) return;
  for (const auto& [cell, way] : LoadingData::waysIn(*reply)) take(cell, way);
}

void UPavementManager::take(Cell cell, int way) {
  if (wayKind(way) == pavementWay) {
    const Ref<UTilePavement> there = pavementMatrix.get(cell);
    return there && there->Type() == way ? void() : place(cell, way);
  }
  if (way != 0 || !pavementMatrix.contains(cell)) return;
  std::erase_if(mapPavementList,
                [&](const MapPavement& pavement) { return Cell{pavement.x, pavement.y} == cell; });
  remove(cell);
}

void UPavementManager::frame(float) {
  if (initover && LoadingData::pavementData && LoadingData::mayTakeIn(town)) checkInit();
}

// --- Tiles ---

Ref<UTilePavement> UPavementManager::make(Cell cell, int type) {
  if (!pavement) pavement = Scene::find("Pavement");
  const Ref<UTilePavement> tile = copy(*pavementTile, &*pavement).get<UTilePavement>();
  tile->SetMap(map);
  tile->PlaceUnitTileAt(cell);
  tile->setType(type);
  return tile;
}

void UPavementManager::place(Cell cell, int type) {
  if (!pavementMatrix.contains(cell))
    return OrlDebug::LogWarning(str("no pavement can lie at ", cell.x, " ", cell.y));
  remove(cell);
  pavementMatrix[cell] = make(cell, type);
}

void UPavementManager::remove(Cell cell) {
  const Ref<UTilePavement> tile = std::exchange(pavementMatrix[cell], nullptr);
  if (!tile) return;
  std::erase(tempPavementTileList, tile);  // where the player may have marked it
  tile->object().destroy();
}

Ref<UTilePavement> UPavementManager::SpawnNewTempPavementTile(int coordX, int coordZ) {
  HOTFIX_VALUE(this, coordX, coordZ);
  const Cell cell{coordX, coordZ};
  const Ref<UTilePavement> tile = tempPavementMatrix[cell] = make(cell, drawType);
  tile->setOffsetRenderOrder(true);
  tile->SetIsEditing(true);
  return tile;
}

void UPavementManager::Clear() {
  HOTFIX();
  OnExitPavementEditMode();
  protectFlag = false;
  applySurface.clear();
  enterPavementEditModeEvent.clear();
  exitPavementEditModeEvent.clear();
}

}  // namespace Tarn
