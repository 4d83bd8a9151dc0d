#pragma once

#include "engine/object.h"

class Text;
class xdtx_cell;

// The minesweeper's board: its cells, the clock, the points, and the item that finds mines.
class xdtx_game : public Component {
 public:
  static Ref<xdtx_game> instance;  // the one that was started last

  int CellSize = 130;
  Vec3 centerPos, startPos;  // of the board in the panel: its middle, and the corner of the first cell
  int second = 10;           // left on the clock
  int levelScore = 0;        // safe cells opened
  int mNums = 0, iNums = 0;  // mines that nobody has seen, and finding items
  bool openMode = true, signMode = false;
  std::vector<Ref<xdtx_cell>> Objects;  // column by column
  std::vector<Ref<xdtx_cell>> bombs;
  int aroundMaxMine = 0;
  int totalCount = 0;  // cells that are not open
  int Mines = 0;
  bool isAddTime = false;  // the clock runs backwards after a revival, up to
  int addTime = 30;

  void GameInit(int row, int col, int mines, int item, int around, int timeLimit);
  void InitCubes(int row, int col, int mines);
  void SendCount(bool isMine);
  void ShowTimeCountDown(bool isAdd, int time);
  void Revive(int type);  // 1 after a time-out, 0 after a mine
  void AddScore(int S);
  void OnClickItem();

  void frame(float) override;
  void destroyed() override;
  static void members(Class&);

 private:
  int tick(bool isAdd, int time);  // the seconds left, -1 when the time is up
  void layMines(int mines);
  void countNeighbours(int row, int col);

  Bound<Text> MineNums, ItemNums, victim, CountDown, Score;
  float waitTime = 0;  // towards the next second
};
