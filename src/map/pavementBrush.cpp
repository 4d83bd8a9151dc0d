// How the player lays pavement and takes it away.
#include <algorithm>
#include <cmath>
#include <utility>

#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "core/LoadExcelData.h"
#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "map/CameraManager.h"
#include "map/UPavementManager.h"
#include "map/URoadManager.h"
#include "map/UTerrainManager.h"
#include "map/UTouchManager.h"
#include "net/send.h"
#include "protocol/game/BuildingMsg.pb.h"

namespace Tarn {
namespace {

// Land counts as locked while a locked building covers it. Entries without an object or without a
// UBuilding are passed over.
bool isLockedLand(Cell cell) {
  return std::ranges::any_of(UBuildingManager::buildingObjectsList, [&](const Ref<SceneObject>& object) {
    const UBuilding* building = object ? object->get<UBuilding>() : nullptr;
    return building && building->locked && building->covers(cell.x, cell.y);
  });
}

}  // namespace

void UPavementManager::SwitchDrawType(int type) {
  HOTFIX(this, type);
  drawType = type;
}

void UPavementManager::StartPavementEdit(bool isAdd) {
  HOTFIX(this, isAdd);
  // A second start during an edit is ignored, so the handlers aren't added twice.
  if (isPavementAddMode || isPavementEreaseMode) return;
  isPavementAddMode = isAdd;
  isPavementEreaseMode = !isAdd;
  CameraManager::instance->IsUsingUI = true;
  // One handler serves both events, so a single tap works like a drag. endEdit() takes both away
  // again.
  UTouchManager::dragEvent.add({this, &UPavementManager::OnDrawPavementAt});
  UTouchManager::touchEndEvent.add({this, &UPavementManager::OnDrawPavementAt});
  // This and protectFlag swallow one event each: OnDrawPavementAt clears this one on its first
  // call and protectFlag on its second, and only the third can draw.
  justinedit = true;
  enterPavementEditModeEvent();
  protectFlag = true;
  if (tip) tip->setText("点击或拖动铺设地砖");
}

// Turns a running edit to erasing. It adds no touch handlers, so StartPavementEdit has to come
// first.
void UPavementManager::StartErasePavement() {
  HOTFIX(this);
  // tempPavementTileList holds previews while adding, but the real tiles while erasing. Only the
  // previews may be destroyed.
  if (!isPavementEreaseMode) dropPreviews();  // what is marked already is no preview
  isPavementAddMode = false;
  isPavementEreaseMode = true;
  if (tip) tip->setText("点击或拖动选择删除地砖");
}

void UPavementManager::OnDrawPavementAt(const TouchPlus& touch) {
  HOTFIX(this, touch);
  // The touch that chose the pavement is still to end.
  if (std::exchange(justinedit, false) || std::exchange(protectFlag, false)) return;
  const Vec3 place = CameraManager::ScreenPosToGround(touch.touchRaw.at);
  // Rounded down rather than cast, so that -0.5 falls into cell -1 and not into 0. The ground's z
  // is the cell's y.
  const Cell cell{int(std::floor(place.x)), int(std::floor(place.z))};
  if (isPavementAddMode && isInBuildArea(cell)) {
    isLegalToAdd = IsCoordValidForPavementDrawing(cell);
    if (isLegalToAdd) TryDrawAt(cell);
  } else if (isPavementEreaseMode) {
    isLegalToErease = IsCoordValidForPavementEreasing(cell);
    if (isLegalToErease) MarkTileForDelete(cell);
  }
}

// --- What a cell allows ---

bool UPavementManager::isInBuildArea(Cell cell) {
  HOTFIX_VALUE(this, cell);
  OrlDebug::Log(str("=======> check draw type ", drawType));
  // The kinds of ground this pavement may lie on. A type without an entry can't be laid anywhere.
  const std::vector<int>* surfaces = applySurface.get(drawType);
  if (!pavementMatrix.contains(cell) || !surfaces) return false;
  const Vec2 place{float(cell.x), float(cell.y)};
  if (drawType > 0 && !UTerrainManager::instance->getBuildable(place, *surfaces, 1, 1)) return false;
  return !isLockedLand(cell);
}

// Only a road forbids it. A cell that has pavement already may get another.
bool UPavementManager::IsCoordValidForPavementDrawing(Cell cell) {
  HOTFIX_VALUE(this, cell);
  return !URoadManager::Instance()->RoadTileMatrix().get(cell);
}

bool UPavementManager::IsCoordValidForPavementEreasing(Cell cell) {
  HOTFIX_VALUE(this, cell);
  return bool(pavementMatrix.get(cell));
}

bool UPavementManager::TryDrawAt(Cell cell) {
  HOTFIX_VALUE(this, cell);
  // A drag reports the same cell many times, and one with a preview gets no second.
  if (!tempPavementMatrix.contains(cell) || tempPavementMatrix[cell]) return false;
  tempPavementTileList.push_back(SpawnNewTempPavementTile(cell.x, cell.y));
  return true;
}

void UPavementManager::MarkTileForDelete(Cell cell) {
  HOTFIX(this, cell);
  const Ref<UTilePavement> tile = pavementMatrix.get(cell);
  // The count keeps a tile from being listed twice, and so from being sent twice.
  if (!tile || std::ranges::count(tempPavementTileList, tile)) return;
  tempPavementTileList.push_back(tile);
  tile->SetMarkForDelete(true);
}

// --- The end of an edit ---

void UPavementManager::ConfirmOperation() {
  HOTFIX(this);
  if (!isPavementAddMode && !isPavementEreaseMode) return;
  // The new pavement lies there once the server has agreed. What it wasn't asked for stays as it is.
  if (!SendRoadAlterMessage(isPavementAddMode ? addFlag : deleteFlag)) return CancelOperation();
  // The cells are noted first, because dropPreviews() destroys the tiles that know them.
  std::vector<Cell> cells;
  for (const Ref<UTilePavement>& tile : tempPavementTileList) cells.push_back(tile->IntCoord());
  if (isPavementAddMode) dropPreviews();
  for (Cell cell : cells) remove(cell);
  endEdit();
}

void UPavementManager::CancelOperation() {
  HOTFIX(this);
  // This empties the list, so the loop below finds tiles only after erasing, where the marks have
  // to come off again.
  if (isPavementAddMode) dropPreviews();
  for (const Ref<UTilePavement>& tile : tempPavementTileList) tile->SetMarkForDelete(false);
  endEdit();
}

void UPavementManager::dropPreviews() {
  // The list is emptied before the first tile is destroyed, so it never holds a destroyed one.
  for (const Ref<UTilePavement>& tile : std::exchange(tempPavementTileList, {})) tile->object().destroy();
}

// Both ways out, confirming and cancelling, end here. With both modes off, StartPavementEdit works
// again.
void UPavementManager::endEdit() {
  tempPavementTileList.clear();
  UTouchManager::dragEvent.remove({this, &UPavementManager::OnDrawPavementAt});
  UTouchManager::touchEndEvent.remove({this, &UPavementManager::OnDrawPavementAt});
  isLegalToAdd = isPavementAddMode = isPavementEreaseMode = false;
  OnExitPavementEditMode();
}

void UPavementManager::OnExitPavementEditMode() {
  HOTFIX();
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
  exitPavementEditModeEvent();
}

// False when the message can't be locked or sent; ConfirmOperation then cancels the edit.
bool UPavementManager::SendRoadAlterMessage(Action action) {
  HOTFIX_VALUE(this, action);
  if (!LoadExcelData::AddLockMessageDic(MSG::SceneWayReq)) return false;
  SceneWayReq request;
  for (const Ref<UTilePavement>& tile : tempPavementTileList) {
    SceneWay& way = *request.add_datas();
    way.set_x(tile->IntCoord().x);
    way.set_y(tile->IntCoord().y);
    // 0 asks for the pavement to go. When adding, all cells get the type that is chosen at this
    // moment.
    way.set_way(action == addFlag ? drawType : 0);
  }
  return Net::send(MSG::SceneWayReq, request);
}

}  // namespace Tarn
