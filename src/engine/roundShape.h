#pragma once

#include <vector>

#include "engine/vec.h"

// The outline of a rectangle whose corners are rounded; with both radii at half its size, of an ellipse.
// Counter-clockwise.
std::vector<Vec2> roundedOutline(const Rect& box, Vec2 radii);
