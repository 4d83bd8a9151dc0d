#pragma once

#include "engine/graphic.h"

// Darkens the whole screen but for a hole, through which touches go: what a guide points at.
class Cover : public Graphic {
 public:
  Ref<SceneObject> around;  // what lies in the hole; without it the next two tell
  Vec2 hole;                // its middle, in the object's own units
  Vec2 holeSize;            // 0 for no hole
  float margin = 0;         // around the hole
  bool round = false;
  float corner = 12;  // radius of the corners of one that is not round

  Cover() { color = {0, 0, 0, 0.6f}; }

  void draw(Painter& painter) override;
  Rect bounds() const override;
  bool hits(Vec2 place) const override;

  static void members(Class&);

 private:
  Rect holeRect() const;
  std::vector<Vec2> outline() const;
};
