#pragma once

#include "engine/object.h"

// A building of the town.
class UBuilding : public Component {
 public:
  int dx = 0, dy = 0;         // the cell where its footprint starts
  int width = 1, height = 1;  // in cells
  bool locked = false;
  Vec3 center;  // from its place to the point that the camera looks at

  static void members(Class&);
};
