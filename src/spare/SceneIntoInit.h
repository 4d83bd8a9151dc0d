#pragma once

#include "engine/component.h"

// Marks where a scene begins; scripts may give it something to do.
class SceneIntoInit : public Component {
 public:
  void init();
  static void members(Class&);
};
