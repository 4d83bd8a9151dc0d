#pragma once

#include "engine/component.h"

// A step of the port's score bar. A tap claims its reward, a long press shows it.
class PortBonusPoints : public Component {
 public:
  void init(int index);
  void onClickBonus();
  void onPressBonus();
  void onPressCancel();

  static void members(Class&);

 private:
  int index = 0;
  bool canshow = true;  // the next long press opens the tip
};

// Marks the score bar in templates.
class PortScoreInfo : public Component {
 public:
  static void members(Class&);
};
