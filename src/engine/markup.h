#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/vec.h"

// How characters look that lie between tags.
struct TextStyle {
  float size = 30;
  bool bold = false, italic = false;
  bool ownColor = false;  // else the text's
  Color color;
};

// What stands in a text: characters, blanks and line ends, without the tags.
struct Letter {
  char32_t sign;
  int unit;   // where it begins in the text, in UTF-16 units
  int style;  // in StyledText::styles
};

struct StyledText {
  std::vector<TextStyle> styles;
  std::vector<Letter> letters;
  int units = 0;  // of the whole text, tags included
};

// Understands <color=#ff0000> (or a name), <size=40>, <b> and <i>, each with its end; other tags are text.
StyledText readMarkup(std::string_view text, const TextStyle& plain, bool markup);

// What a player has written, for a text with tags: his own are shown as they stand.
std::string withoutTags(std::string text);
