#pragma once

#include "minigame/hub/MiniGameHub.h"

class MiniGamePreview;
class MiniGameTicketManager;

// The mini games that are paid with tickets, with a tab that shows when games open, and one with the tasks
// that bring tickets.
class MiniGameEntryNew : public MiniGameHub {
 public:
  enum Tab { Games, Preview, Tickets };

  void UpdateSideMenu(int index);  // -1: the games, anew
  void startGame(int id, int stage) override;
  void EndGame();
  void showWaiting(bool on);  // for the server, and nothing can be pressed meanwhile

  static void members(Class&);

 protected:
  void init() override;
  std::string address(const std::string& path) const override;
  void bringMusicBack() override;

 private:
  Bound<SceneObject> btnSideList, frontBoard, waiting;
  Bound<MiniGamePreview> miniGamePreview;
  Bound<MiniGameTicketManager> miniGameTicketManager;
  int sideMenuIndex = 0;
};
