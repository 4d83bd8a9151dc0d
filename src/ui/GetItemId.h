#pragma once

#include "engine/component.h"

// Which item a cell shows. A long press on the cell tells more of it.
class GetItemId : public Component {
 public:
  int itemId = 0;

  void InitId(int Itemid);

  static void members(Class&);
};
