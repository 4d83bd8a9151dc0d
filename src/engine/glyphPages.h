#pragma once

#include <memory>
#include <unordered_map>

#include "engine/vec.h"

class Texture;

// The picture of a character.
struct Glyph {
  int page = -1;  // of GlyphPages; none for what can't be seen
  Rect where;     // in pixels, from the pen on the base line
  Rect uv;        // from the page's top left
};

// The common textures of all fonts, so that texts are drawn together.
namespace GlyphPages {

const std::shared_ptr<Texture>& texture(int page);
// Grows when the pages were full and have been emptied: glyphs must be asked for anew.
int edition();
// Room for a picture of four bytes a pixel.
Glyph add(int width, int height, const void* rgba, int bytesPerRow);

}  // namespace GlyphPages

// Remembers glyphs for as long as their pages last.
class GlyphCache {
 public:
  template <class Draw>
  const Glyph& get(uint64_t key, Draw draw) {
    forgetOld();
    if (const auto known = all.find(key); known != all.end()) return known->second;
    const Glyph glyph = draw();
    forgetOld();
    return all[key] = glyph;
  }

 private:
  void forgetOld() {
    if (edition != GlyphPages::edition()) all.clear();
    edition = GlyphPages::edition();
  }
  std::unordered_map<uint64_t, Glyph> all;
  int edition = 0;
};
