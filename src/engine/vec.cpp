/*
 * Finds the rectangle around a set of points and reads colours from text. Both a colour's name and
 * its hex digits are first brought to one 32-bit number, red in the highest byte and alpha in the
 * lowest, which fromBytes() then spreads to floats from 0 to 1.
 */
#include "engine/vec.h"

#include <array>
#include <utility>

namespace {

constexpr std::array<std::pair<std::string_view, uint32_t>, 14> names{{
    {"red", 0xff0000ff},
    {"green", 0x008000ff},
    {"blue", 0x0000ffff},
    {"white", 0xffffffff},
    {"black", 0x000000ff},
    {"yellow", 0xffff00ff},
    {"orange", 0xffa500ff},
    {"grey", 0x808080ff},
    {"gray", 0x808080ff},
    {"cyan", 0x00ffffff},
    {"magenta", 0xff00ffff},
    {"purple", 0x800080ff},
    {"brown", 0xa52a2aff},
    {"clear", 0x00000000},
}};

Color fromBytes(uint32_t rgba) {
  return {float(rgba >> 24) / 255, float(rgba >> 16 & 255) / 255, float(rgba >> 8 & 255) / 255,
          float(rgba & 255) / 255};
}

int digit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

}  // namespace

Rect Rect::around(std::span<const Vec2> points) {
  if (points.empty()) return {};
  // Starts from a real point, not from zero, or the origin would always be inside. (1, 5) and (4,
  // 2) give x 1, y 2, w 3, h 3.
  Vec2 low = points[0], high = low;
  for (Vec2 p : points) {
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool Color::parse(std::string_view text, Color& out) {
  // Names have to match exactly, in lower case; hex digits may have either case.
  if (text.empty() || text[0] != '#') {
    for (const auto& [name, rgba] : names)
      if (name == text) return out = fromBytes(rgba), true;
    return false;
  }
  text.remove_prefix(1);
  const bool shortForm = text.size() == 3 || text.size() == 4;
  if (!shortForm && text.size() != 6 && text.size() != 8) return false;
  uint32_t rgba = 0;
  for (char c : text) {
    const int value = digit(c);
    if (value < 0) return false;
    rgba = rgba << 4 | uint32_t(value);
    // The short form doubles each digit: "#f80" becomes ff8800.
    if (shortForm) rgba = rgba << 4 | uint32_t(value);
  }
  // Without alpha digits the colour is opaque, so ff8800 becomes ff8800ff.
  if (text.size() == 3 || text.size() == 6) rgba = rgba << 8 | 0xff;
  out = fromBytes(rgba);
  return true;
}
