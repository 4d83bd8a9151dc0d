#pragma once

#include <algorithm>

// What a frame adds to the time of a touch. A slow one makes no long touch of a tap.
inline float touchedSeconds(float frame) {
  constexpr float longest = 0.1f;
  return std::min(frame, longest);
}
