/*
 * Turns the text of a sprite atlas into SpriteText records, and their values into numbers on
 * demand. readSprites joins continued lines and hands each finished one to readLine, which splits
 * the names from the layers and gives the words behind a picture to addWord. Values stay text
 * until numbers() or places() parses them, so a malformed number throws there, without the line
 * number that readSprites puts before its own errors.
 */
#include "engine/pack/spriteText.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <utility>

#include "engine/class.h"
#include "engine/utf.h"

namespace {

constexpr std::array wholeValues{"border", "pivot", "show", "canvas", "trim"};

// Words are separated by blanks; quotes keep a text with blanks together.
std::vector<std::string> words(std::string_view text) {
  // Quotes are dropped and may open inside a word: text='a b' becomes the one word text=a b. A
  // pair with nothing between still makes an empty word.
  std::vector<std::string> all;
  bool open = false, quoted = false;
  for (char c : text) {
    if (c == '\'') quoted = !quoted;
    if (c == ' ' && !quoted) {
      open = false;
      continue;
    }
    if (!open) all.emplace_back();
    open = true;
    if (c != '\'') all.back() += c;
  }
  if (quoted) throw std::invalid_argument("a quote is left open");
  return all;
}

// A word without = is kept with an empty value, so that has() finds it. Other values go to the
// last layer, so one must exist already; readLine sees to that.
void addWord(SpriteText& sprite, const std::string& word) {
  const size_t equals = word.find('=');
  const std::string name = word.substr(0, equals), value = equals == word.npos ? "" : word.substr(equals + 1);
  const bool whole = std::find(wholeValues.begin(), wholeValues.end(), name) != wholeValues.end();
  (whole ? sprite.whole : sprite.layers.back()).values[name] = value;
}

SpriteText readLine(std::string_view line) {
  const size_t equals = line.find('=');
  if (equals == line.npos || equals == 0)
    throw std::invalid_argument("a sprite is written as: name = picture");
  SpriteText sprite;
  sprite.text = line;
  for (std::string_view names = line.substr(0, equals); !names.empty();) {
    const size_t comma = std::min(names.find(','), names.size());
    sprite.names.emplace_back(Utf::trimmed(names.substr(0, comma)));
    names.remove_prefix(std::min(comma + 1, names.size()));
  }
  // In "disc color=red + cross", disc opens a layer, color=red goes to it, and + lets cross open
  // the next. "like" counts only where a picture is expected, and marks the one that follows.
  bool begins = true, like = false;
  for (const std::string& word : words(line.substr(equals + 1))) {
    if (word == "+")
      begins = true;
    else if (begins && word == "like")
      like = true;
    else if (std::exchange(begins, false))
      sprite.layers.push_back({word, {}, std::exchange(like, false)});
    else
      addWord(sprite, word);
  }
  // Still set when nothing follows the = or the last +, or only "like" does.
  if (begins) throw std::invalid_argument("a picture is missing");
  return sprite;
}

// Tries one number, then two, and so on, and returns the first count that readNumbers accepts.
// `most` can't exceed 4, the room in n.
std::vector<float> numbersOf(std::string_view name, std::string text, size_t most) {
  std::replace(text.begin(), text.end(), ',', ' ');
  double n[4];
  for (size_t count = 1; count <= most; ++count)
    if (readNumbers(text, n, count)) return {n, n + count};
  throw std::invalid_argument(str(name, "=", text, " must be up to ", most, " numbers"));
}

}  // namespace

std::vector<float> SpriteLayer::numbers(std::string_view name, size_t most) const {
  const auto found = values.find(name);
  return found == values.end() ? std::vector<float>{} : numbersOf(name, found->second, most);
}

std::vector<Vec2> SpriteLayer::places() const {
  const auto found = values.find("at");
  // Without "at" the picture stands once, in the middle.
  if (found == values.end()) return {Vec2{}};
  std::vector<Vec2> all;
  for (const std::string& place : listPieces(found->second)) {
    const auto numbers = numbersOf("at", place, 2);
    // A single number serves for both axes: "5" gives 5,5.
    all.push_back({numbers[0], numbers.back()});
  }
  return all;
}

std::vector<SpriteText> readSprites(std::string_view text) {
  std::vector<SpriteText> all;
  std::string line;
  int number = 0, begun = 0;
  const auto finish = [&] {
    if (line.empty()) return;
    try {
      all.push_back(readLine(std::exchange(line, "")));
    } catch (const std::exception& problem) {
      throw std::invalid_argument(str(begun, ": ", problem.what()));
    }
    all.back().line = begun;
  };
  while (!text.empty()) {
    const size_t end = std::min(text.find('\n'), text.size());
    const std::string_view whole = text.substr(0, end), part = Utf::trimmed(whole);
    text.remove_prefix(std::min(end + 1, text.size()));
    ++number;
    // Skipped before the test for a new sprite, so a comment between a line and its continuation
    // doesn't part them.
    if (part.empty() || part[0] == '#') continue;
    if (whole[0] != ' ') finish(), begun = number;
    line += str(line.empty() ? "" : " ", part);
  }
  // No further line comes to finish the last sprite.
  finish();
  return all;
}
