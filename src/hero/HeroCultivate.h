#pragma once

#include "hero/HeroBaseUpdate.h"

// How far the chosen hero has come: his level and what it has taught him, and what his stars bring.
class HeroCultivate : public Component {
 public:
  void Init(Ref<SceneObject> target, int type);  // the cell of a hero, or none
  void DefaultSelection(Ref<heroCellNode> CellCard);
  void show(const HeroBaseMessage& hero, int type);  // type 1 tells his experience, too

  static void members(Class&);

 private:
  int type = 0;
  Bound<SceneObject> levelBoard;  // the bar
  Bound<Image> favorExpProc;
  Bound<Text> levelTip, levelSkill, StarSkill, exp;
};
