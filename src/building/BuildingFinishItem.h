#pragma once

#include "engine/object.h"

class Image;
class Text;

// A material that the end of a building needs, and how much of it the player has.
class BuildingFinishItem : public Component {
 public:
  int itemId = 0;
  double nownum = 0;
  int targetnum = 0;

  bool init(int itemid, int targetNum);  // whether there is enough

  static void members(Class&);

 private:
  Bound<Image> icon;
  Bound<Text> inventoryNum, needNum;
  Bound<SceneObject> over;
};
