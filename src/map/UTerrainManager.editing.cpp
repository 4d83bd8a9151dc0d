// How the player paints the ground, what a tap on it shows, and the designers' tools.
#include "map/UTerrainManager.h"

#include <utility>

#include "core/OrlDebug.h"
#include "core/chance.h"
#include "core/cooldown.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "engine/particles.h"
#include "game/BuildingMsg.pb.h"
#include "main/MainButtonUi.h"
#include "map/layerFile.h"
#include "map/spreadsheet.h"
#include "net/msg.h"
#include "net/send.h"

namespace Tarn {
namespace {

Vec2 placeOf(Cell corner) {
  return {float(corner.x), float(corner.y)};
}

bool canBeSeen(const MapBaseInfo::MapBase& corner) {
  return !corner.invisible && !corner.locked && corner.type > 0;
}

}  // namespace

void UTerrainManager::SwitchDrawType(int type) {
  HOTFIX(this, type);
  drawType = type;
}

void UTerrainManager::StartTerrainEditMode() {
  HOTFIX(this);
  if (isTerrainEditMode) return;
  isTerrainEditMode = true;
  brush.take(protectFlag, {{&UTouchManager::tapEvent, {this, &UTerrainManager::OnTap}},
                           {&UTouchManager::dragEvent, {this, &UTerrainManager::OnDrag}}});
  enterTerrainEditModeEvent();
}

// --- A stroke ---

void UTerrainManager::OnTap(const TouchPlus& touch) {
  HOTFIX(this, touch);
  const Cell at = Brush::cellUnder(touch.touchRaw.at);
  const MapBase corner = mapBaseData.get(at);
  OrlDebug::Log(str("==========> coord:", at.x, " ", at.y, " ", corner.invisible, " ", corner.locked, " ",
                    corner.type));
  drawUnder(touch);
}

void UTerrainManager::OnDrag(const TouchPlus& touch) {
  HOTFIX(this, touch);
  drawUnder(touch);
}

void UTerrainManager::drawUnder(const TouchPlus& touch) {
  if (!isTerrainEditMode || std::exchange(protectFlag, false)) return;
  for (const Cell corner : brush.cellsUnder(touch.touchRaw.at)) paint(corner);
}

void UTerrainManager::paint(Cell corner) {
  if (!mapBaseData.contains(corner) || (!invisibleMode && !mayPaint(corner))) return;
  const MapBase stroke{corner.x, corner.y, drawType, invisibleMode, false, chance(0, 99)};
  modifiedMapList.push_back(stroke);
  show(stroke);
}

void UTerrainManager::show(const MapBase& stroke) {
  const Cell corner{stroke.x, stroke.y};
  brushMap(placeOf(corner), stroke.type, stroke.invisible, stroke.randomSpriteId, mapBaseData[corner].locked,
           true, false);
}

// A finger that rests on a corner paints it once.
bool UTerrainManager::mayPaint(Cell corner) {
  if (corner == lastDrawCheckPos || !canBeSeen(mapBaseData[corner])) return false;
  lastDrawCheckPos = corner;
  if (isInUnlockBuilding(corner)) return false;
  changeMapVisibility(placeOf(corner), true);
  return true;
}

bool UTerrainManager::isInUnlockBuilding(Cell corner) {
  HOTFIX_VALUE(this, corner);
  const bool floods = drawType == int(TerrainTileType::Water);
  return !mapBaseData.contains(corner) || Brush::isBuiltOn(corner, !floods);
}

// --- The end of an edit ---

// The new ground lies there once the server has agreed. Until it can be asked, the drawing stays open.
void UTerrainManager::ConfirmOperation() {
  HOTFIX(this);
  if (!isTerrainEditMode || !SendTerrainAlterMessage()) return;
  endEdit();
  invisibleMode = false;
}

void UTerrainManager::CancelOperation() {
  HOTFIX(this);
  endEdit();
}

// The tiles show again what is stored.
void UTerrainManager::endEdit() {
  ++changes;
  for (const MapBase& stroke : std::exchange(modifiedMapList, {})) {
    const Cell corner{stroke.x, stroke.y};
    for (const auto& [way, index] : tilesOfCorner) {
      const Ref<UTerrainTile> tile = terrainTiles.get(corner + way);
      if (!tile) continue;
      tile->SetTileTypeByCornerIndex(TerrainTileType(mapBaseData[corner].type), index);
      tile->takeBack();
    }
  }
  isTerrainEditMode = false;
  lastDrawCheckPos = {-1, -1};  // the next drawing may begin there
  brush.putDown();
  Brush::leave(exitTerrainEditModeEvent);
}

bool UTerrainManager::SendTerrainAlterMessage() {
  HOTFIX_VALUE(this);
  if (!mayAsk(MSG::SceneTexturesReq)) return false;
  SceneTexturesReq request;
  for (const MapBase& stroke : modifiedMapList) {
    SceneTexturesDatas& wish = *request.add_datas();
    wish.set_x(stroke.x);
    wish.set_y(stroke.y);
    wish.set_textures(stroke.type);
  }
  return Net::send(request);
}

// --- A tap ---

void UTerrainManager::OnTapEffect(const TouchPlus& touch) {
  HOTFIX(this, touch);
  const Cell corner = Brush::cellUnder(touch.touchRaw.at);
  if (!mapBaseData.contains(corner) || corner == lastDrawCheckPos || !canBeSeen(mapBaseData[corner])) return;
  const bool wet = mapBaseData[corner].type == int(TerrainTileType::Water);
  const Ref<SceneObject>& effect = wet ? waterTapEffect : tapEffect;
  if (!effect || !MainButtonUi::_instance) return;
  SceneObject& layer = *MainButtonUi::_instance->mapUIGroup;
  SceneObject& made = copy(*effect, &layer);
  made.setWorldPosition(layer.inParents<Canvas>()->fromScreen(touch.touchRaw.at));
  made.destroyAfter(Particles::longest(made));
}

// --- The designers' tools ---

void UTerrainManager::setVisibleMode(bool flag) {
  HOTFIX(this, flag);
  invisibleMode = flag;
}

void UTerrainManager::changeMapVisibility(Vec2 pos, bool visible) {
  HOTFIX(this, pos, visible);
  for (const auto& [way, index] : tilesOfCorner)
    if (const auto tile = terrainTiles.get(Cell{int(pos.x), int(pos.y)} + way))
      tile->object().setActive(visible);
}

void UTerrainManager::clearTile(int x, int z) {
  HOTFIX(this, x, z);
  for (const Cell at : {Cell{x - 1, z - 1}, {x - 1, z}, {x, z}, {x, z - 1}}) {
    if (!terrainTiles.contains(at)) continue;
    OrlDebug::Log(str("====================> (", at.x, ", ", at.y, ")"));
    if (const auto tile = std::exchange(terrainTiles[at], nullptr)) tile->object().destroy();
  }
}

// With what is being painted.
void UTerrainManager::saveMapBaseInfo() {
  HOTFIX(this);
  for (const MapBase& stroke : modifiedMapList) mapBaseData[{stroke.x, stroke.y}] = stroke;
  saveLayer("base.bytes", MapBaseInfo{{mapBaseData.begin(), mapBaseData.end()}});
  OrlDebug::Log("save MapBase Success!");
}

void UTerrainManager::WriteExcel(std::string excelName, std::string sheetName) {
  HOTFIX(this, excelName, sheetName);
  std::vector<SheetRow> rows{{"x", "y", "type", "invisible"}};
  for (const MapBase& corner : mapBaseData)
    rows.push_back({corner.x, corner.y, corner.type, corner.invisible});
  writeSpreadsheet(excelName, sheetName, rows);
}

}  // namespace Tarn
