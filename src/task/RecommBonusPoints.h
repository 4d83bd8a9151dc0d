#pragma once

#include "engine/component.h"

class RecommendTaskCell;

// The gift of a recommended task. Held, it shows what is in it.
class RecommBonusPoints : public Component {
 public:
  bool canshow = true;  // the next press may open the tip
  Bound<RecommendTaskCell> taksCell;

  void init();
  void onPressBonus();
  void onPressCancel();

  static void members(Class&);
};
