/*
 * Connects a running game with the server, the music and the window around it. startGame() has to
 * come first: it stores the ids and the entry that the other methods rely on, and starts the
 * music. Costs and results go to MiniGameTaskClient, which keeps them until they are answered.
 */
#include "minigame/hub/MiniGameMain.h"

#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "minigame/hub/MiniGameEntry.h"
#include "minigame/hub/MiniGameFront.h"
#include "minigame/hub/MiniGameOption.h"
#include "minigame/hub/MiniGameTaskClient.h"
#include "toast/ask.h"

MEMBERS(MiniGameMain, Component, stageNum, gameId, entry, startGame, quitGame, sendStartGame, sendEndGame,
        playSoundEffect, playBgm)

void MiniGameMain::startGame(int gameId, int stage, Ref<MiniGameEntry> entry) {
  HOTFIX(this, gameId, stage, entry);
  this->gameId = gameId;
  stageNum = stage;
  this->entry = entry;
  playBgm();
}

void MiniGameMain::quitGame() {
  HOTFIX(this);
  entry->updateData();
  MusicManager::GetInstance().PlayBkMusic("");
}

// The shown vitality drops at once, but not below 0. An answer that doesn't know of this cost yet
// won't raise it again, because the panel subtracts unanswered costs.
void MiniGameMain::sendStartGame(int cost) {
  HOTFIX(this, cost);
  MiniGameTaskClient::sendCost(gameId);
  // The answer takes a while.
  if (const auto front = MiniGameFront::instance; front && front->vitnum) --front->vitnum;
}

void MiniGameMain::sendEndGame(const std::string& data, bool isWin) {
  HOTFIX(this, data, isWin);
  MiniGameTaskClient::sendEnd(gameId, isWin, data);
  OrlDebug::Log("========> send end game data " + data);
}

void MiniGameMain::playSoundEffect(int id, bool isLoop, std::function<void(Ref<AudioSource>)> callback) {
  HOTFIX(this, id, isLoop, callback);
  // Without a row for the id there is no sound, and the callback isn't called.
  if (const auto row = SoundEffectJsonData::getItemData(id))
    MusicManager::GetInstance().PlayerSound(row->f_effect, isLoop, std::move(callback));
}

void MiniGameMain::playBgm() {
  HOTFIX(this);
  enum Game { cauldron = 3, minesweeper = 4 };
  // Game 3 takes row 101 and game 4 row 102; for others row 0 is looked up, and the music stays as
  // it is if there is none.
  const int sound = gameId == cauldron ? 101 : gameId == minesweeper ? 102 : 0;
  if (const auto row = SoundEffectJsonData::getItemData(sound))
    MusicManager::GetInstance().PlayBkMusic(row->f_effect);
}

void MiniGameMain::confirm(const std::string& question, Action yes) {
  askPlayer(question, std::move(yes));
}

void MiniGameMain::showPause(Action goOn, Action restart) {
  const Action leave = mine([this] { confirm("是否放弃游戏进度退出游戏", mine([this] { quitGame(); })); });
  const Action again = mine([this, restart] {
    confirm("是否消耗1点体力重新挑战本关", mine([this, restart] {
              // Vitality is tested after the yes, so the count of that moment decides; at 0 the
              // player gets a tip and restart() isn't called.
              if (entry->checkVit()) restart();
            }));
  });
  entry->showOptionMenu(MiniGameOption::PAUSE, {}, std::move(goOn), leave, again);
}
