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

// Draws into the rows from `top` to `bottom` of a picture, which different threads may do at the same time.
void rasterise(Pixels& target, int top, int bottom, const Filling& filling);
