/*
 * Builds the minesweeper's board and keeps its clock, score and counters. GameInit resets the
 * state and calls InitCubes, which replaces the cells, lays the mines and then counts neighbours.
 * During play the cells report through AddScore and SendCount, and the last safe cell makes
 * xdtx_main show the finish. The frame method copies the numbers to the labels and moves the
 * clock, which asks for a revival when it has run out.
 */
#include "minigame/minesweeper/xdtx_game.h"

#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/chance.h"
#include "core/ids.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/press.h"
#include "engine/text.h"
#include "minigame/gamePace.h"
#include "minigame/minesweeper/xdtx_cell.h"
#include "minigame/minesweeper/xdtx_main.h"

MEMBERS(xdtx_game, Component, instance, CellSize, centerPos, second, levelScore, mNums, iNums, openMode,
        signMode, Objects, bombs, totalCount, Mines, isAddTime, addTime, GameInit, InitCubes, SendCount,
        ShowTimeCountDown, Revive, AddScore, OnClickItem, MineNums, ItemNums, victim, CountDown, Score)

Ref<xdtx_game> xdtx_game::instance;

void xdtx_game::GameInit(int row, int col, int mines, int item, int around, int timeLimit) {
  HOTFIX(this, row, col, mines, item, around, timeLimit);
  Mines = mNums = mines;
  iNums = item;
  second = timeLimit;
  levelScore = 0;
  aroundMaxMine = around;
  bombs.clear();
  isAddTime = false;
  waitTime = 0;
  // This and startPos must be set before InitCubes, because the cells read both to find their
  // places.
  instance = this;
  openMode = true;
  signMode = false;
  // Half the board back from the middle: 5 cells of 130 start 325 before it.
  startPos = {centerPos.x - float(row * CellSize / 2), centerPos.y - float(col * CellSize / 2)};
  InitCubes(row, col, mines);
}

void xdtx_game::InitCubes(int row, int col, int mines) {
  HOTFIX(this, row, col, mines);
  if (row * col < mines) return OrlDebug::LogError("Mine's count canot more than grid's count!");
  totalCount = row * col;
  for (auto cell = Objects.rbegin(); cell != Objects.rend(); ++cell) (*cell)->DoDestroy();
  Objects.clear();
  const auto game = xdtx_main::instance;
  SceneObject& cells = *game->Panel->find("格子");
  for (int x = 0; x < row; ++x)
    for (int y = 0; y < col; ++y) {
      xdtx_cell& cell = copy(*game->Mineprefab, &cells);
      cell.object().setActive(true);
      // The list's size before the push is the cell's index, x * col + y: with 5 to a column, cell
      // (1, 2) gets 7. countNeighbours finds cells by that formula.
      cell.Set(x, y, int(Objects.size()));
      Objects.push_back(cell);
    }
  // Mines come first, because the counting sorts neighbours by isMine.
  layMines(mines);
  countNeighbours(row, col);
}

void xdtx_game::layMines(int mines) {
  for (int laid = 0; laid < mines; ++laid) {
    // A taken place moves on to the next free one, from the last cell round to the first. This
    // ends because InitCubes refuses more mines than cells.
    size_t at = chance<size_t>(0, Objects.size() - 1);
    while (Objects[at]->isMine()) at = (at + 1) % Objects.size();
    Objects[at]->SetState(1);
    bombs.push_back(Objects[at]);
  }
}

void xdtx_game::countNeighbours(int row, int col) {
  // The limits keep the search on the board: corner (0, 0) looks at x and y from 0 to 1 and finds
  // 3 neighbours.
  for (const Ref<xdtx_cell>& cell : Objects)
    for (int x = std::max(cell->x - 1, 0); x <= std::min(cell->x + 1, row - 1); ++x)
      for (int y = std::max(cell->y - 1, 0); y <= std::min(cell->y + 1, col - 1); ++y) {
        const Ref<xdtx_cell>& other = Objects[size_t(x * col + y)];
        if (other == cell) continue;
        other->isMine() ? cell->AddAroundMine() : cell->AddAroundBlock(other);
      }
}

void xdtx_game::SendCount(bool isMine) {
  HOTFIX(this, isMine);
  // An opened mine doesn't lower totalCount. With 25 cells and 10 mines, the 15th safe cell brings
  // it to 10 and the stage is finished.
  if (!isMine && --totalCount == Mines) xdtx_main::instance->showFinish();
}

void xdtx_game::Revive(int type) {
  HOTFIX(this, type);
  if (type == 0) {
    xdtx_main::instance->guanQiaState = xdtx_main::normal;
  } else {
    isAddTime = true;
    addTime = 30;
  }
}

void xdtx_game::AddScore(int S) {
  HOTFIX(this, S);
  levelScore += S;
}

void xdtx_game::OnClickItem() {
  HOTFIX(this);
  constexpr int found = 3;  // with one item
  if (iNums <= 0 || !xdtx_main::instance->CheckCellsCanSelect()) return;
  --iNums;
  meansAnew(ItemNums->object().inParents<Button>()->object());  // a double tap means one of them
  MusicManager::play(Sound::fieldClick);
  // Mines that a press has opened go first, so that the item isn't spent on them.
  std::erase_if(bombs, [](const Ref<xdtx_cell>& bomb) { return bomb->isSelected; });
  for (int i = 0; i < found && !bombs.empty(); ++i) {
    const auto bomb = bombs.begin() + chance<ptrdiff_t>(0, ptrdiff_t(bombs.size()) - 1);
    (*bomb)->openCell();
    // Taken out at once, so that no mine is drawn twice and mNums falls once for each.
    bombs.erase(bomb);
  }
}

void xdtx_game::frame(float) {
  MineNums->setText(str(mNums));
  ItemNums->setText(str(iNums));
  Score->setText(str(levelScore));
  victim->setText(str("x", xdtx_main::instance->victim));
  ShowTimeCountDown(isAddTime, addTime);
}

// Gathers played time in waitTime and moves the clock by one when a second is full: down in play,
// up after a time-out's revival.
int xdtx_game::tick(bool isAdd, int time) {
  constexpr float fast = 10;
  gamePace = isAdd ? fast : 1;
  if (isAdd && second >= time) isAddTime = false;
  if (!isAdd && second < 1) return -1;
  waitTime += secondsPlayed();
  if (waitTime >= 1) {
    second += isAdd ? 1 : -1;
    waitTime = 0;
  }
  return second;
}

void xdtx_game::ShowTimeCountDown(bool isAdd, int time) {
  HOTFIX(this, isAdd, time);
  const int left = tick(isAdd, time);
  if (left >= 0) {
    const std::string digits = str(left);
    // Pads to three digits, 7 to 007. The limit of 3 keeps the unsigned subtraction from going
    // below zero for longer numbers.
    CountDown->setText(std::string(3 - std::min<size_t>(digits.size(), 3), '0') + digits);
  } else if (xdtx_main::instance->CheckCellsCanSelect()) {
    xdtx_main::instance->guanQiaState = xdtx_main::locked;
    xdtx_main::instance->ReviveGame();
  }
}

void xdtx_game::destroyed() {
  // Puts the pace back in case the board goes while the clock is still running up.
  gamePace = 1;
}
