/*
 * Runs a stage of the cauldron game from its start to its win or loss. restartGame has the dishes
 * drawn and hands their foods to the board; each finished chain comes back through onCleanItem,
 * which books the food, cooks what it can and takes a step. Both dishes draw on the same
 * itemNumDic. state decides the end: enough cooking sets SUCCESS, and the last dish to be served
 * opens the finish menu, while checkGameState sets FAILED when the steps run out.
 */
#include "minigame/cauldron/dbdg_main.h"

#include <algorithm>

#include "core/JsonHelper.h"
#include "core/OrlDebug.h"
#include "engine/animation.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "minigame/cauldron/dbdg_cell.h"
#include "minigame/cauldron/dbdg_cellmanager.h"
#include "minigame/cauldron/dbdg_help.h"
#include "minigame/hub/MiniGameEntry.h"
#include "minigame/hub/MiniGameOption.h"
#include "minigame/hub/MiniGameTaskClient.h"
#include "toast/ToastManager.h"

MEMBERS(dbdg_main, MiniGameMain, startGame, quitGame, state, pauseFlag, actorOperaOver, totalFull, nowFull,
        step, celltype, itemNumDic, restartGame, startNext, pauseGame, onClickHelp, checkCanOperate,
        onCleanItem, checkGameState, initFood, updateFull, updateState, showFinish, testAnimation,
        showGetFood, showGetItem, foodTarget1, foodTarget2, foodTargetNum1, foodTargetNum2, foodNowNum1,
        foodNowNum2, foodId, foodFullRate, flyTargets, flystack1, flystack2, flystack3, foodnum,
        fullratedisplay, cellManager, help, bear, flynode, foodIcon, foodProc, stageTip, tfoodrate, stepNum,
        food, foodcost1, foodcost2, foodrate)

using State = DBDG::GAME_STATE;

namespace {

enum Sound { intoThePot = 119, dishDone };

}  // namespace

// --- From stage to stage ---

void dbdg_main::startGame(int gameId, int stage, Ref<MiniGameEntry> entry) {
  HOTFIX(this, gameId, stage, entry);
  MiniGameMain::startGame(gameId, stage, entry);
  restartGame();
  if (stageNum <= 1) onClickHelp();
}

void dbdg_main::restartGame() {
  HOTFIX(this);
  entry->updateData();
  // This comes before the board's init because it fills celltype, which the board is given.
  if (!initFood()) {
    ToastManager::tip("今天的锅里还没有菜，晚点再来吧");
    return quitGame();
  }
  state = State::NORMAL;
  cellManager->init(stageNum, this, celltype);
  stageTip->setText(str("第 ", stageNum, " 关"));
  sendStartGame(1);
}

void dbdg_main::startNext() {
  HOTFIX(this);
  // The rows are weighed by stageNum, so it has to go up before the restart draws the dishes.
  ++stageNum;
  restartGame();
}

void dbdg_main::quitGame() {
  HOTFIX(this);
  MiniGameMain::quitGame();
  cellManager->release();
  object().destroy();
}

void dbdg_main::pauseGame() {
  HOTFIX(this);
  if (state == State::SUCCESS) return;  // it is won: the last dishes are still on their way
  showPause(nullptr, mine([this] { restartGame(); }));
}

void dbdg_main::onClickHelp() {
  HOTFIX(this);
  help->show();
}

// --- A chain ---

bool dbdg_main::checkCanOperate() {
  HOTFIX_VALUE(this);
  return !pauseFlag && state == State::NORMAL && !actorOperaOver;
}

void dbdg_main::onCleanItem(int type, std::vector<Ref<dbdg_cell>> cells) {
  HOTFIX(this, type, cells);
  const int count = int(cells.size());
  playSoundEffect(intoThePot, false, nullptr);
  itemNumDic[type] += count;
  // A dish cooks at most once for a chain, and dish 0 takes shared food first. If a dish needs
  // just 3 of one food and 7 are collected, it cooks once and 4 stay; the next chain, of whatever
  // food, cooks it again.
  for (const int id : {0, 1})
    if (canCook(id)) cook(id);
  for (const auto& cell : cells) showGetItem(type, cell->icon);
  // The chain must hold at least one cell, as at(0) throws on an empty list.
  MiniGameTaskClient::sendTask(gameId, MiniGameTaskClient::Link, count, cells.at(0)->type);
  updateState();
}

dbdg_main::Dish dbdg_main::dish(int id) {
  // Dish holds references, so callers that write through target, num or now change the members
  // themselves, even from a const binding.
  return id == 0 ? Dish{foodcost1, foodTarget1, foodTargetNum1, foodNowNum1}
                 : Dish{foodcost2, foodTarget2, foodTargetNum2, foodNowNum2};
}

bool dbdg_main::canCook(int id) {
  const auto [cost, target, num, now] = dish(id);
  // Without this, a dish whose places are all empty would pass the loop and cook for nothing.
  bool known = false;
  for (size_t i = 0; i < target.size(); ++i) {
    if (target[i] <= 0) continue;  // an empty slot
    if (itemNumDic[target[i]] < num[i]) return false;
    known = true;
  }
  return known;
}

void dbdg_main::cook(int id) {
  const auto [cost, target, num, now] = dish(id);
  for (size_t i = 0; i < target.size(); ++i)
    if (target[i] > 0) itemNumDic[target[i]] -= num[i];
  playSoundEffect(dishDone, false, nullptr);
  updateFull(foodFullRate[size_t(id)]);
  showGetFood(id);
}

void dbdg_main::updateFull(int num) {
  HOTFIX(this, num);
  nowFull += num;
  // This happens before the chain's step is taken, so a dish that fills the bear with the last
  // step still wins: checkGameState fails only a NORMAL stage.
  if (nowFull >= totalFull) state = State::SUCCESS;
}

void dbdg_main::updateState() {
  HOTFIX(this);
  showCosts();
  stepNum->setText(str(--step));
}

void dbdg_main::showCosts() {
  for (const int id : {0, 1}) {
    const auto [cost, target, num, now] = dish(id);
    for (size_t i = 0; i < target.size(); ++i) {
      if (target[i] <= 0) continue;
      // Only a copy for display; canCook and cook go by itemNumDic.
      now[i] = itemNumDic[target[i]];
      cost[i]->child(1).get<Text>()->setText(str(now[i], "/", num[i]));
    }
  }
}

// --- The end of a stage ---

void dbdg_main::checkGameState() {
  HOTFIX(this);
  if (state != State::NORMAL || step > 0) return;
  state = State::FAILED;
  entry->showOptionMenu(MiniGameOption::FAIL, {}, nullptr, mine([this] { quitGame(); }), mine([this] {
                          if (entry->checkVit()) restartGame();
                        }));
}

// What counts is what the stage has asked for, not what the bear has eaten beyond it.
void dbdg_main::showFinish() {
  HOTFIX(this);
  entry->showOptionMenu(MiniGameOption::FINISH, toValue(totalFull), nullptr, mine([this] { quitGame(); }),
                        mine([this] {
                          if (entry->checkVit()) startNext();
                        }));
  // With 100 asked for and 110 eaten, 100 is sent. The ordered type keeps itemId ahead of itemNum
  // in the text.
  const nlohmann::ordered_json score{{"itemId", entry->getScoreId(gameId)}, {"itemNum", totalFull}};
  sendEndGame(JsonHelper::ToJsonStr(nlohmann::ordered_json::array({score})), true);
}

void dbdg_main::testAnimation(int id) {
  HOTFIX(this, id);
  if (Animator* moves = bear->get<Animator>()) moves->set("state", id);
}
