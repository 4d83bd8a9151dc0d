#pragma once

#include <string_view>

#include "engine/glyphPages.h"

// A character by its number, or a joined sequence of emoji by a number of its own.
using Sign = char32_t;
Sign nextSign(std::string_view text, size_t& byte);

// Small pictures in the middle of a text.
namespace EmojiFont {

constexpr float width = 1.15f;  // in font sizes
bool has(Sign sign);
const Glyph& glyph(Sign sign, int pixels);

}  // namespace EmojiFont
