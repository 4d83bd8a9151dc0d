#pragma once

#include <array>
#include <functional>
#include <memory>

#include "engine/pixels.h"
#include "engine/vec.h"

enum class Tint : int;

// A picture in memory, and in a window on the graphics side too once it has been drawn.
// May be made on any thread; drawn and changed on the main thread.
class Texture {
 public:
  static std::shared_ptr<Texture> fromPng(std::string_view bytes);  // none, and a log entry, for no picture
  // Four bytes a pixel: red, green, blue, alpha; colours not multiplied by it.
  static std::shared_ptr<Texture> fromPixels(int width, int height, const void* rgba);
  // Transparent; can be written to, and drawn into by a camera.
  static std::shared_ptr<Texture> blank(int width, int height);
  explicit Texture(Pixels pixels);

  int width() const { return levels[0].width; }
  int height() const { return levels[0].height; }
  Vec2 size() const { return {float(width()), float(height())}; }

  // Replaces a part, such as a new character in the picture of a font. Rows follow without gaps unless told.
  void write(PixelArea where, const void* rgba, int bytesPerRow = 0);

  uint8_t alpha(int x, int y) const { return uint8_t(pixels().at(x, y) >> 24); }
  std::vector<uint8_t> rgba() const { return pixels().rgba(); }  // as fromPixels() takes it
  std::string png() const { return pixels().png(); }
  bool save(const std::string& file) const;  // as PNG; makes the folder

  // --- For those who draw ---

  // Level 0 is the picture itself; each further one is half as large, for pictures that are shown small.
  static constexpr int maxLevels = 6;
  int levelCount() const;
  const Pixels& pixels(int level = 0) const;  // made when they are asked for
  bool made(int level) const { return !levels[level].all.empty() && staleLevels[level].empty(); }
  // The same picture in grey or as a white shape. A part is made when it is asked for first.
  const std::shared_ptr<Texture>& tinted(Tint tint, PixelArea part);

  // What a renderer keeps of each level, and the part that it has yet to take over.
  struct OnDevice {
    std::shared_ptr<void> handle;
    PixelArea stale;
  };
  OnDevice& onDevice(int level) { return device[level]; }
  // After drawing into the texture: these are its pixels now, or they are fetched when somebody asks for
  // them.
  void replace(Pixels drawn);
  using Fetch = std::function<void(Texture& texture, Pixels& pixels)>;
  void drawnInto(Fetch fetch);

 private:
  // Another look of this picture; it is filled in squares, as they are needed.
  struct Twin {
    std::shared_ptr<Texture> texture;
    std::vector<bool> filled;
  };
  void changed(PixelArea where);
  void forgetTwins();
  void fill(Twin& twin, Tint tint, PixelArea part);

  mutable std::array<Pixels, maxLevels> levels;
  mutable std::array<PixelArea, maxLevels> staleLevels;
  mutable Fetch fetch;    // for pixels that are not here yet
  bool isTarget = false;  // changes each frame, so it has no smaller levels
  std::array<OnDevice, maxLevels> device;
  std::array<Twin, 2> twins;
};
