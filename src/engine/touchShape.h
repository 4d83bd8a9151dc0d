#pragma once

#include "engine/component.h"

// Lets touches through outside a polygon: for buttons of odd shapes.
class TouchShape : public Component {
 public:
  std::vector<Vec2> points;  // in the object's own units

  bool IsRaycastLocationValid(Vec2 place) override;

  static void members(Class&);
};
