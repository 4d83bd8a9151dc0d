#pragma once

#include <span>

#include "engine/pixels.h"
#include "engine/renderer.h"

// Triangles that share a texture; none is filled with the colours.
struct Filling {
  const Pixels* texture = nullptr;
  std::span<const Corner> corners;
  std::span<const int> indices;
};

// The rows of a picture from `top` to `bottom`, one behind the other.
struct Stripe {
  uint32_t* pixels;
  int width, top, bottom;

  uint32_t* row(int y) const { return pixels + size_t(y - top) * size_t(width); }
};

// Draws what falls into the stripe. Different threads may fill different stripes at the same time.
void rasterise(const Stripe& stripe, const Filling& filling);
