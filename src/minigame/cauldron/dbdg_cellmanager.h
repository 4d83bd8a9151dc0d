#pragma once

#include <map>

#include "engine/object.h"
#include "engine/sprite.h"
#include "minigame/cauldron/DBDG.h"

class dbdg_cell;
class dbdg_main;

// The cauldron's board of 7 by 7 cells: the player draws a chain over neighbours with the same food, they go,
// and new ones fall in from above. Places are counted from the bottom left, row by row.
class dbdg_cellmanager : public Component {
 public:
  static constexpr int xnum = 7, ynum = 7, cellsize = 130, width = xnum * cellsize, height = ynum * cellsize;

  int secType = -1;  // the food of the chain that is being drawn
  DBDG::CTRL_STATE ctrlState = DBDG::CTRL_STATE::IDLE;
  std::vector<Ref<dbdg_cell>> celllist;     // by place
  std::vector<Ref<dbdg_cell>> tempSecList;  // the chain

  void init(int stage, Ref<dbdg_main> manager, std::vector<int> celltypelist);
  void resetCells();
  void updateNewCells();  // what lies over empty cells falls, and new food follows
  void resort();          // shuffles
  void release();
  bool checkCanOperate();
  // Whether some cell from `index` on can begin a chain. The other arguments are for scripts.
  bool checkCanLinkToClean(int linknum, std::map<std::string, int> templist, int index);

  Vec2 getTargetPos(int index);
  Vec2 getStartPos(int index, int blank);  // over a column with so many cells left
  int getCellType();
  int getIndexByTouchPos(Vec2 point);  // -1 beside the board

  // --- The chain, in dbdg_cellmanager.chain.cpp ---
  void onStartSelect(Vec2 point);
  void onSelectMove(Vec2 point);
  void checkClean();
  void cancelSelect();

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  static void members(Class&);

 private:
  void addCell();
  void swapCells(int one, int other);
  void fillColumn(int column);
  void move(dbdg_cell& cell, int to, float time, float delay);
  void moveOver();

  void visit(int index);
  bool canAdd(int index) const;
  bool linked(int one, int other) const;
  void add(int index);
  void sing();
  void undo();
  void hideLink();

  Ref<dbdg_main> manager;
  std::vector<int> celltypelist;  // what may fall in
  int movingNum = 0;              // cells that still move
  int lastindex = -1;             // under the finger
  int finger = -1;                // which draws
  Vec2 fingerAt;

  Bound<SceneObject> linkpanel, celltippanel, cellPrefab, linkPrefab, cellTipPrefab;
  std::vector<Sprite> linksprs;                      // upright, level, falling, rising
  std::vector<Ref<SceneObject>> linklist, linkpool;  // between the cells of the chain, and at rest
};
