#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/vec.h"

struct SpriteText;

// One of the pictures that a sprite is laid together from, and how: an emoji, a drawn part, a picture file or
// another sprite.
struct SpriteLayer {
  std::string what;
  std::map<std::string, std::string, std::less<>> values;
  bool like = false;                         // `what` names a sprite
  std::shared_ptr<const SpriteText> sprite;  // that one, once it has been found

  bool has(std::string_view name) const { return values.contains(name); }
  // Up to `most` numbers, separated by commas; empty without that value.
  std::vector<float> numbers(std::string_view name, size_t most) const;
  // Where the picture stands, from the middle: once or more often, "at=0,10;-40,0".
  std::vector<Vec2> places() const;
};

// A line of a *.spriteatlas: "close, cancel = disc color=red + cross size=40,40". Lines that begin with a
// blank go on with the one before.
struct SpriteText {
  std::vector<std::string> names;
  std::vector<SpriteLayer> layers;
  SpriteLayer whole;  // what belongs to the sprite and not to a layer: border, pivot, show, canvas, trim
  std::string text;
  int line = 0;
};

// Throws for the first line that makes no sense, with its number.
std::vector<SpriteText> readSprites(std::string_view text);
