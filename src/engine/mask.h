#pragma once

#include "engine/visual.h"

// Shows, and lets touch, only what of the children lies in the object's rectangle, or in the ellipse in it.
class Mask : public Visual {
 public:
  bool round = false;
  float corner = 0;  // radius of the corners of one that is not round

  void draw(Painter& painter) override;
  void drawAfterChildren(Painter& painter) override;
  bool wrapsChildren() const override { return true; }
  bool hits(Vec2) const override { return false; }
  bool IsRaycastLocationValid(Vec2 place) override;

  static void members(Class&);

 private:
  const std::vector<Vec2>& shape();

  std::vector<Vec2> shape_;  // of a box and a radius
  Rect shapeBox_;
  Vec2 shapeRadii_;
};
