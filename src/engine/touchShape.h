#pragma once

#include "engine/component.h"

bool insidePolygon(std::span<const Vec2> polygon, Vec2 place);

// Lets touches through outside a polygon: for buttons of odd shapes.
class TouchShape : public Component {
 public:
  std::vector<Vec2> points;  // in the object's own units

  bool IsRaycastLocationValid(Vec2 place) override;

  static void members(Class&);
};
