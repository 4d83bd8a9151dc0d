#pragma once

#include "engine/graphic.h"

// A texture that is no sprite: a downloaded picture, or what a camera draws into it.
class RawImage : public Graphic {
 public:
  std::shared_ptr<const Texture> texture;
  Rect part{0, 0, 1, 1};  // of the texture, from its lower left corner

  void draw(Painter& painter) override;

  static void members(Class&);
};
