/*
 * Accepts a touch only where it falls inside the polygon, measured in the object's own units.
 */
#include "engine/touchShape.h"

#include "engine/object.h"
#include "engine/shape.h"

MEMBERS(TouchShape, Component, points)

bool TouchShape::IsRaycastLocationValid(Vec2 place) {
  return Shape{points}.contains(object().fromWorld(place));
}
