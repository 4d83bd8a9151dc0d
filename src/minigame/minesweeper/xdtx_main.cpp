/*
 * Leads the minesweeper from stage to stage and through its menus. A first start, a restart and
 * the next stage all pass through begin, which reads the board's numbers, checks them, builds the
 * board and then reports the start. A mine or a time-out leads to ReviveGame, and from there to
 * revive or showFail, while the last safe cell leads to showFinish. guanQiaState ties this
 * together: menus lock it, and a new board, a revival or the end of a pause frees the cells again.
 */
#include "minigame/minesweeper/xdtx_main.h"

#include <algorithm>

#include "core/JsonHelper.h"
#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "minigame/hub/MiniGameEntry.h"
#include "minigame/hub/MiniGameFront.h"
#include "minigame/hub/MiniGameOption.h"
#include "minigame/minesweeper/xdtx_cell.h"
#include "minigame/minesweeper/xdtx_game.h"
#include "toast/ToastManager.h"

MEMBERS(xdtx_main, MiniGameMain, instance, Row, Col, Mines, AroundMaxNum, victim, Mineprefab, Panel, openMine,
        IceMine, isExpore, notExpore, isSign, notSign, Sign, Explore, ReceiveStartData, InitGame, restartGame,
        NextLevel, CheckCellsCanSelect, ReviveGame, showFail, showFinish, OnClickDiscoverMode,
        OnClickSignMode, pauseGame, OnClickOpen, OnClickClose, startGame, quitGame)

Ref<xdtx_main> xdtx_main::instance;

void xdtx_main::created() {
  instance = this;
}

// What a stage costs is known once the server has answered.
void xdtx_main::frame(float) {
  if (MiniGameFront::instance) victim = MiniGameFront::instance->vitnum;
}

// The board is a component of the same object, so quitGame destroys both together.
Ref<xdtx_game> xdtx_main::board() const {
  return object().get<xdtx_game>();
}

void xdtx_main::startGame(int gameId, int stage, Ref<MiniGameEntry> entry) {
  HOTFIX(this, gameId, stage, entry);
  MiniGameMain::startGame(gameId, stage, entry);
  begin();
}

// A board's size, its mines, its time and the neighbour maximum come in this order, whatever their names.
void xdtx_main::ReceiveStartData(const GameData& dataDic) {
  HOTFIX(this, dataDic);
  // If fewer values come, the remaining numbers keep what they had. On a first start with three
  // values timeLimit stays 0, and canBegin refuses the board.
  int* const wanted[] = {&Row, &Col, &Mines, &timeLimit, &AroundMaxNum};
  auto given = dataDic.begin();
  for (int* number : wanted)
    if (given != dataDic.end()) *number = (given++)->second.as<int>();
  OrlDebug::Log(str(Row, " ", Col));
}

void xdtx_main::InitGame(int row, int col, int mines, int aroundMine, int timeLimit) {
  HOTFIX(this, row, col, mines, aroundMine, timeLimit);
  constexpr int items = 2;
  guanQiaState = normal;
  board()->GameInit(row, col, mines, items, aroundMine, timeLimit);
  // GameInit has reset the modes already; this also sets the pictures of the two buttons.
  OnClickDiscoverMode();
}

// At least one cell must be free of mines: 5 by 5 takes 24 mines but not 25. The sides are checked
// first, so that Row * Col is at most 2500 and can't overflow.
bool xdtx_main::canBegin() const {
  constexpr int longest = 50;
  const int shorter = std::min(Row, Col), longer = std::max(Row, Col);
  return shorter > 0 && longer <= longest && Mines > 0 && Mines < Row * Col && timeLimit > 0;
}

// What the server says of the board may not have come yet, or be of no use: then nobody pays.
void xdtx_main::begin() {
  ReceiveStartData(entry->GetGameData());
  if (!canBegin()) {
    OrlDebug::LogError(
        str("no board of ", Row, " by ", Col, " with ", Mines, " mines and ", timeLimit, " s"));
    ToastManager::tip("地图还没有准备好，请再试一次");
    return quitGame();
  }
  InitGame(Row, Col, Mines, AroundMaxNum, timeLimit);
  // Comes last, so that a refused board has left by the return above and no start is reported.
  sendStartGame(1);
}

bool xdtx_main::CheckCellsCanSelect() const {
  HOTFIX_VALUE(this);
  return guanQiaState == normal;
}

void xdtx_main::restartGame() {
  HOTFIX(this);
  entry->updateData();
  begin();
}

void xdtx_main::NextLevel() {
  HOTFIX(this);
  // Raised before the restart, which is otherwise the same as trying the stage again.
  ++stageNum;
  restartGame();
}

void xdtx_main::quitGame() {
  HOTFIX(this);
  MiniGameMain::quitGame();
  object().destroy();
}

// --- What a press does ---

void xdtx_main::chooseMode(bool open) {
  // The two flags stay opposite and the pictures change with them, so that the buttons show what a
  // press will do.
  board()->openMode = open;
  board()->signMode = !open;
  Sign->sprite = open ? isSign : notSign;
  Explore->sprite = open ? notExpore : isExpore;
}

void xdtx_main::OnClickDiscoverMode() {
  HOTFIX(this);
  chooseMode(true);
}

void xdtx_main::OnClickSignMode() {
  HOTFIX(this);
  chooseMode(false);
}

void xdtx_main::OnClickOpen() {
  HOTFIX(this);
  Panel->setActive(true);
}

void xdtx_main::OnClickClose() {
  HOTFIX(this);
  Panel->setActive(false);
  quitGame();
}

// --- The menus ---

void xdtx_main::sendEnd(int openNum, bool isWin) {
  sendEndGame(JsonHelper::ToJsonStr({{"openNum", openNum}}), isWin);
}

void xdtx_main::showFinish() {
  HOTFIX(this);
  // Locked before the menu appears, so that no cell takes a press behind it.
  guanQiaState = locked;
  entry->showOptionMenu(MiniGameOption::FINISH, toValue(board()->levelScore), nullptr,
                        mine([this] { quitGame(); }), mine([this] {
                          if (entry->checkVit()) NextLevel();
                        }));
  sendEnd(board()->totalCount, true);
}

void xdtx_main::showFail() {
  HOTFIX(this);
  guanQiaState = locked;
  entry->showOptionMenu(MiniGameOption::FAIL, toValue(board()->levelScore), nullptr,
                        mine([this] { quitGame(); }), mine([this] {
                          // When checkVit says no, no board is built and the cells stay locked.
                          if (entry->checkVit()) restartGame();
                        }));
  // Counts the safe cells that were opened: 25 cells with 18 left give 7. It is worked out now,
  // before a restart can reset the board.
  sendEnd(Row * Col - board()->totalCount, false);
}

// Reached from an opened mine and from the clock. Both choices ask for confirmation first, and
// until then neither a failure nor a new start is reported. The cells stay locked until revive.
void xdtx_main::ReviveGame() {
  HOTFIX(this);
  guanQiaState = locked;
  const Action giveUp = mine([this] { confirm("是否放弃游戏进度退出游戏", mine([this] { showFail(); })); });
  const Action goOn = mine([this] {
    if (entry->checkVit()) confirm("是否继续挑战本关", mine([this] { revive(); }));
  });
  entry->showOptionMenu(MiniGameOption::REVIVE, {}, nullptr, giveUp, goOn);
}

void xdtx_main::revive() {
  entry->updateData();
  sendStartGame(1);
  guanQiaState = normal;
  // A clock at 0 means a time-out, and the board then fills it up to 30 seconds. With 42 seconds
  // left it was a mine, and play goes on with the same clock.
  board()->Revive(board()->second == 0 ? 1 : 0);
}

void xdtx_main::pauseGame() {
  HOTFIX(this);
  guanQiaState = locked;
  // Both ways out unlock the cells: closing the pause does it directly, a restart through
  // InitGame.
  showPause(mine([this] { guanQiaState = normal; }), mine([this] { restartGame(); }));
}
