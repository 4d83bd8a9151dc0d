#pragma once

#include "engine/component.h"
#include "game/Info.names.h"

class Image;
class Text;

// What the mayor gives for his task.
class MasterReward : public Component {
 public:
  int itemId = 0, itemNum = 0;
  Bound<Image> itemIcon, board;
  Bound<Text> num;

  void Init(const Item& item);

  static void members(Class&);
};
