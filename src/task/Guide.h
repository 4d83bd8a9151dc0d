#pragma once

#include "engine/component.h"

// Leads new players by the hand. There is no guide yet.
class Guide : public Component {
 public:
  static Ref<Guide> instance;
  inline static bool guiding = false;  // a step is shown

  void lockOperation();  // the player's clicks do nothing
  void unlockOperation();

  static void members(Class&);
};
