#pragma once

#include "engine/visual.h"

// A picture in the world.
class SpriteRenderer : public WorldVisual {
 public:
  Sprite sprite;
  Color color;
  bool flipX = false, flipY = false;
  Tint tint = Tint::Plain;

  void draw(Painter& painter) override;
  Rect bounds() const override;
  bool hits(Vec2 place) const override;

  static void members(Class&);
};
