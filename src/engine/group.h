#pragma once

#include "engine/visual.h"

// Fades everything below it, and can switch off what is touched there.
class Group : public Visual {
 public:
  float opacity = 1;
  bool interactable = true;   // false disables the buttons and fields below
  bool blocksTouches = true;  // false lets touches through everything below

  void draw(Painter& painter) override;
  void drawAfterChildren(Painter& painter) override;
  bool wrapsChildren() const override { return true; }
  bool hits(Vec2) const override { return false; }
  bool IsRaycastLocationValid(Vec2) override { return blocksTouches; }

  static void members(Class&);
};
