/*
 * Reads and writes UTF-8 one character at a time and converts it to and from UTF-16. Counting,
 * finding a unit's byte and to16() all step through the text with next(), so they agree on its
 * characters even where it is broken.
 */
#include "engine/utf.h"

// byte must be below the size of the text. It always moves on by at least one, so loops end on
// broken text, too; the following bytes are taken only when the whole character is valid.
char32_t Utf::next(std::string_view text, size_t& byte) {
  const auto first = static_cast<unsigned char>(text[byte++]);
  if (first < 0x80) return first;
  const int more = first >= 0xf0 && first < 0xf5 ? 3 : first >= 0xe0 ? 2 : 1;
  if (first < 0xc2 || first >= 0xf5) return 0xfffd;
  // The more bytes follow, the fewer bits the first one carries. 0xc3 0xa9 gives 3, then 3 << 6 |
  // 0x29 = 0xe9.
  char32_t character = first & (0x3f >> more);
  size_t at = byte;
  for (int i = 0; i < more; ++i) {
    if (at == text.size() || (text[at] & 0xc0) != 0x80) return 0xfffd;
    character = character << 6 | (text[at++] & 0x3f);
  }
  // The least character for each number of following bytes; a smaller one was written longer than
  // needed and is refused, as are halves of UTF-16 pairs.
  constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};
  if (character < least[more] || character > 0x10ffff || (character >= 0xd800 && character < 0xe000))
    return 0xfffd;
  byte = at;
  return character;
}

void Utf::append(std::string& text, char32_t c) {
  const auto following = [&](int shift) { text += char(0x80 | (c >> shift & 0x3f)); };
  if (c < 0x80) {
    text += char(c);
  } else if (c < 0x800) {
    text += char(0xc0 | c >> 6);
    following(0);
  } else if (c < 0x10000) {
    text += char(0xe0 | c >> 12);
    following(6), following(0);
  } else {
    text += char(0xf0 | c >> 18);
    following(12), following(6), following(0);
  }
}

std::string_view Utf::trimmed(std::string_view text) {
  constexpr auto blanks = " \t\r\n\v\f";
  const size_t first = text.find_first_not_of(blanks);
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

int Utf::length(std::string_view text) {
  return unitOf(text, text.size());
}

size_t Utf::byteOf(std::string_view text, int unit) {
  size_t byte = 0;
  while (byte < text.size()) {
    size_t after = byte;
    unit -= units(next(text, after));
    // In "a😀b" unit 2 is the second half of the emoji, so the answer is byte 1, where the emoji
    // begins.
    if (unit < 0) break;
    byte = after;
  }
  return byte;
}

int Utf::unitOf(std::string_view text, size_t end) {
  int count = 0;
  for (size_t byte = 0; byte < end && byte < text.size();) count += units(next(text, byte));
  return count;
}

std::u16string Utf::to16(std::string_view text) {
  std::u16string out;
  for (size_t byte = 0; byte < text.size();) {
    const char32_t character = next(text, byte);
    // 0xd7c0 is 0xd800 less the 0x10000 to be taken off, shifted by 10. U+1F600 becomes 0xd83d
    // 0xde00.
    if (character > 0xffff) out += char16_t(0xd7c0 + (character >> 10));
    out += char16_t(character > 0xffff ? 0xdc00 | (character & 0x3ff) : character);
  }
  return out;
}

std::string Utf::from16(std::u16string_view units) {
  std::string out;
  for (size_t i = 0; i < units.size(); ++i) {
    char32_t character = units[i];
    const bool pair = character >= 0xd800 && character < 0xdc00 && i + 1 < units.size() &&
                      units[i + 1] >= 0xdc00 && units[i + 1] < 0xe000;
    if (pair)
      character = 0x10000 + ((character & 0x3ff) << 10 | (units[++i] & 0x3ff));
    else if (character >= 0xd800 && character < 0xe000)
      continue;  // half a character
    append(out, character);
  }
  return out;
}
