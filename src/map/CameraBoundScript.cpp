#include "map/CameraBoundScript.h"

Ref<CameraBoundScript> CameraBoundScript::instance;

MEMBERS(CameraBoundScript, Component, instance, Bound, CameraClampTopLeftPosition,
        CameraClampBottomRightPosition)

void CameraBoundScript::created() {
  instance = this;
}

Vec2 CameraBoundScript::corner(float side) const {
  const Affine& world = object().toWorld();
  const Vec2 middle = world({});
  return middle + (world(Vec2{Bound.w, -Bound.h} * 0.5f) - middle) * side + Vec2{Bound.x, Bound.y};
}

Vec2 CameraBoundScript::CameraClampTopLeftPosition() const {
  return corner(-1);
}

Vec2 CameraBoundScript::CameraClampBottomRightPosition() const {
  return corner(1);
}

Vec2 CameraBoundScript::clamp(Vec2 place, Vec2 halfView) const {
  const Vec2 topLeft = corner(-1), bottomRight = corner(1);
  place = {std::max(place.x, topLeft.x + halfView.x), std::min(place.y, topLeft.y - halfView.y)};
  return {std::min(place.x, bottomRight.x - halfView.x), std::max(place.y, bottomRight.y + halfView.y)};
}
