#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <cstring>

// The four channels of a colour side by side in one number, 16 bits each, so that they are reckoned together.
namespace Lanes {

using Bytes [[gnu::vector_size(4)]] = uint8_t;
using Four [[gnu::vector_size(8)]] = uint16_t;

inline uint64_t spread(uint32_t color) {
  return std::bit_cast<uint64_t>(__builtin_convertvector(std::bit_cast<Bytes>(color), Four));
}
inline uint32_t pack(uint64_t lanes) {
  return std::bit_cast<uint32_t>(__builtin_convertvector(std::bit_cast<Four>(lanes), Bytes));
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

// Two neighbouring colours of a picture.
using TwoBytes [[gnu::vector_size(8)]] = uint8_t;
using Two [[gnu::vector_size(16)]] = uint16_t;

inline Two spreadTwo(const uint32_t* colors) {
  TwoBytes both;
  std::memcpy(&both, colors, sizeof both);
  return __builtin_convertvector(both, Two);
}
inline Two mix(Two a, Two b, uint32_t t) {
  return (a * uint16_t(256 - t) + b * uint16_t(t)) >> 8;
}
inline uint64_t mix(Two both, uint32_t t) {  // from the first to the second
  const auto [first, second] = std::bit_cast<std::array<uint64_t, 2>>(both);
  return mix(first, second, t);
}

}  // namespace Lanes
