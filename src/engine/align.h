#pragma once

#include "engine/enum.h"
#include "engine/vec.h"

// Where something lies in a rectangle that is larger.
ENUM(Align, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

// From the lower left corner: 0 to 1 on each axis.
inline Vec2 fractions(Align align) {
  return {float(int(align) % 3) / 2, 1 - float(int(align) / 3) / 2};
}
