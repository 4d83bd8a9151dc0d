#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/class.h"

// Small things with texts that many windows need. Characters are UTF-16 units.
struct utils {
  // Cuts a text that is too long for its place and puts "..." behind it. The limit compares with a
  // character's place, Chinese ones counting one more.
  static std::string StringCutByBytes(const std::string& source, int byteLength);
  static std::string getSizeDes(int64_t size);                      // "1.50K"; empty below one byte
  static Color getColorFromString(const std::string& color);        // "#FF8000"; black for anything else
  static bool isNumber(std::string_view target);                    // digits only, full-width ones too
  static bool simpleChineseRegex(char32_t ch);                      // a simplified Chinese character
  static std::string getSimple(const std::string& res);             // the Chinese characters of an input
  static std::string getSimpleOrNum(const std::string& res);        // with digits
  static std::string getSimpleNumOrSymbol(const std::string& res);  // with punctuation, too
  static void members(Class&);
};
