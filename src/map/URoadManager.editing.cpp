// How the player lays roads, along a path that the finger draws, and takes them away.
#include "map/URoadManager.h"

#include <algorithm>
#include <utility>

#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "map/UPavementManager.h"
#include "map/UTerrainManager.h"

namespace Tarn {

void URoadManager::started() {
  Brush::bind(panel, {{this, &URoadManager::ConfirmRoadOperation},
                      {this, &URoadManager::CancelRoadOperation},
                      {this, &URoadManager::startEraseRoad}});
}

void URoadManager::SwitchDrawType(int type) {
  HOTFIX(this, type);
  drawType = type;
}

void URoadManager::StartRoadEdit(bool add) {
  HOTFIX(this, add);
  if (isRoadAddMode || isRoadEreaseMode) return;
  OnEnterRoadEditMode();
  brush.take(protectFlag, {{&UTouchManager::dragEvent, {this, &URoadManager::OnDrag}},
                           {&UTouchManager::touchEndEvent, {this, &URoadManager::OnTouchEnd}}});
  isRoadAddMode = add;
  isRoadEreaseMode = !add;
  if (tip) tip->setText("点击或拖动铺设路面");
}

void URoadManager::startEraseRoad() {
  HOTFIX(this);
  StartRoadEdit(false);  // unless one is under way
  isRoadAddMode = false;
  isRoadEreaseMode = true;
  dropPath();
  if (tip) tip->setText("点击或拖动选择删除路面");
}

// --- Under the finger ---

void URoadManager::OnDrag(const TouchPlus& touch) {
  HOTFIX(this, touch);
  DrawAtScreenPosition(touch.touchRaw.at);
}

void URoadManager::OnTouchEnd(const TouchPlus& touch) {
  HOTFIX(this, touch);
  if (!std::exchange(protectFlag, false)) DrawAtScreenPosition(touch.touchRaw.at);
}

void URoadManager::DrawAtScreenPosition(Vec2 position) {
  HOTFIX(this, position);
  for (const Cell cell : brush.cellsUnder(position)) {
    if (isRoadAddMode) TryAddRoadAt(cell);
    if (isRoadEreaseMode) TryMarkRoadToErease(cell);
  }
}

bool URoadManager::isInBuildArea(Cell cell) {
  HOTFIX_VALUE(this, cell);
  return roadTileMatrix.contains(cell);
}

bool URoadManager::IsCoordLegalToDraw(Cell cell) {
  HOTFIX_VALUE(this, cell);
  if (!isInBuildArea(cell) || roadTileMatrix[cell]) return false;
  if (UPavementManager::Instance()->PavementMatrix().get(cell)) return false;
  const std::vector<int>* known = UPavementManager::applySurface.get(drawType);
  const auto surfaces = known ? std::optional(*known) : std::nullopt;
  if (!UTerrainManager::instance->getBuildable({float(cell.x), float(cell.y)}, surfaces, 1, 1)) return false;
  return !Brush::isBuiltOn(cell);
}

bool URoadManager::IsCoordLegalToErease(Cell cell) {
  HOTFIX_VALUE(this, cell);
  return bool(roadTileMatrix.get(cell));
}

// --- The path: it grows and shrinks at both ends ---

void URoadManager::TryAddRoadAt(Cell cell) {
  HOTFIX(this, cell);
  isLegalToAdd = IsCoordLegalToDraw(cell);
  if (!isLegalToAdd) return;
  const std::vector<Cell> path = Brush::cellsOf(tempRoadTileList);
  const size_t length = path.size();
  if (length == 0) return lengthen(cell, true);

  const Cell first = path.front(), last = path.back();
  const bool goesBack = length > 1 && cell == path[length - 2];
  if (!goesBack && (cell == first || cell == last)) return;
  if (goesBack) return dropPreview(last);
  if (GetTopoConnectivity(cell, last)) return lengthen(cell, true);
  if (length == 1) return TryMoveTempEndTileTo(cell);
  if (cell == path[1]) return dropPreview(first);
  if (GetTopoConnectivity(cell, first)) lengthen(cell, false);
}

// The player begins elsewhere.
void URoadManager::TryMoveTempEndTileTo(Cell cell) {
  HOTFIX(this, cell);
  dropPath();
  lengthen(cell, true);
}

bool URoadManager::GetTopoConnectivity(Cell a, Cell b) {
  HOTFIX_VALUE(a, b);
  return std::abs(a.x - b.x) + std::abs(a.y - b.y) == 1;
}

bool URoadManager::DoesCoordContainsRoad(Cell cell) {
  HOTFIX_VALUE(this, cell);
  return bool(roadTileMatrix.get(cell));
}

bool URoadManager::IsCoordConnectToTempEnd(Cell cell) {
  HOTFIX_VALUE(this, cell);
  const std::vector<Cell> path = Brush::cellsOf(tempRoadTileList);
  const auto meets = [&](Cell end) { return cell == end || GetTopoConnectivity(cell, end); };
  return !path.empty() && (meets(path.front()) || meets(path.back()));
}

// A path that crosses itself goes through the cell only once.
void URoadManager::lengthen(Cell cell, bool atEnd) {
  const Ref<UTileRoad> tile = SpawnNewTempRoadTile(cell.x, cell.y);
  std::erase(tempRoadTileList, tile);
  tempRoadTileList.insert(atEnd ? tempRoadTileList.end() : tempRoadTileList.begin(), tile);
  showEnds();
}

void URoadManager::showEnds() {
  for (const Ref<UTileRoad>& tile : tempRoadTileList)
    tile->SetFlagShow(tile == tempRoadTileList.front() || tile == tempRoadTileList.back());
}

void URoadManager::dropPath() {
  for (const Cell cell : Brush::cellsOf(tempRoadTileList)) dropPreview(cell);
}

void URoadManager::TryMarkRoadToErease(Cell cell) {
  HOTFIX(this, cell);
  isLegalToErease = IsCoordLegalToErease(cell);
  if (!isLegalToErease) return;
  const Ref<UTileRoad> tile = roadTileMatrix[cell];
  if (std::ranges::count(tempRemoveRoadTileList, tile)) return;
  tile->SetMarkForDelete(true);
  tempRemoveRoadTileList.push_back(tile);
}

// --- The end of an edit ---

void URoadManager::ConfirmRoadOperation() {
  HOTFIX(this);
  if (!isRoadAddMode && !isRoadEreaseMode) return;
  // The new road lies there once the server has agreed. Until it can be asked, the drawing stays open.
  if (!SendRoadAlterMessage(isRoadAddMode ? addFlag : deleteFlag)) return;
  dropPath();
  for (const Cell cell : Brush::cellsOf(tempRemoveRoadTileList)) remove(cell);
  endEdit();
}

void URoadManager::CancelRoadOperation() {
  HOTFIX(this);
  if (isRoadAddMode) OrlDebug::Log(str("==========> cancel road operation :", tempRoadTileList.size()));
  dropPath();
  for (const Ref<UTileRoad>& tile : std::exchange(tempRemoveRoadTileList, {})) tile->SetMarkForDelete(false);
  endEdit();
}

void URoadManager::endEdit() {
  brush.putDown();
  isLegalToAdd = isLegalToErease = isRoadAddMode = isRoadEreaseMode = false;
  OnExitRoadEditMode();
}

void URoadManager::OnEnterRoadEditMode() {
  HOTFIX();
  enterRoadEditModeEvent();
}

void URoadManager::OnExitRoadEditMode() {
  HOTFIX();
  Brush::leave(exitRoadEditModeEvent);
}

bool URoadManager::SendRoadAlterMessage(Action action) {
  HOTFIX_VALUE(this, action);
  if (action == deleteFlag) return Brush::askForWays(Brush::cellsOf(tempRemoveRoadTileList), 0);
  return Brush::askForWays(Brush::cellsOf(tempRoadTileList), drawType);
}

}  // namespace Tarn
