/*
 * Measures, formats and filters short texts, for C++ callers and for scripts. The filters share
 * one loop, keep(), which decodes UTF-8 character by character and copies those that a predicate
 * accepts; the predicates combine a test for Chinese characters, one for digits of many scripts
 * and a list of symbols. The functions hold no state between calls except the converter that
 * simpleChineseRegex() opens once.
 */
#include "core/utils.h"

#include <iconv.h>

#include <algorithm>
#include <charconv>

#include "core/parse.h"
#include "engine/hotfix.h"
#include "engine/utf.h"

// A character is a text to scripts.
template <>
struct Convert<char32_t> {
  static Value to(char32_t ch) {
    std::string text;
    Utf::append(text, ch);
    return {text};
  }
  static char32_t from(const Value& value) {
    const std::string text = value.text();
    size_t byte = 0;
    // Scripts may hand over a longer text, of which the first character counts; an empty one
    // becomes 0.
    return text.empty() ? 0 : Utf::next(text, byte);
  }
};

MEMBERS(utils, void, StringCutByBytes, getSizeDes, getColorFromString, isNumber, getSimple, getSimpleOrNum,
        getSimpleNumOrSymbol, simpleChineseRegex)

namespace {

constexpr std::u32string_view symbols =
    U"~`!%^&*(){[]}\\-_=|;:'<>,./?+\" 。？！，、；：“”‘’（）—…．《》〈〉·";

// The zeros of all scripts that have decimal digits; the other nine follow each.
constexpr char32_t zeros[] = {0x0030, 0x0660, 0x06F0, 0x07C0, 0x0966, 0x09E6, 0x0A66, 0x0AE6, 0x0B66, 0x0BE6,
                              0x0C66, 0x0CE6, 0x0D66, 0x0DE6, 0x0E50, 0x0ED0, 0x0F20, 0x1040, 0x1090, 0x17E0,
                              0x1810, 0x1946, 0x19D0, 0x1A80, 0x1A90, 0x1B50, 0x1BB0, 0x1C40, 0x1C50, 0xA620,
                              0xA8D0, 0xA900, 0xA9D0, 0xA9F0, 0xAA50, 0xABF0, 0xFF10};

// Takes the last zero that is not above the character and checks the distance: '5' is 0x35, the
// zero before it 0x30, so 5 is below 10. The binary search needs the zeros in ascending order.
bool isDigit(char32_t ch) {
  const auto above = std::upper_bound(std::begin(zeros), std::end(zeros), ch);
  return above != std::begin(zeros) && ch - above[-1] < 10;
}

template <class F>
std::string keep(const std::string& text, F wanted) {
  std::string kept;
  // Utf::next() moves byte on to the next character, so the loop has no step of its own.
  for (size_t byte = 0; byte < text.size();)
    if (const char32_t ch = Utf::next(text, byte); wanted(ch)) Utf::append(kept, ch);
  return kept;
}

}  // namespace

std::string utils::StringCutByBytes(const std::string& source, int byteLength) {
  HOTFIX_VALUE(source, byteLength);
  if (int(source.size()) <= byteLength) return source;
  const std::u16string characters = Utf::to16(source);
  for (size_t i = 0; i < characters.size(); ++i) {
    // The index counts each earlier character as one, and just the current one as two when it is
    // not ASCII. "中文" has 6 bytes but passes a limit of 3, as 1 + 2 still fits, and comes back
    // whole.
    if (int(i) + (characters[i] > 127 ? 2 : 1) <= byteLength) continue;
    // One more character is given up for the dots: "abcdefgh" with limit 5 stops at index 5 and
    // becomes "abcd...".
    return Utf::from16(characters.substr(0, i >= 2 ? i - 1 : i)) + "...";
  }
  return source;
}

std::string utils::getSizeDes(int64_t size) {
  HOTFIX_VALUE(size);
  if (size < 1) return "";
  if (size < 1024) return str(size, "B");
  int64_t rest = 0;
  size_t unit = 0;
  // Only the remainder of the last division counts for the decimals. 1536 leaves size 1 and rest
  // 512, so hundredths is 50 and the text "1.50K". They are cut, not rounded, and so stay below
  // 100.
  for (; size >= 1024; ++unit) {
    rest = size % 1024;
    size /= 1024;
  }
  const int hundredths = int(rest * 100 / 1024);
  return str(size, ".", hundredths / 10, hundredths % 10, std::string_view("BKMGTPE").substr(unit, 1));
}

Color utils::getColorFromString(const std::string& color) {
  HOTFIX_VALUE(color);
  uint32_t rgb = 0;
  if (!color.empty()) {
    // The first character is dropped whatever it is, "#" or not.
    const std::string digits = trimmed(std::string_view(color).substr(1));
    const char* end = digits.data() + digits.size();
    // Digits that are followed by anything else give black. A number too large for 32 bits does so
    // as well, since from_chars then leaves rgb at 0.
    if (std::from_chars(digits.data(), end, rgb, 16).ptr != end) rgb = 0;
  }
  const auto part = [rgb](int shift) { return float(rgb >> shift & 255) / 255; };
  return {part(16), part(8), part(0), 1};
}

bool utils::isNumber(std::string_view target) {
  HOTFIX_VALUE(target);
  // One line break at the end is forgiven, so "12\n" is a number, but "\n" alone is not.
  if (target.ends_with('\n')) target.remove_suffix(1);
  for (size_t byte = 0; byte < target.size();)
    if (!isDigit(Utf::next(target, byte))) return false;
  return !target.empty();
}

// Those of levels 1 and 2 of the national standard.
bool utils::simpleChineseRegex(char32_t ch) {
  HOTFIX_VALUE(ch);
  static const iconv_t standard = iconv_open("GB2312", "UTF-32LE");
  char* in = reinterpret_cast<char*>(&ch);
  unsigned char encoded[4];
  char* out = reinterpret_cast<char*>(encoded);
  size_t left = sizeof ch, room = sizeof encoded;
  if (iconv(standard, &in, &left, &out, &room) == size_t(-1) || room != 2) return false;
  // Punctuation takes two bytes in GB2312 as well, but its first byte is below 0xB0.
  return encoded[0] >= 0xB0 && encoded[0] <= 0xF7 && encoded[1] >= 0xA1 && encoded[1] <= 0xFE;
}

std::string utils::getSimple(const std::string& res) {
  HOTFIX_VALUE(res);
  return keep(res, &simpleChineseRegex);
}

std::string utils::getSimpleOrNum(const std::string& res) {
  HOTFIX_VALUE(res);
  return keep(res, [](char32_t ch) { return simpleChineseRegex(ch) || isDigit(ch); });
}

std::string utils::getSimpleNumOrSymbol(const std::string& res) {
  HOTFIX_VALUE(res);
  return keep(res, [](char32_t ch) {
    return simpleChineseRegex(ch) || isDigit(ch) || symbols.find(ch) != symbols.npos;
  });
}
