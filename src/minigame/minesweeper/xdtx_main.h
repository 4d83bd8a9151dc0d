#pragma once

#include "engine/sprite.h"
#include "minigame/hub/MiniGameHub.h"
#include "minigame/hub/MiniGameMain.h"

class Image;
class xdtx_cell;
class xdtx_game;

// The minesweeper: stages one after the other on boards of the same size, and the menus between them.
class xdtx_main : public MiniGameMain {
 public:
  enum enum_Type { normal, locked };  // locked while a menu is up

  static Ref<xdtx_main> instance;

  int Row = 5, Col = 5, Mines = 10, AroundMaxNum = 6;
  enum_Type guanQiaState = normal;
  int victim = 0;  // vitality
  Bound<xdtx_cell> Mineprefab;
  Bound<SceneObject> Panel;
  Sprite openMine, IceMine;                     // faces of an open cell
  Sprite isExpore, notExpore, isSign, notSign;  // of the two buttons that choose what a press does

  void startGame(int gameId, int stage, Ref<MiniGameEntry> entry) override;
  void quitGame() override;
  void ReceiveStartData(const GameData& dataDic);
  void InitGame(int row, int col, int mines, int aroundMine, int timeLimit);
  void restartGame();
  void NextLevel();
  bool CheckCellsCanSelect() const;
  void ReviveGame();
  void showFail();
  void showFinish();

  void OnClickDiscoverMode();
  void OnClickSignMode();
  void pauseGame();
  void OnClickOpen();
  void OnClickClose();

  void created() override;
  void frame(float) override;
  static void members(Class&);

 private:
  void begin();  // a new board, which is paid for
  bool canBegin() const;
  void revive();
  void sendEnd(int openNum, bool isWin);
  void chooseMode(bool open);
  Ref<xdtx_game> board() const;

  int timeLimit = 0;
  Bound<Image> Sign, Explore;
};
