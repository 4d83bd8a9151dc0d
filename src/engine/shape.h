#pragma once

#include <vector>

#include "engine/vec.h"

// A flat figure: a polygon, or a circle around a single point.
struct Shape {
  std::vector<Vec2> points;
  float radius = 0;

  bool empty() const { return points.empty(); }
  Rect bounds() const;
  bool contains(Vec2 place) const;
  bool touches(const Shape& other) const;
};
