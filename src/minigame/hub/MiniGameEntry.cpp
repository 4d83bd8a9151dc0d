/*
 * Opens games from the list and lends the running game its option panel. A start goes from the
 * activity table to a template, which is placed in gameContent and gets this hub passed along, so
 * the game can call back. The option panel is put away whenever the hub opens or refreshes.
 */
#include "minigame/hub/MiniGameEntry.h"

#include "building/UBuilding.h"
#include "core/AssetsConf.h"
#include "core/MusicManager.h"
#include "core/tables/activity.h"
#include "engine/hotfix.h"
#include "minigame/hub/MiniGameMain.h"
#include "minigame/hub/MiniGameOption.h"
#include "minigame/hub/MiniGamePanel.h"

MEMBERS(MiniGameEntry, MiniGameHub, startGame, showOptionMenu, optmenu, updateData)

bool MiniGameEntry::opens(Ref<UBuilding> building) {
  optmenu->object().setActive(false);
  return MiniGameHub::opens(building);
}

std::string MiniGameEntry::address(const std::string& path) const {
  return AssetsConf::resPath + "Prefab/UI/" + path + ".prefab";
}

void MiniGameEntry::bringMusicBack() {
  MusicManager::GetInstance().PlayBkMusic("");
}

void MiniGameEntry::startGame(int id, int stage) {
  HOTFIX(this, id, stage);
  const auto row = ActivityJsonData::getItemData(id);
  // Each step may come up empty: an unknown id, a template that isn't placed, or one without a
  // MiniGameMain. Then no game starts and nothing is reported.
  const SceneObject* made = row ? place(address(row->f_game_res), *gameContent) : nullptr;
  if (MiniGameMain* game = made ? made->get<MiniGameMain>() : nullptr) game->startGame(id, stage, this);
}

void MiniGameEntry::updateData() {
  HOTFIX(this);
  MiniGameHub::updateData();
  optmenu->object().setActive(false);
}

void MiniGameEntry::showOptionMenu(int type, Value data, Action cancel, Action back, Action confirm) {
  HOTFIX(this, type, data, cancel, back, confirm);
  // Set before show(), so the panel already knows its entry while it builds itself.
  optmenu->entry = currentEntry;
  optmenu->show(type, std::move(data), std::move(cancel), std::move(back), std::move(confirm));
}
