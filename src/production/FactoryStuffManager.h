#pragma once

#include "engine/component.h"

class Image;
class Text;

// A line of what something is made of: how many the player has, and how many it takes. Its button leads to
// the building that makes it.
class FactoryStuffManager : public Component {
 public:
  int itemId = -1;
  int type = 0;  // of the building whose window shows the line; 0 for none

  void init(int id, int num, int type);
  void OnClickGetItem();

  static void members(Class&);

 private:
  Bound<Image> img;
  Bound<Text> numTxt, inventoryTxt;
};
