#include "engine/typeset.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "engine/font.h"

namespace {

bool isBlank(char32_t sign) {
  return sign == ' ' || sign == '\t' || sign == '\n';
}

// Letters and digits of alphabets stay together; Chinese may be broken anywhere.
bool formsWords(char32_t sign) {
  return sign > ' ' && sign < 0x2000;
}

// Marks that close something stay with what is before them, those that open something with what follows.
bool closes(char32_t sign) {
  return std::u32string_view(U"。，、；：？！）》」』】”’…—％)?!,.;:").find(sign) !=
         std::u32string_view::npos;
}
bool opens(char32_t sign) {
  return std::u32string_view(U"（《「『【“‘(").find(sign) != std::u32string_view::npos;
}

bool isDigit(char32_t sign) {
  return sign >= '0' && sign <= '9';
}
bool isChinese(char32_t sign) {
  return sign >= 0x3400 && !closes(sign) && !opens(sign);
}

}  // namespace

Typeset::Typeset(StyledText given, const TypesetRules& rules) : text(std::move(given)), rules(rules) {
  const auto& letters = text.letters;
  x.resize(letters.size());
  for (size_t begin = 0;;) {
    const size_t end = lineEnd(begin);
    addLine(begin, end);
    if (end == letters.size() && (end == begin || letters[end - 1].sign != '\n')) return;
    begin = end;
  }
}

const Font& Typeset::fontOf(const Letter& letter) const {
  return rules.font ? *rules.font : *Font::standard(styleOf(letter).bold);
}

float Typeset::advanceOf(const Letter& letter) const {
  return fontOf(letter).advance(letter.sign) * styleOf(letter).size;
}

bool Typeset::breaksBefore(size_t letter) const {
  const char32_t before = text.letters[letter - 1].sign, after = text.letters[letter].sign;
  // A number stays with the word before it, which mostly has two signs: "加快5%".
  const char32_t next = letter + 1 < text.letters.size() ? text.letters[letter + 1].sign : 0;
  if (isChinese(before) && (isDigit(after) || (isChinese(after) && isDigit(next)))) return false;
  return !isBlank(after) && !closes(after) && !opens(before) && !(formsWords(before) && formsWords(after));
}

// The last line has more than one sign, if the others can spare one.
bool Typeset::leavesOne(size_t letter) const {
  const auto& letters = text.letters;
  size_t end = letter + 1;
  while (end < letters.size() && closes(letters[end].sign)) ++end;
  return isChinese(letters[letter].sign) && (end == letters.size() || letters[end].sign == '\n');
}

size_t Typeset::lineEnd(size_t begin) const {
  const auto& letters = text.letters;
  // A hair more than the box, so that a text fits into its own preferred width.
  const float width = rules.width + 0.01f;
  float pen = 0;
  for (size_t i = begin, lastBreak = begin, before = begin; i < letters.size(); ++i) {
    if (letters[i].sign == '\n') return i + 1;
    if (i > begin && breaksBefore(i)) before = std::exchange(lastBreak, i);
    pen += advanceOf(letters[i]);
    if (rules.width > 0 && pen > width && i > begin && !isBlank(letters[i].sign)) {
      if (before > begin && leavesOne(lastBreak)) return before;
      return lastBreak > begin ? lastBreak : i;
    }
  }
  return letters.size();
}

void Typeset::addLine(size_t begin, size_t end) {
  const auto& letters = text.letters;
  float pen = 0, width = 0, largest = 0;
  for (size_t i = begin; i < end; ++i) {
    x[i] = pen;
    pen += advanceOf(letters[i]);
    if (!isBlank(letters[i].sign)) width = pen;
    largest = std::max(largest, styleOf(letters[i]).size);
  }
  if (begin == end) largest = text.styles[begin ? size_t(letters[begin - 1].style) : 0].size;

  const float height = largest * Font::lineHeight;
  const float top =
      lines.empty() ? 0 : lines.back().top - (lines.back().top - lines.back().bottom) * rules.lineSpacing;
  const int unit = begin == 0 ? 0 : begin < letters.size() ? letters[begin].unit : text.units;
  lines.push_back({begin, end, unit, width, top, top - height / 2 - largest * Font::middle, top - height});
  size = {std::max(size.x, width), height - top};
}

void Typeset::dropLine() {
  lines.pop_back();
  size.y = lines.empty() ? 0 : -lines.back().bottom;
}
