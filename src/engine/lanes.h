#pragma once

#include <cstdint>

// The four channels of a colour side by side in one number, 16 bits each, so that they are reckoned together.
namespace Lanes {

inline uint64_t spread(uint32_t color) {
  return (color & 0x00ff00ffu) | uint64_t(color & 0xff00ff00u) << 24;
}
inline uint32_t pack(uint64_t lanes) {
  return uint32_t(lanes & 0x00ff00ffu) | uint32_t(lanes >> 24 & 0xff00ff00u);
}
constexpr uint64_t bytes = 0x00ff00ff00ff00ffu;
constexpr uint64_t ones = 0x0001000100010001u;

// From a to b, with t from 0 to 256.
inline uint64_t mix(uint64_t a, uint64_t b, uint32_t t) {
  return (a * (256 - t) + b * t) >> 8 & bytes;
}
// Each channel by f / 255, rounded.
inline uint64_t scale(uint64_t a, uint32_t f) {
  const uint64_t product = a * f + ones * 128;
  return (product + (product >> 8 & bytes)) >> 8 & bytes;
}
inline uint32_t scale(uint32_t color, uint32_t f) {
  return pack(scale(spread(color), f));
}

}  // namespace Lanes
