// The player draws a chain over the board, from food to food of the same kind.
#include "minigame/cauldron/dbdg_cellmanager.h"

#include <algorithm>
#include <cstdlib>

#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "minigame/cauldron/dbdg_cell.h"
#include "minigame/cauldron/dbdg_main.h"

using Cell = DBDG::CELL_STATE;
using Control = DBDG::CTRL_STATE;

namespace {

constexpr int side = dbdg_cellmanager::xnum;

}  // namespace

// --- The finger ---

void dbdg_cellmanager::OnPointerDown(const PointerEvent& event) {
  if (!checkCanOperate() || ctrlState == Control::SELECT) return;
  finger = event.touch;
  fingerAt = object().fromWorld(event.world);
  onStartSelect(fingerAt);
}

// A quick finger may leave out cells between two frames.
void dbdg_cellmanager::OnDrag(const PointerEvent& event) {
  constexpr float step = 40;
  if (event.touch != finger) return;
  const Vec2 from = std::exchange(fingerAt, object().fromWorld(event.world));
  const int steps = int(Vec2::distance(from, fingerAt) / step) + 1;
  for (int i = 1; i <= steps; ++i) onSelectMove(lerp(from, fingerAt, float(i) / float(steps)));
}

void dbdg_cellmanager::OnPointerUp(const PointerEvent& event) {
  if (event.touch == finger) checkClean();
}

// --- What it does ---

void dbdg_cellmanager::onStartSelect(Vec2 point) {
  HOTFIX(this, point);
  OrlDebug::Log(str("================> pos ", point.x, ",", point.y, "==========", enumName(ctrlState)));
  if (ctrlState != Control::IDLE) return;
  tempSecList.clear();
  lastindex = getIndexByTouchPos(point);
  if (lastindex < 0) return;
  ctrlState = Control::SELECT;
  secType = celllist.at(size_t(lastindex))->type;
  add(lastindex);
}

void dbdg_cellmanager::onSelectMove(Vec2 point) {
  HOTFIX(this, point);
  if (ctrlState != Control::SELECT) return;
  const int index = getIndexByTouchPos(point);
  if (index != std::exchange(lastindex, index) && index >= 0) visit(index);
}

void dbdg_cellmanager::visit(int index) {
  const auto& cell = celllist.at(size_t(index));
  const size_t length = tempSecList.size();
  if (cell->state != Cell::SELECT) {
    if (cell->type == secType && canAdd(index)) add(index);
  } else if (length > 1 && tempSecList[length - 2] == cell) {
    undo();
  }
}

// A neighbour of the last one, and the way there doesn't cross the chain.
bool dbdg_cellmanager::canAdd(int index) const {
  const int last = tempSecList.back()->index;
  const int column = index % side, row = index / side, lastColumn = last % side, lastRow = last / side;
  if (std::abs(column - lastColumn) > 1 || std::abs(row - lastRow) > 1) return false;
  return !linked(column + side * lastRow, lastColumn + side * row);
}

bool dbdg_cellmanager::linked(int one, int other) const {
  for (size_t i = 1; i < tempSecList.size(); ++i) {
    const int from = tempSecList[i - 1]->index, to = tempSecList[i]->index;
    if ((from == one && to == other) || (from == other && to == one)) return true;
  }
  return false;
}

void dbdg_cellmanager::add(int index) {
  const Ref<dbdg_cell> cell = celllist.at(size_t(index));
  tempSecList.push_back(cell);
  cell->updateState(Cell::SELECT, int(tempSecList.size()));
  sing();
  if (tempSecList.size() < 2) return;

  enum { Upright, Level, Falling, Rising };
  const int from = tempSecList[tempSecList.size() - 2]->index, step = std::abs(index - from);
  const int way = step == side ? Upright : step == 1 ? Level : step < side ? Falling : Rising;
  if (linkpool.empty()) linkpool.push_back(copy(*linkPrefab, &*linkpanel));
  const Ref<SceneObject> link = linkpool.back();
  linkpool.pop_back();
  linklist.push_back(link);
  link->setActive(true);
  link->setPosition((getTargetPos(from) + getTargetPos(index)) / 2);
  link->get<Image>()->sprite = linksprs[size_t(way)];
  link->get<Image>()->setNaturalSize();
}

// Each food sounds higher than the one before.
void dbdg_cellmanager::sing() {
  constexpr int lowest = 111, notes = 8;
  if (manager)
    manager->playSoundEffect(lowest + std::min(int(tempSecList.size()), notes) - 1, false, nullptr);
}

void dbdg_cellmanager::undo() {
  tempSecList.back()->updateState(Cell::NORMAL, -1);
  tempSecList.pop_back();
  hideLink();
}

void dbdg_cellmanager::hideLink() {
  linklist.back()->setActive(false);
  linkpool.push_back(linklist.back());
  linklist.pop_back();
}

// --- The end of the chain ---

void dbdg_cellmanager::checkClean() {
  HOTFIX(this);
  if (ctrlState != Control::SELECT) return;
  if (tempSecList.size() < 2) return cancelSelect();
  for (const auto& cell : tempSecList) {
    cell->state = Cell::IDLE;
    cell->object().setActive(false);
  }
  if (manager) manager->onCleanItem(secType, tempSecList);
  while (!linklist.empty()) hideLink();
  updateNewCells();
  secType = -1;
}

void dbdg_cellmanager::cancelSelect() {
  HOTFIX(this);
  for (const auto& cell : tempSecList) cell->updateState(Cell::NORMAL, -1);
  while (!linklist.empty()) hideLink();
  secType = -1;
  ctrlState = Control::IDLE;
}
