#pragma once

#include "hero/HeroBaseUpdate.h"

class Text;

// A hero in a list.
class heroCellNode : public Component {
 public:
  const HeroEntry& HeroCellMessage() const { return heroCellMessage; }
  int ModelId() const;  // -1 before a hero is shown

  void init(HeroEntry heroBase, int type);
  void checkCanUpgrade();  // marks a hero who can get his next star
  void UpdateCultivate();  // the player chooses him
  void choose(bool chosen);
  void onClickDispatch();  // to the building of the window, and back
  void onClickLeave();

  static void members(Class&);

 private:
  HeroEntry heroCellMessage;
  Bound<SceneObject> heroBoard, starContent, canUpdateTag;
  Bound<Image> heroIcon, itemBoard;
  Bound<Text> level, nameText;
};
