/*
 * Splits a text into letters, each with the number of its style and its place in the text. The
 * reader goes through the bytes once; at a "<" it tries to take a tag, which either adds a style
 * made from the present one or goes back to the one before. A tag it can't take is read as letters
 * like the rest. Places are counted in UTF-16 units over tags and carriage returns too, so they
 * fit the text as given.
 */
#include "engine/markup.h"

#include <algorithm>
#include <charconv>

#include "engine/utf.h"

namespace {

struct Tag {
  std::string_view name, value;
  bool ends = false;
};

// "<name>", "<name=value>" or "</name>" at the beginning of the text; no name when there is no such tag.
Tag tagAt(std::string_view text, size_t& length) {
  const size_t close = text.find('>');
  // A ">" more than 40 bytes on doesn't count, so a lone "<" in prose stays text.
  if (close == text.npos || close > 40) return {};
  length = close + 1;
  std::string_view inner = text.substr(1, close - 1);
  Tag tag;
  tag.ends = inner.starts_with('/');
  inner.remove_prefix(tag.ends);
  // Without "=" this is the whole length and the value is empty; "size=40" gives 4, so name "size"
  // and value "40".
  const size_t equals = std::min(inner.find('='), inner.size());
  tag.name = inner.substr(0, equals);
  tag.value = inner.substr(std::min(equals + 1, inner.size()));
  if (tag.value.size() > 1 && tag.value.front() == '"' && tag.value.back() == '"')
    tag.value = tag.value.substr(1, tag.value.size() - 2);
  return tag;
}

// False for a tag that is none of ours.
bool apply(const Tag& tag, TextStyle& style) {
  if (tag.name == "b") return style.bold = true;
  if (tag.name == "i") return style.italic = true;
  if (tag.name == "color") return style.ownColor = Color::parse(tag.value, style.color);
  if (tag.name != "size") return false;
  const char* end = tag.value.data() + tag.value.size();
  float size = 0;
  // The whole value has to be a number, so "40px" is refused; the negated test refuses NaN too.
  if (std::from_chars(tag.value.data(), end, size).ptr != end || !(size > 0)) return false;
  style.size = std::min(size, 1000.0f);
  return true;
}

class Reader {
 public:
  Reader(std::string_view text, const TextStyle& plain) : text(text) { read.styles.push_back(plain); }

  StyledText run(bool markup) {
    while (byte < text.size()) {
      if (markup && text[byte] == '<' && takeTag()) continue;
      const size_t start = byte;
      const char32_t sign = Utf::next(text, byte);
      if (sign != '\r') read.letters.push_back({sign, read.units, style});
      read.units += Utf::length(text.substr(start, byte - start));
    }
    return std::move(read);
  }

 private:
  bool takeTag() {
    size_t length = 0;
    const Tag tag = tagAt(text.substr(byte), length);
    if (!(tag.ends ? close(tag) : open(tag))) return false;
    read.units += Utf::length(text.substr(byte, length));
    byte += length;
    return true;
  }

  bool open(const Tag& tag) {
    // A copy, so a refused tag leaves no trace, while nested tags add up.
    TextStyle next = read.styles[size_t(style)];
    if (!apply(tag, next)) return false;
    around.push_back({tag.name, style});
    style = int(read.styles.size());
    read.styles.push_back(next);
    return true;
  }

  bool close(const Tag& tag) {
    // Just the innermost tag can end: with b and then i open, an end of b stays as letters.
    if (around.empty() || around.back().name != tag.name) return false;
    style = around.back().style;
    around.pop_back();
    return true;
  }

  struct Opened {
    std::string_view name;
    int style;  // before it
  };

  std::string_view text;
  size_t byte = 0;
  int style = 0;
  std::vector<Opened> around;
  StyledText read;
};

}  // namespace

// Nothing between "<" and ">" is a tag of ours with a character more, which can't be seen.
std::string withoutTags(std::string text) {
  constexpr std::string_view unseen = "\u200b";
  for (size_t at = 0; (at = text.find('<', at)) != text.npos; at += 1 + unseen.size())
    text.insert(at + 1, unseen);
  return text;
}

StyledText readMarkup(std::string_view text, const TextStyle& plain, bool markup) {
  return Reader(text, plain).run(markup);
}
