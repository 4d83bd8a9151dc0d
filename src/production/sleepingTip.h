#pragma once

#include "engine/component.h"

// A mark that floats up from an animal asleep, sways, and fades, over and over. It stands on the picture.
class sleepingTip : public Component {
 public:
  void init(float delay, Vec3 position);  // begins there, after so many seconds
  void clear();

  void destroyed() override { clear(); }
  static void members(Class&);

 private:
  void rise();

  Vec3 basePosition;
};
