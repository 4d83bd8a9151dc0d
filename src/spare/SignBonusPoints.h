#pragma once

#include "engine/component.h"

// The picture of a reward that says more when it is held. UI/Common/itemCell does the same without it.
class SignBonusPoints : public Component {
 public:
  bool canshow = true;  // nobody holds it
  int itemId = 0;

  void init(int itemid);
  void onPressBonus();
  void onPressCancel();

  static void members(Class&);
};
