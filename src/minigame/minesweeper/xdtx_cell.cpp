/*
 * Turns a press on a cell into a flag or an opening, and spreads the opening where no mine is
 * near. OnPointerDown calls Show, which hands a mine to xdtx_main's revival menu and a safe cell
 * to the score. A safe cell, pressed or reached by the spread, brings one AddScore and one
 * SendCount(false). What openCell shows brings neither.
 */
#include "minigame/minesweeper/xdtx_cell.h"

#include "core/MusicManager.h"
#include "core/ids.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "minigame/minesweeper/xdtx_game.h"
#include "minigame/minesweeper/xdtx_main.h"

MEMBERS(xdtx_cell, Component, x, y, num, State, aroundMine, isSelected, isSigned, Set, SetState, isMine, Show,
        ShowAroundBlock, openCell, img, flag, mineTxt, GetWorldPos, AddAroundMine, AddAroundBlock, DoDestroy)

void xdtx_cell::Set(int x, int y, int num) {
  HOTFIX(this, x, y, num);
  this->x = x;
  this->y = y;
  this->num = num;
  // GetWorldPos gives the cell's corner, and half a cell leads to its middle: with a size of 130,
  // cell (2, 1) lies 325 and 195 from startPos.
  const float half = float(xdtx_game::instance->CellSize) / 2;
  object().setPosition(GetWorldPos(x, y) + Vec3{half, half});
  object().setScale(1);
  object().name = str(num);
}

Vec3 xdtx_cell::GetWorldPos(int x, int y) {
  HOTFIX_VALUE(x, y);
  const auto board = xdtx_game::instance;
  return board->startPos + Vec3{float(x * board->CellSize), float(y * board->CellSize)};
}

void xdtx_cell::SetState(int state) {
  HOTFIX(this, state);
  State = state;
}

bool xdtx_cell::isMine() const {
  HOTFIX_VALUE(this);
  return State == 1;
}

void xdtx_cell::AddAroundMine() {
  HOTFIX(this);
  ++aroundMine;
}

void xdtx_cell::AddAroundBlock(Ref<xdtx_cell> block) {
  HOTFIX(this, block);
  aroundBlock.push_back(block);
}

void xdtx_cell::DoDestroy() {
  HOTFIX(this);
  object().destroy();
}

void xdtx_cell::OnPointerDown(const PointerEvent&) {
  const auto game = xdtx_main::instance;
  const auto board = xdtx_game::instance;
  if (!game->CheckCellsCanSelect() || isSelected) return;
  if (board->signMode) {
    // A flagged cell ignores presses in the opening mode until its flag is taken off here.
    isSigned = !isSigned;
    flag->object().setActive(isSigned);
    MusicManager::play(Sound::dragStart);
  } else if (!isSigned) {
    // Set before Show, so that the spread neither comes back to this cell nor counts it a second
    // time.
    isSelected = true;
    Show();
    board->SendCount(isMine());  // behind it, so that the last point is in the score of a finished stage
  }
}

void xdtx_cell::Show() {
  HOTFIX(this);
  const auto game = xdtx_main::instance;
  const auto board = xdtx_game::instance;
  MusicManager::play(isMine() ? Sound::explosion : Sound::fieldClick);
  if (isMine()) {
    --board->mNums;
    img->sprite = game->IceMine;
    return game->ReviveGame();
  }
  board->AddScore(1);
  // Returns before the colour is looked up, since 0 would give the index -1.
  if (aroundMine == 0) return ShowAroundBlock();
  constexpr const char* colors[] = {"#FFFFFF", "#FFFCCB", "#C5FF97", "#6BFFC9",
                                    "#C872FF", "#FF983C", "#FF5E5E", "#FF0000"};
  // One to eight neighbours map to 0 to 7: 3 mines take "#C5FF97".
  Color::parse(colors[aroundMine - 1], mineTxt->color);
  mineTxt->setText(str(aroundMine));
  img->sprite = game->openMine;
}

void xdtx_cell::uncover() {
  isSelected = true;
  img->sprite = xdtx_main::instance->openMine;
  xdtx_game::instance->AddScore(1);
  xdtx_game::instance->SendCount(false);
}

void xdtx_cell::ShowAroundBlock() {
  HOTFIX(this);
  if (!isSelected) uncover();
  img->sprite = xdtx_main::instance->openMine;
  // The recursion ends because a cell is marked open before it spreads further. Flagged cells stay
  // closed. Mines can't be reached, as aroundBlock holds none.
  for (const Ref<xdtx_cell>& block : aroundBlock) {
    if (block->isSigned || block->isSelected) continue;
    if (block->aroundMine == 0) {
      block->ShowAroundBlock();
    } else {
      block->mineTxt->setText(str(block->aroundMine));
      block->uncover();
    }
  }
}

void xdtx_cell::openCell() {
  HOTFIX(this);
  const auto game = xdtx_main::instance;
  // A mine shown this way leaves the number of unseen mines and loses its flag, but no menu opens.
  if (isMine()) {
    --xdtx_game::instance->mNums;
    isSigned = false;
    flag->object().setActive(false);
  }
  img->sprite = isMine() ? game->IceMine : game->openMine;
  mineTxt->setText("");
  isSelected = true;
}
