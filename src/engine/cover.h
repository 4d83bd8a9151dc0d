#pragma once

#include "engine/graphic.h"

// Covers everything but a hole, through which touches go: what a guide points at.
class Cover : public Graphic {
 public:
  Ref<SceneObject> around;  // the hole lies on this object; without one it is where the next two say
  Vec2 hole;                // its middle, in the object's own units
  Vec2 holeSize;
  bool round = false;
  float margin = 0;  // around the hole

  Cover() { color = {0, 0, 0, 0.6f}; }
  Rect holeRect() const;

  void draw(Painter& painter) override;
  bool hits(Vec2 place) const override;

  static void members(Class&);
};
