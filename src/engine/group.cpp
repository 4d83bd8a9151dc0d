/*
 * Fades what a group wraps by pushing its opacity before the children and popping it after.
 */
#include "engine/group.h"

MEMBERS(Group, Visual, opacity, interactable, blocksTouches)

void Group::draw(Painter& painter) {
  painter.pushOpacity(opacity);
}
void Group::drawAfterChildren(Painter& painter) {
  painter.popOpacity();
}
