#pragma once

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

// The same for two colours at once.
using Two [[gnu::vector_size(16)]] = uint16_t;
using TwoBytes [[gnu::vector_size(16)]] = uint8_t;  // the second half is empty
using Pair [[gnu::vector_size(16)]] = uint64_t;

inline Two both(uint64_t first, uint64_t second) {
  return std::bit_cast<Two>(Pair{first, second});
}
inline Two spreadTwo(const uint32_t* colors) {
  uint64_t two;
  std::memcpy(&two, colors, sizeof two);
  return std::bit_cast<Two>(__builtin_shufflevector(std::bit_cast<TwoBytes>(Pair{two}), TwoBytes{}, 0, 16, 1,
                                                    17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22, 7, 23));
}
inline void packTwo(Two colors, uint32_t* to) {
  using EightBytes [[gnu::vector_size(8)]] = uint8_t;
  const auto two = __builtin_convertvector(colors, EightBytes);
  std::memcpy(to, &two, sizeof two);
}
inline Two mix(Two a, Two b, Two t) {
  return ((a << 8) + (b - a) * t) >> 8;
}
inline Two multiply(Two a, Two b) {  // each channel by that of the other
  const Two product = a * b + 128;
  return (product + (product >> 8)) >> 8;
}

}  // namespace Lanes
