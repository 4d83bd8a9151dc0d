#pragma once

#include "engine/component.h"

// The panel from which seeds are dragged onto the fields. There is none yet.
class PlantManager : public Component {
 public:
  static Ref<PlantManager> _instance;

  bool draging = false;  // a seed is on its way

  static void members(Class&);
};
