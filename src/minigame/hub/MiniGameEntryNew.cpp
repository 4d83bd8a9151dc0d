/*
 * Switches between the tabs of the ticket games and places or clears the running game.
 * MiniGameFrontNew calls startGame once the server has agreed to a play, and EndGame when the
 * player leaves. Starting pauses the hub's music and ending resumes it, so the two belong
 * together. Both also set gamePace to 1, because a level may have left it at 0.
 */
#include "minigame/hub/MiniGameEntryNew.h"

#include "core/AssetsConf.h"
#include "core/MusicManager.h"
#include "core/tables/activity.h"
#include "engine/hotfix.h"
#include "minigame/gamePace.h"
#include "minigame/hub/MiniGamePanel.h"
#include "minigame/hub/MiniGamePreview.h"
#include "minigame/hub/MiniGameTicketManager.h"

MEMBERS(MiniGameEntryNew, MiniGameHub, init, startGame, UpdateSideMenu, EndGame, btnSideList, frontBoard,
        miniGamePreview, miniGameTicketManager, sideMenuIndex, showWaiting, waiting)

void MiniGameEntryNew::init() {
  HOTFIX(this);
  MiniGameHub::init();
  showWaiting(false);  // it may have closed while it did
  // -1 matches no tab, so the list is requested even if the games were showing last.
  UpdateSideMenu(-1);
}

// Templates of these games are named from the root.
std::string MiniGameEntryNew::address(const std::string& path) const {
  return AssetsConf::resPath + path + ".prefab";
}

void MiniGameEntryNew::UpdateSideMenu(int index) {
  HOTFIX(this, index);
  if (index == sideMenuIndex) return;
  sideMenuIndex = index < 0 ? Games : index;
  // The buttons must stand in the order of Tab, since their position is compared with the tab's
  // number.
  for (int i = 0; i < btnSideList->childCount(); ++i) {
    btnSideList->child(i).find("SecBoard")->setActive(i == sideMenuIndex);
    btnSideList->child(i).find("UnSecBoard")->setActive(i != sideMenuIndex);
  }
  const bool games = sideMenuIndex == Games;
  frontBoard->setActive(!games);
  entryContent->setActive(games);
  btnList->setActive(games);
  // Both are hidden first, so a change from one to the other never leaves two panels open.
  miniGamePreview->object().setActive(false);
  miniGameTicketManager->object().setActive(false);
  if (games) return requestList();
  if (sideMenuIndex == Preview) return miniGamePreview->Show();
  miniGameTicketManager->Show();
}

// The stages of the grab game are templates of their own.
void MiniGameEntryNew::startGame(int id, int stage) {
  HOTFIX(this, id, stage);
  constexpr int grab = 6;
  const auto row = ActivityJsonData::getItemData(id);
  // The start comes with the server's answer, and the window may have closed meanwhile. Stage 0
  // means there is nothing to start.
  if (!stage || !row || !object().activeInScene()) return;
  std::string path = row->f_game_res;
  // Stage 3 of a template path "x" becomes "x3", and address() adds the folder and ".prefab".
  if (id == grab) path += std::to_string(stage);
  MusicManager::GetInstance().PauseBkMusic();
  gamePace = 1;
  // Without a game there would be no button to leave by, so the music and pace are put back here.
  if (!place(address(path), *gameContent)) EndGame();
}

void MiniGameEntryNew::EndGame() {
  HOTFIX(this);
  bringMusicBack();
  gamePace = 1;
  gameContent->destroyChildren();
}

void MiniGameEntryNew::showWaiting(bool on) {
  waiting->setActive(on);
}

void MiniGameEntryNew::bringMusicBack() {
  MusicManager::GetInstance().ResumeBkMusic();
}
