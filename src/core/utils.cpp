#include "core/utils.h"

#include <iconv.h>

#include "engine/hotfix.h"
#include "engine/utf.h"

MEMBERS(utils, void, StringCutByBytes, getSizeDes, getColorFromString, isNumber, getSimple, getSimpleOrNum,
        getSimpleNumOrSymbol)

namespace {

constexpr std::u32string_view symbols =
    U"~`!%^&*(){[]}\\-_=|;:'<>,./?+\" 。？！，、；：“”‘’（）—…．《》〈〉·";

// The first digit of each script whose digits players can type.
bool isDigit(char32_t ch) {
  constexpr char32_t zeros[] = {U'0', U'０', U'٠', U'۰', U'०', U'০', U'๐'};
  return std::any_of(std::begin(zeros), std::end(zeros),
                     [ch](char32_t zero) { return ch >= zero && ch < zero + 10; });
}

template <class F>
std::string keep(const std::string& text, F wanted) {
  std::string kept;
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
    if (int(i) + (characters[i] > 127 ? 2 : 1) <= byteLength) continue;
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
  for (; size >= 1024; ++unit) {
    rest = size % 1024;
    size /= 1024;
  }
  const int hundredths = int(rest * 100 / 1024);
  return str(size, ".", hundredths / 10, hundredths % 10, std::string_view("BKMGTPE").substr(unit, 1));
}

Color utils::getColorFromString(const std::string& color) {
  HOTFIX_VALUE(color);
  Color parsed{0, 0, 0, 1};
  if (color.size() == 7) Color::parse(color, parsed);
  return parsed;
}

bool utils::isNumber(std::string_view target) {
  for (size_t byte = 0; byte < target.size();)
    if (!isDigit(Utf::next(target, byte))) return false;
  return !target.empty();
}

// Those of levels 1 and 2 of the national standard.
bool utils::simpleChineseRegex(char32_t ch) {
  static const iconv_t standard = iconv_open("GB2312", "UTF-32LE");
  char* in = reinterpret_cast<char*>(&ch);
  unsigned char encoded[4];
  char* out = reinterpret_cast<char*>(encoded);
  size_t left = sizeof ch, room = sizeof encoded;
  if (iconv(standard, &in, &left, &out, &room) == size_t(-1) || room != 2) return false;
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
