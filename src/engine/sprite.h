#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/vec.h"

class Texture;

// One picture of an atlas, or a whole picture file.
struct SpriteData {
  std::string name;
  std::shared_ptr<Texture> texture;
  Rect area;  // in the texture, in pixels from the top left; an atlas leaves 4 pixels between its sprites
  Vec2 size;  // natural size in interface units; a world unit is 100 of them
  Vec2 pivot{0.5f, 0.5f};
  float left = 0, bottom = 0, right = 0,
        top = 0;              // borders that keep their size when the picture is stretched
  std::vector<Vec2> outline;  // polygon around what is visible, from the pivot, in interface units
};

// A plain value; none where no picture was found. Equal when it is the same picture.
class Sprite {
 public:
  Sprite() = default;
  explicit Sprite(std::shared_ptr<const SpriteData> data) : data(std::move(data)) {}
  // A whole texture at its natural size.
  explicit Sprite(std::shared_ptr<Texture> texture);
  explicit operator bool() const { return bool(data); }
  const SpriteData* operator->() const { return data.get(); }
  const SpriteData& operator*() const { return *data; }
  bool operator==(const Sprite&) const = default;

 private:
  std::shared_ptr<const SpriteData> data;
};

// In templates a sprite is given by its address.
class Source;
template <class T, class>
struct Read;
template <>
struct Read<Sprite, void> {
  static void into(Sprite& out, const Source& source);
};

// The sprite's outline, worked out from the picture where the sprite brings none. Empty when nothing is
// visible.
std::vector<Vec2> outlineOf(const SpriteData& sprite);
// Whether the picture is visible at a place, given as in `outline`.
bool visibleAt(const SpriteData& sprite, Vec2 place);
