/*
 * Turns the buttons of a level into a restart, a next level, an exit or a pause. New plays and the
 * exit go through MiniGameFrontNew, whose instance must be set by then, while PlayerData carries
 * the state of the run across. Stop and Keep share one switch for the pause.
 */
#include "minigame/grab/Manager.h"

#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "minigame/gamePace.h"
#include "minigame/grab/GameManage.h"
#include "minigame/grab/PlayerData.h"
#include "minigame/hub/MiniGameFrontNew.h"

MEMBERS(Manager, Component, panel, OnButtonRetry, OnButtonNext, End, ZY, Stop, Keep, SG)

namespace {

void logLevel() {
  OrlDebug::Log(str("保存的关卡为: ", PlayerData::instance.Level, "关"));
}

}  // namespace

void Manager::OnButtonRetry() {
  HOTFIX(this);
  MiniGameFrontNew::instance->OnClickStart(false);
  PlayerData::instance.a = 0;
  PlayerData::instance.score = -1;
}

void Manager::OnButtonNext() {
  HOTFIX(this);
  // With b at 1 after a level's end this makes it 2, so Save::frame no longer stores on its
  // account.
  ++PlayerData::instance.b;
  logLevel();
  MiniGameFrontNew::instance->OnClickStart(true);
  PlayerData::instance.score = -1;
}

void Manager::End() {
  HOTFIX(this);
  ++PlayerData::instance.b;
  PlayerData::instance.score = -1;
  MiniGameFrontNew::instance->OnClickExit();
}

void Manager::ZY() {
  HOTFIX(this);
  End();
}

void Manager::Stop() {
  HOTFIX(this);
  halt(true);
}

void Manager::Keep() {
  HOTFIX(this);
  halt(false);
}

void Manager::halt(bool on) {
  // Pace, flag and panel change together, so that Keep undoes all that Stop did. Level and panel
  // may each be missing.
  gamePace = on ? 0 : 1;
  if (SceneObject* level = Scene::find("GameManage")) level->get<GameManage>()->isStop = on;
  if (panel) panel->setActive(on);
}

void Manager::SG() {
  HOTFIX(this);
  PlayerData::instance.Level = int(Settings::getInt("PlayerLevel", 1));
  // Scenes are named by the bare number: a stored 3 loads "3", and with nothing stored it is "1".
  Scene::load(str(PlayerData::instance.Level));
  logLevel();
  PlayerData::instance.score = -1;
}
