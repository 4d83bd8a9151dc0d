#pragma once

#include <vector>

#include "core/orderedMap.h"
#include "game/ActivityMsg.names.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}
class MiniGamePanel;

// The data that a play starts with, in the order in which the server names them.
using GameData = OrderedMap<std::string, Value>;

// A window in which mini games are chosen and played: a button for each game that is open, the front panel of
// the chosen one, and room for the game itself. Two windows are made of it; they differ in how a play is
// paid.
class MiniGameHub : public BaseWindow {
 public:
  enum ACTIVITY_TYPE { PORT = 1, MINIGAME = 2 };  // f_model_id of activities

  void checkMini();  // opens the window by itself, once on each device
  void onClickHelp();
  void onClickClose();
  void onClickOther();  // to the games that are paid otherwise

  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  void initData(Shared<const ActivityInfosRes> res);
  void initMenu();
  void showMenu(int index);  // below 0: the game in sight, or else the first one
  void askAgain() override;  // for the games; the chosen one asks by itself
  void showGameEntry(int id, Shared<const ActivityInfo> info);

  // --- For front panels and games ---
  virtual void startGame(int id, int stage) = 0;
  Ref<SceneObject> startActivityGame(int activityId, int stage);  // its template, whatever the stage
  virtual void updateData();                                      // asks the server how the game stands
  bool gameRuns() const;
  bool checkVit();             // tells the player when there is no vitality left
  int getScoreId(int gameId);  // the item that its points are; -1 for a game that is not listed
  GameData GetGameData();

  void created() override;
  void frame(float) override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void appears() override;
  void closed() override;
  virtual void init();
  // Where a template lies that the table of activities names.
  virtual std::string address(const std::string& path) const = 0;
  virtual void bringMusicBack() = 0;  // the town's, after a game
  void requestList();
  SceneObject* place(const std::string& address, SceneObject& area);  // in the area, alone

  Bound<SceneObject> btnList, entryContent, gameContent;
  std::vector<Shared<const ActivityInfo>> activityIdList;  // the games that are open
  Ref<MiniGamePanel> currentEntry;

 private:
  std::string tag() const;  // by which it knows the answers to its own requests
  int other() const;
  int inSight() const;  // the game's place in the list
  void rememberSeen();
  static void hearTown(bool heard);  // its animals and its shore

  bool showing = false;
  int menuIndex = 0;
};
