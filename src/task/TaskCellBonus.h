#pragma once

#include "engine/component.h"

class Image;
class Text;

// A reward in a task's row. A tap says what it is.
class TaskCellBonus : public Component {
 public:
  int itemId = 0, itemNum = 0;
  Bound<Image> icon;
  Bound<Text> num;

  void Init(int itemid, int num);
  void OpenItemMessage();

  static void members(Class&);
};
