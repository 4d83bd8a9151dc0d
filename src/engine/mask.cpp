/*
 * Clips what is drawn between draw() and drawAfterChildren() to an outline, and tests touches
 * against the same outline, made anew when box or radii change.
 */
#include "engine/mask.h"

#include "engine/roundShape.h"
#include "engine/shape.h"

MEMBERS(Mask, Visual, round, corner)

const std::vector<Vec2>& Mask::shape() {
  const Rect box = object().rect();
  // Half the size makes an ellipse: 80 by 40 gives radii 40 and 20.
  const Vec2 radii = round ? box.size() / 2 : Vec2{corner, corner};
  if (shape_.empty() || box != shapeBox_ || radii != shapeRadii_) {
    shape_ = roundedOutline(box, radii);
    shapeBox_ = box;
    shapeRadii_ = radii;
  }
  return shape_;
}

void Mask::draw(Painter& painter) {
  painter.pushClip(object().toWorld(), shape());
}
void Mask::drawAfterChildren(Painter& painter) {
  painter.popClip();
}

bool Mask::IsRaycastLocationValid(Vec2 place) {
  return Shape{shape()}.contains(object().fromWorld(place));
}
