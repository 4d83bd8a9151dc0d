#pragma once

#include "engine/component.h"

// Lets heroes walk on the town's roads. None of them does yet.
class HeroRoadManager : public Component {
 public:
  static Ref<HeroRoadManager> instance;

  void beginCheck();  // the ground or the roads have been built

  static void members(Class&);
};
