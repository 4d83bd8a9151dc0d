#pragma once

#include "engine/object.h"

class Image;
class Text;

// One cell of the minesweeper's board. A press opens it, or marks it with a flag.
class xdtx_cell : public Component {
 public:
  int x = 0, y = 0;
  int num = 0;    // its place in the board's list
  int State = 0;  // 1 is a mine
  int aroundMine = 0;
  std::vector<Ref<xdtx_cell>> aroundBlock;  // the neighbours without a mine
  bool isSelected = false;                  // open
  bool isSigned = false;                    // flagged

  void Set(int x, int y, int num);
  static Vec3 GetWorldPos(int x, int y);
  void SetState(int state);
  bool isMine() const;
  void AddAroundMine();
  void AddAroundBlock(Ref<xdtx_cell> block);
  void DoDestroy();
  void Show();             // what the player has opened
  void ShowAroundBlock();  // opens it and, where no mine is near, all around
  void openCell();         // shows what is there, and nothing counts

  void OnPointerDown(const PointerEvent& event) override;
  static void members(Class&);

 private:
  void uncover();  // a safe cell that the player didn't press

  Bound<Image> img, flag;
  Bound<Text> mineTxt;
};
