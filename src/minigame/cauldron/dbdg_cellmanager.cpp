#include "minigame/cauldron/dbdg_cellmanager.h"

#include <cstdlib>

#include "core/OrlDebug.h"
#include "core/chance.h"
#include "engine/hotfix.h"
#include "minigame/cauldron/dbdg_cell.h"
#include "minigame/cauldron/dbdg_main.h"

MEMBERS(dbdg_cellmanager, Component, secType, ctrlState, celllist, tempSecList, celltypelist, manager,
        movingNum, lastindex, linkpanel, celltippanel, cellPrefab, linkPrefab, cellTipPrefab, linksprs,
        linklist, linkpool, init, resetCells, updateNewCells, resort, release, checkCanOperate,
        checkCanLinkToClean, getTargetPos, getStartPos, getCellType, getIndexByTouchPos, onStartSelect,
        onSelectMove, checkClean, cancelSelect, xnum, ynum, cellsize, width, height)

using Cell = DBDG::CELL_STATE;
using Control = DBDG::CTRL_STATE;

namespace {

constexpr int side = dbdg_cellmanager::xnum, places = side * side;

}  // namespace

// --- A stage begins ---

void dbdg_cellmanager::init(int stage, Ref<dbdg_main> manager, std::vector<int> celltypelist) {
  HOTFIX(this, stage, manager, celltypelist);
  this->manager = manager;
  this->celltypelist = std::move(celltypelist);
  secType = -1;
  while (!linklist.empty()) hideLink();
  while (int(celllist.size()) < places) addCell();
  for (int p = 0; p < places; ++p) celllist.at(size_t(p))->initVal(p, p);
  resetCells();
  updateNewCells();
}

void dbdg_cellmanager::addCell() {
  const int place = int(celllist.size());
  SceneObject& cell = copy(*cellPrefab, &object());
  cell.setActive(false);
  celllist.push_back(cell.get<dbdg_cell>());
  copy(*cellTipPrefab, &*celltippanel).setPosition(getTargetPos(place));
}

void dbdg_cellmanager::resetCells() {
  HOTFIX(this);
  for (const auto& cell : celllist) cell->init(this, -1, Cell::IDLE);
}

void dbdg_cellmanager::release() {
  HOTFIX(this);
  for (auto* links : {&linkpool, &linklist}) {
    for (const auto& link : *links) link->destroy();
    links->clear();
  }
}

bool dbdg_cellmanager::checkCanOperate() {
  HOTFIX_VALUE(this);
  return !manager || manager->checkCanOperate();
}

// --- Places ---

Vec2 dbdg_cellmanager::getTargetPos(int index) {
  HOTFIX_VALUE(this, index);
  const auto middle = [](int line) { return float(cellsize / 2 + cellsize * line - width / 2); };
  return {middle(index % side), middle(index / side)};
}

Vec2 dbdg_cellmanager::getStartPos(int index, int blank) {
  HOTFIX_VALUE(this, index, blank);
  return getTargetPos(index + (side - blank) * side);
}

int dbdg_cellmanager::getIndexByTouchPos(Vec2 point) {
  HOTFIX_VALUE(this, point);
  const auto line = [](float at) { return int((at + width / 2) / cellsize); };
  const int column = line(point.x), row = line(point.y);
  const bool within = std::min(column, row) >= 0 && std::max(column, row) < side;
  return within ? column + side * row : -1;
}

// --- Refilling ---

int dbdg_cellmanager::getCellType() {
  HOTFIX_VALUE(this);
  return celltypelist.at(chance<size_t>(0, celltypelist.size() - 1));
}

void dbdg_cellmanager::swapCells(int one, int other) {
  std::swap(celllist.at(size_t(one)), celllist.at(size_t(other)));
  for (const int place : {one, other}) celllist.at(size_t(place))->index = place;
}

void dbdg_cellmanager::updateNewCells() {
  HOTFIX(this);
  movingNum = 0;
  for (int column = 0; column < side; ++column) fillColumn(column);
  if (movingNum > 0) ctrlState = Control::MOVING;
}

void dbdg_cellmanager::fillColumn(int column) {
  constexpr float fallTime = 0.1f, dropTime = 0.05f;  // seconds a row
  int left = 0;
  for (int place = column; place < places; place += side)
    if (celllist.at(size_t(place))->state == Cell::NORMAL) swapCells(place, column + side * left++);
  float longest = 0;
  for (int row = 0; row < side; ++row) {
    const int place = column + side * row;
    dbdg_cell& cell = *celllist.at(size_t(place));
    if (row >= left) {
      cell.object().setPosition(getStartPos(place, left));
      cell.object().setActive(true);
      cell.init(this, getCellType(), Cell::NORMAL);
      move(cell, place, float(side + row - left) * dropTime, longest / 2);
    } else if (cell.currentindex != place) {
      const float time = float(std::abs(row - cell.currentindex / side)) * fallTime;
      longest = std::max(longest, time);
      move(cell, place, time, 0);
    }
  }
}

void dbdg_cellmanager::move(dbdg_cell& cell, int to, float time, float delay) {
  ++movingNum;
  cell.currentindex = to;
  cell.moveToTargetPosition(getTargetPos(to), time, delay, mine([this] { moveOver(); }));
}

void dbdg_cellmanager::moveOver() {
  if (--movingNum > 0) return;
  if (manager) manager->checkGameState();
  if (checkCanLinkToClean(0, {}, 0)) {
    ctrlState = Control::IDLE;
    return;
  }
  resort();
  updateNewCells();
}

bool dbdg_cellmanager::checkCanLinkToClean(int linknum, std::map<std::string, int> templist, int index) {
  HOTFIX_VALUE(this, linknum, templist, index);
  const auto same = [&](int one, int other) {
    return celllist.at(size_t(one))->type == celllist.at(size_t(other))->type;
  };
  for (int place = std::max(index, 0); place < places; ++place) {
    const int column = place % side, row = place / side;
    for (int x = std::max(column - 1, 0); x <= std::min(column + 1, side - 1); ++x)
      for (int y = std::max(row - 1, 0); y <= std::min(row + 1, side - 1); ++y)
        if (const int other = x + side * y; other != place && same(place, other)) return true;
  }
  OrlDebug::Log("=============> check can link to clean false 2 ");
  return false;
}

void dbdg_cellmanager::resort() {
  HOTFIX(this);
  constexpr int swaps = 100;
  for (int i = 0; i < swaps; ++i) swapCells(chance(0, places - 1), chance(0, places - 1));
}
