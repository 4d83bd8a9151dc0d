// How the player lays pavement and takes it away.
#include "map/UPavementManager.h"

#include <algorithm>
#include <utility>

#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "map/URoadManager.h"
#include "map/UTerrainManager.h"

namespace Tarn {

void UPavementManager::started() {
  Brush::bind(panel, {{this, &UPavementManager::ConfirmOperation},
                      {this, &UPavementManager::CancelOperation},
                      {this, &UPavementManager::StartErasePavement}});
}

void UPavementManager::SwitchDrawType(int type) {
  HOTFIX(this, type);
  drawType = type;
}

void UPavementManager::StartPavementEdit(bool isAdd) {
  HOTFIX(this, isAdd);
  if (isPavementAddMode || isPavementEreaseMode) return;
  isPavementAddMode = isAdd;
  isPavementEreaseMode = !isAdd;
  brush.take(protectFlag, {{&UTouchManager::dragEvent, {this, &UPavementManager::OnDrawPavementAt}},
                           {&UTouchManager::touchEndEvent, {this, &UPavementManager::OnDrawPavementAt}}});
  OnEnterPavementEditMode();
  if (tip) tip->setText("点击或拖动铺设地砖");
}

void UPavementManager::StartErasePavement() {
  HOTFIX(this);
  StartPavementEdit(false);                   // unless one is under way
  if (!isPavementEreaseMode) dropPreviews();  // what is marked already is no preview
  isPavementAddMode = false;
  isPavementEreaseMode = true;
  if (tip) tip->setText("点击或拖动选择删除地砖");
}

void UPavementManager::OnDrawPavementAt(const TouchPlus& touch) {
  HOTFIX(this, touch);
  if (std::exchange(protectFlag, false)) return;
  for (const Cell cell : brush.cellsUnder(touch.touchRaw.at))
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
  const std::vector<int>* surfaces = applySurface.get(drawType);
  if (!pavementMatrix.contains(cell) || !surfaces) return false;
  const Vec2 place{float(cell.x), float(cell.y)};
  if (drawType > 0 && !UTerrainManager::instance->getBuildable(place, *surfaces, 1, 1)) return false;
  return !Brush::isBuiltOn(cell, true);
}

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
  if (!tempPavementMatrix.contains(cell) || tempPavementMatrix[cell]) return false;
  tempPavementTileList.push_back(SpawnNewTempPavementTile(cell.x, cell.y));
  return true;
}

void UPavementManager::MarkTileForDelete(Cell cell) {
  HOTFIX(this, cell);
  const Ref<UTilePavement> tile = pavementMatrix.get(cell);
  if (!tile || std::ranges::count(tempPavementTileList, tile)) return;
  tempPavementTileList.push_back(tile);
  tile->SetMarkForDelete(true);
}

// --- The end of an edit ---

void UPavementManager::ConfirmOperation() {
  HOTFIX(this);
  if (!isPavementAddMode && !isPavementEreaseMode) return;
  // Until the server can be asked, the drawing stays open. The new pavement takes the place of the old once
  // it has agreed.
  if (!SendRoadAlterMessage(isPavementAddMode ? addFlag : deleteFlag)) return;
  if (isPavementAddMode) dropPreviews();
  for (const Cell cell : Brush::cellsOf(tempPavementTileList)) remove(cell);
  endEdit();
}

void UPavementManager::CancelOperation() {
  HOTFIX(this);
  if (isPavementAddMode) dropPreviews();
  for (const Ref<UTilePavement>& tile : tempPavementTileList) tile->SetMarkForDelete(false);
  endEdit();
}

void UPavementManager::dropPreviews() {
  for (const Ref<UTilePavement>& tile : std::exchange(tempPavementTileList, {})) tile->object().destroy();
}

void UPavementManager::endEdit() {
  tempPavementTileList.clear();
  brush.putDown();
  isLegalToAdd = isPavementAddMode = isPavementEreaseMode = false;
  OnExitPavementEditMode();
}

void UPavementManager::OnEnterPavementEditMode() {
  HOTFIX();
  enterPavementEditModeEvent();
}

void UPavementManager::OnExitPavementEditMode() {
  HOTFIX();
  Brush::leave(exitPavementEditModeEvent);
}

bool UPavementManager::SendRoadAlterMessage(Action action) {
  HOTFIX_VALUE(this, action);
  return Brush::askForWays(Brush::cellsOf(tempPavementTileList), action == addFlag ? drawType : 0);
}

}  // namespace Tarn
