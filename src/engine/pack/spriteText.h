#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// One of the pictures that a sprite is laid together from: an emoji, a drawn part or a picture file, and how.
struct SpriteLayer {
  std::string what;
  std::map<std::string, std::string, std::less<>> values;

  bool has(std::string_view name) const { return values.contains(name); }
  // Up to `most` numbers, separated by commas; empty without that value.
  std::vector<float> numbers(std::string_view name, size_t most) const;
};

// A line of a *.spriteatlas: "close, cancel = disc color=red + cross size=40,40".
struct SpriteText {
  std::vector<std::string> names;
  std::vector<SpriteLayer> layers;
  SpriteLayer whole;  // what belongs to the sprite and not to a layer: border, pivot, show, canvas, trim
  std::string text;
  int line = 0;
};

// Throws for the first line that makes no sense, with its number.
std::vector<SpriteText> readSprites(std::string_view text);
