/*
 * Packs glyph pictures into a few large textures, in shelves that fill from left to right. When
 * all pages are full they are dropped together and the edition rises, which tells each GlyphCache
 * to forget its glyphs.
 */
#include "engine/glyphPages.h"

#include <vector>

#include "engine/texture.h"

namespace {

constexpr int side = 2048, gap = 2;
constexpr size_t mostPages = 4;

// A row of pictures of about the same height.
struct Shelf {
  int page, top, height, used;
};
std::vector<Shelf> shelves;
std::vector<std::shared_ptr<Texture>> pages;
int bottom = 0;  // of the last page's shelves
int currentEdition = 0;

void addPage() {
  if (pages.size() == mostPages) {
    pages.clear();
    shelves.clear();
    ++currentEdition;
  }
  pages.push_back(Texture::blank(side, side));
  bottom = 0;
}

Shelf& shelfFor(int width, int height) {
  for (Shelf& shelf : shelves)
    if (height <= shelf.height && height * 5 >= shelf.height * 4 && shelf.used + width <= side) return shelf;
  // Must come before the new shelf is added, as it may empty the list.
  if (pages.empty() || bottom + height > side) addPage();
  shelves.push_back({int(pages.size()) - 1, bottom, height, 0});
  bottom += height;
  return shelves.back();
}

}  // namespace

const std::shared_ptr<Texture>& GlyphPages::texture(int page) {
  return pages.at(size_t(page));
}

int GlyphPages::edition() {
  return currentEdition;
}

Glyph GlyphPages::add(int width, int height, const void* rgba, int bytesPerRow) {
  // The gap keeps smooth scaling from picking up a neighbour's pixels.
  Shelf& shelf = shelfFor(width + gap, height + gap);
  const int left = shelf.used;
  shelf.used += width + gap;
  pages[size_t(shelf.page)]->write({left, shelf.top, width, height}, rgba, bytesPerRow);
  constexpr float one = 1.0f / side;
  return {shelf.page, {}, {left * one, shelf.top * one, width * one, height * one}};
}
