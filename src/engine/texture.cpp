/*
 * Keeps a picture together with smaller levels and tinted copies, and marks what is out of date
 * instead of redoing it at once. A change to level 0 marks the part that the device and level 1
 * have to take over, and forgets the tinted squares. pixels() then brings a level up to date
 * through the ones above it, and tinted() refills the squares asked for. Pixels that are still
 * elsewhere wait in `fetch`, which runs when they are first needed.
 */
#include "engine/texture.h"

#include <utility>

#include "engine/app.h"
#include "engine/files.h"
#include "engine/lanes.h"
#include "engine/log.h"
#include "engine/painter.h"

namespace {

constexpr int cell = 64;  // tinted looks are made in squares of this many pixels

int cells(int pixels) {
  // Rounds up: 65 pixels need 2 squares.
  return (pixels + cell - 1) / cell;
}

uint32_t grey(uint32_t pixel) {
  // Red is the lowest byte. The weights add up to 256, so white stays 255 after the shift.
  const uint32_t light = ((pixel & 255) * 77 + (pixel >> 8 & 255) * 150 + (pixel >> 16 & 255) * 29) >> 8;
  return light * 0x010101u | (pixel & 0xff000000u);
}

uint32_t shape(uint32_t pixel) {
  return (pixel >> 24) * 0x01010101u;
}

}  // namespace

Texture::Texture(Pixels pixels) {
  levels[0] = std::move(pixels);
  changed(levels[0].area());
}

// Without a window hardly a picture is ever looked at, so it is read when somebody asks for its pixels.
std::shared_ptr<Texture> Texture::fromPng(std::string_view bytes) {
  try {
    // The size is enough for a texture whose pixels come later. An empty size, which a run with a
    // window gets too, leads to reading the whole picture now.
    const PixelArea size = App::headless() ? Pixels::sizeOf(bytes) : PixelArea();
    if (size.empty()) return std::make_shared<Texture>(Pixels::fromPng(bytes));
    Pixels later;
    later.width = size.width, later.height = size.height;
    auto texture = std::make_shared<Texture>(std::move(later));
    // Takes a copy of the bytes, since the view may be gone by the time they are read.
    texture->fetch = [bytes = std::string(bytes)](Texture&, Pixels& pixels) {
      pixels = Pixels::fromPng(bytes);
    };
    return texture;
  } catch (const std::invalid_argument& problem) {
    Log::error("this is no picture: ", problem.what());
    return nullptr;
  }
}

std::shared_ptr<Texture> Texture::fromPixels(int width, int height, const void* rgba) {
  Pixels pixels(width, height);
  pixels.write(pixels.area(), rgba, width * 4);
  return std::make_shared<Texture>(std::move(pixels));
}

std::shared_ptr<Texture> Texture::blank(int width, int height) {
  return std::make_shared<Texture>(Pixels(width, height));
}

bool Texture::save(const std::string& file) const {
  try {
    const Path path = file;
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path());
    writeFile(path, png(), 0644);
    return true;
  } catch (const std::exception& problem) {
    Log::error("the picture was not written: ", problem.what());
    return false;
  }
}

void Texture::write(PixelArea where, const void* rgba, int bytesPerRow) {
  // Brings in pixels that are still to be fetched. Otherwise a later fetch would overwrite what is
  // written here.
  pixels();
  levels[0].write(where, rgba, bytesPerRow ? bytesPerRow : where.width * 4);
  changed(where & levels[0].area());
}

void Texture::changed(PixelArea where) {
  if (where.empty()) return;
  device[0].stale = device[0].stale | where;
  // Marks just the next level; pixels() passes the mark on as it remakes each one.
  staleLevels[1] = staleLevels[1] | where;
  forgetTwins();
}

void Texture::forgetTwins() {
  // The twin's texture stays, and its squares are filled again when they are asked for.
  for (Twin& twin : twins) twin.filled.assign(twin.filled.size(), false);
}

void Texture::replace(Pixels drawn) {
  levels[0] = std::move(drawn);
  changed(levels[0].area());
  isTarget = true;
}

// Marks nothing as stale for the device: the drawing is already there, and the older pixels in
// memory must not be put over it.
void Texture::drawnInto(Fetch from) {
  fetch = std::move(from);
  isTarget = true;
  forgetTwins();
}

// --- Levels ---

int Texture::levelCount() const {
  int count = 1;
  if (isTarget) return count;
  // Halves the shorter side while it is at least 16: 256 by 64 counts 64, 32 and 16, which makes 4
  // levels with the picture itself.
  for (int side = std::min(width(), height()); side >= 16 && count < maxLevels; side /= 2) ++count;
  return count;
}

const Pixels& Texture::pixels(int level) const {
  auto* self = const_cast<Texture*>(this);
  if (level == 0) {
    // Emptied before the call, so it runs once, and a fetch that asks this texture for its pixels
    // doesn't start itself again.
    if (const Fetch missing = std::exchange(fetch, nullptr)) missing(*self, levels[0]);
    return levels[0];
  }
  const Pixels& larger = pixels(level - 1);
  if (staleLevels[level].empty()) return levels[level];
  if (levels[level].all.empty()) levels[level] = Pixels(larger.width / 2, larger.height / 2);
  // shrink() tells which part of the smaller level it has redone; that part is then stale for the
  // device and for the level below.
  const PixelArea done = shrink(larger, levels[level], std::exchange(staleLevels[level], {}));
  self->device[level].stale = device[level].stale | done;
  if (level + 1 < maxLevels) staleLevels[level + 1] = staleLevels[level + 1] | done;
  return levels[level];
}

// --- Other looks ---

const std::shared_ptr<Texture>& Texture::tinted(Tint tint, PixelArea part) {
  Twin& twin = twins[tint == Tint::Grey ? 0 : 1];
  if (!twin.texture) {
    twin.texture = blank(width(), height());
    twin.filled.resize(size_t(cells(width())) * cells(height()));
  }
  // Cut to the picture, which keeps the square numbers in fill() within `filled`.
  fill(twin, tint, part & levels[0].area());
  return twin.texture;
}

void Texture::fill(Twin& twin, Tint tint, PixelArea part) {
  // Visits the squares that the part touches: x = 60 with a width of 10 reaches columns 0 and 1.
  for (int row = part.y / cell; row * cell < part.y + part.height; ++row)
    for (int column = part.x / cell; column * cell < part.x + part.width; ++column) {
      const size_t index = size_t(row) * cells(width()) + column;
      if (twin.filled[index]) continue;
      twin.filled[index] = true;
      // Squares at the right and bottom edge may be smaller: in a picture 100 wide the second
      // column has 36 pixels.
      const PixelArea square = PixelArea{column * cell, row * cell, cell, cell} & levels[0].area();
      const Pixels& from = pixels();
      for (int y = square.y; y < square.y + square.height; ++y)
        for (int x = square.x; x < square.x + square.width; ++x)
          twin.texture->levels[0].at(x, y) = tint == Tint::Grey ? grey(from.at(x, y)) : shape(from.at(x, y));
      twin.texture->changed(square);
    }
}
