#pragma once

#include "engine/spriteRenderer.h"

// Foam that comes and goes. It moves as it is drawn, so that a shore off the screen costs nothing.
class Surf : public SpriteRenderer {
 public:
  void draw(Painter& painter) override;
  static void members(Class&);
};
