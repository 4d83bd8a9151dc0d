#pragma once

#include "engine/object.h"

class Image;
class Text;

// A row of the price list in the unlock window: an item, its price, and how much of it the player has.
class UBuildingUnlockCell : public Component {
 public:
  int itemId = 0;
  int targetnum = 0;
  double nownum = 0;
  int NeedNum = 0;  // what is missing

  bool init(int itemid, int targetNum);  // whether there is enough

  static void members(Class&);

 private:
  Bound<Image> icon;
  Bound<Text> costNumText;
  Bound<SceneObject> cTip;  // marks that there is
};
