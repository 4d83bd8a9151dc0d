#pragma once

#include <vector>

#include "engine/markup.h"

class Font;

struct TypesetRules {
  const Font* font = nullptr;  // none for the standard ones
  float width = 0;             // lines are broken there; 0 for never
  float lineSpacing = 1;
};

// A text in lines, with the place of each letter. The block begins at the top, at y = 0.
class Typeset {
 public:
  struct Line {
    size_t begin, end;  // among the letters, a line end included
    int unit;           // of its first letter in the text, in UTF-16 units
    float width;        // without blanks at its end
    float top, baseline, bottom;
  };
  StyledText text;
  std::vector<float> x;  // of each letter, from the start of its line
  std::vector<Line> lines;
  Vec2 size;

  Typeset() = default;
  Typeset(StyledText text, const TypesetRules& rules);

  const Font& fontOf(const Letter& letter) const;
  const TextStyle& styleOf(const Letter& letter) const { return text.styles[size_t(letter.style)]; }
  float right(size_t letter) const { return x[letter] + advanceOf(text.letters[letter]); }
  void dropLine();

 private:
  float advanceOf(const Letter& letter) const;
  bool breaksBefore(size_t letter) const;
  bool leavesOne(size_t letter) const;
  size_t lineEnd(size_t begin) const;
  void addLine(size_t begin, size_t end);

  TypesetRules rules;
};
