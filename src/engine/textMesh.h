#pragma once

#include <array>
#include <functional>
#include <span>
#include <vector>

#include "engine/glyphPages.h"
#include "engine/painter.h"
#include "engine/typeset.h"

struct TextPaint {
  Color color;
  Color outline;
  float outlineWidth = 0;
  Color shadow;
  Vec2 shadowAt;
  bool operator==(const TextPaint&) const = default;
};

// The triangles of a text, ready to be drawn again and again.
class TextMesh {
 public:
  using Modify = std::function<void(std::span<Vertex>)>;

  // `starts` is where the base line of each line begins. A unit is `scale` pixels, and the letters are put on
  // whole ones. `modify` may move the four vertices of each UTF-16 unit.
  TextMesh(const Typeset& set, std::span<const Vec2> starts, const TextPaint& paint, float scale,
           const Modify& modify);

  void draw(Painter& painter, const Affine& place) const;
  bool outdated() const;  // its glyphs have been thrown away

 private:
  using Quad = std::array<Vertex, 4>;
  struct Seen {  // a letter with a picture
    const Letter* letter;
    const TextStyle* style;
    const Font* font;
    Vec2 pen;          // in pixels
    Quad quad;         // as laid out
    const Vertex* at;  // as moved
  };
  struct Piece {
    int page;
    std::vector<Vertex> vertices;
  };

  const Glyph& glyphOf(const Seen& seen, int outline) const;
  Quad quadOf(const Seen& seen, const Glyph& glyph, Color color) const;
  void addLetters(const std::vector<Seen>& all);
  void addBehind(const std::vector<Seen>& all, int outline, Color color, Vec2 shift);
  void append(size_t firstPiece, int page, std::span<const Vertex> quad);

  float scale;
  int edition;
  std::vector<Piece> pieces;
};
