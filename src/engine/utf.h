#pragma once

#include <string>
#include <string_view>

// Texts are UTF-8; the game's rules count their characters in UTF-16 units.
namespace Utf {

// The character at a byte, which is moved behind it; U+FFFD for what is no UTF-8.
char32_t next(std::string_view text, size_t& byte);
void append(std::string& text, char32_t character);
std::string_view trimmed(std::string_view text);  // without blanks and line ends around it

inline int units(char32_t character) {
  return character > 0xffff ? 2 : 1;
}
int length(std::string_view text);
std::u16string to16(std::string_view text);
std::string from16(std::u16string_view units);
// Where a unit begins; the end for those beyond. Never inside a character.
size_t byteOf(std::string_view text, int unit);
int unitOf(std::string_view text, size_t byte);
inline std::string_view part(std::string_view text, int from, int to) {
  const size_t start = byteOf(text, from);
  return text.substr(start, byteOf(text, to) - start);
}

}  // namespace Utf
