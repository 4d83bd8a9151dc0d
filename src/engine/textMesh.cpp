/*
 * Turns a typeset text into textured quads, grouped into pieces by glyph page. The constructor
 * does the work: it lays out a quad for each letter with a picture, lets `modify` move them, then
 * appends shadow, outline and letters in that order, which is also the order of drawing.
 * Afterwards the mesh stays as it is, until a new edition of the glyph pages makes it outdated.
 */
#include "engine/textMesh.h"

#include <algorithm>
#include <cmath>

#include "engine/font.h"

namespace {

// Also bounds the shared index list: 1000 quads have 4000 vertices, which 16-bit indices can
// reach.
constexpr size_t mostQuads = 1000;  // in a piece; those of a long text that are off the screen aren't drawn
constexpr int largestGlyph = 240;   // pixels; larger letters are drawn enlarged

const std::vector<uint16_t>& quadIndices() {
  static const std::vector<uint16_t> all = [] {
    std::vector<uint16_t> made;
    // Two triangles for each quad; the second quad gives 4, 5, 6, 4, 6, 7.
    for (size_t i = 0; i < mostQuads * 4; i += 4)
      for (size_t corner : {0, 1, 2, 0, 2, 3}) made.push_back(uint16_t(i + corner));
    return made;
  }();
  return all;
}

int glyphSize(float pixels) {
  return std::clamp(int(std::lround(pixels)), 1, largestGlyph);
}

}  // namespace

TextMesh::TextMesh(const Typeset& set, std::span<const Vec2> starts, const TextPaint& paint, float scale,
                   const Modify& modify)
    : scale(scale), edition(GlyphPages::edition()) {
  // Indexed by UTF-16 unit, so units without a picture keep four equal corners and no area. It
  // must not be resized later, because each Seen points into it.
  std::vector<Vertex> vertices(size_t(set.text.units) * 4);
  std::vector<Seen> all;
  for (size_t row = 0; row < set.lines.size(); ++row)
    for (size_t i = set.lines[row].begin; i < set.lines[row].end; ++i) {
      const Letter& letter = set.text.letters[i];
      const TextStyle& style = set.styleOf(letter);
      // Rounded to whole pixels to keep letters sharp: 10.3 units at scale 2 are 20.6 pixels and
      // become 21. quadOf() divides by the scale again.
      const Vec2 pen{std::round((starts[row].x + set.x[i]) * scale), std::round(starts[row].y * scale)};
      Seen seen{&letter, &style, &set.fontOf(letter), pen, {}, &vertices[size_t(letter.unit) * 4]};
      const Glyph& glyph = glyphOf(seen, 0);
      if (glyph.page < 0) continue;
      // A colour from the markup keeps its hue but still fades with the whole text.
      const Color own = style.ownColor ? style.color.withAlpha(style.color.a * paint.color.a) : paint.color;
      seen.quad = quadOf(seen, glyph, own);
      std::copy(seen.quad.begin(), seen.quad.end(), &vertices[size_t(letter.unit) * 4]);
      all.push_back(seen);
    }
  // Has to run after the quads are filled in and before the layers are added, which read the moved
  // corners.
  if (modify) modify(vertices);

  // In pixels. A visible outline gets at least one, so a thin one doesn't vanish on a small text.
  const int outline =
      paint.outline.a > 0 ? std::clamp(int(std::lround(paint.outlineWidth * scale)), 1, 60) : 0;
  // The shadow is given the outline's width too, so it is cast by the letter together with its
  // outline.
  if (paint.shadow.a > 0) addBehind(all, outline, paint.shadow, paint.shadowAt);
  if (outline) addBehind(all, outline, paint.outline, {});
  addLetters(all);
}

const Glyph& TextMesh::glyphOf(const Seen& seen, int outline) const {
  return seen.font->glyph(seen.letter->sign, glyphSize(seen.style->size * scale), outline);
}

// From the top left, clockwise.
TextMesh::Quad TextMesh::quadOf(const Seen& seen, const Glyph& glyph, Color color) const {
  const float size = seen.style->size * scale;
  const float enlarged = size > largestGlyph ? size / largestGlyph : 1;
  const float slant = seen.style->italic ? 0.2f : 0;
  const Rect &at = glyph.where, &uv = glyph.uv;
  const auto corner = [&](float x, float y, float u, float v) {
    return Vertex{(seen.pen + Vec2{x + y * slant, y} * enlarged) / scale, {u, v}, color};
  };
  return {corner(at.x, at.top(), uv.x, uv.y), corner(at.right(), at.top(), uv.right(), uv.y),
          corner(at.right(), at.y, uv.right(), uv.top()), corner(at.x, at.y, uv.x, uv.top())};
}

void TextMesh::addLetters(const std::vector<Seen>& all) {
  const size_t first = pieces.size();
  for (const Seen& seen : all) append(first, glyphOf(seen, 0).page, {seen.at, 4});
}

// The line around a letter, or its shadow, goes where the letter has been moved.
void TextMesh::addBehind(const std::vector<Seen>& all, int outline, Color color, Vec2 shift) {
  // Each layer starts its own pieces. Sharing them with an earlier layer would draw some of its
  // quads beneath those of another.
  const size_t first = pieces.size();
  for (const Seen& seen : all) {
    const Glyph& glyph = glyphOf(seen, outline);
    if (glyph.page < 0) continue;
    Quad quad = quadOf(seen, glyph, color);
    for (size_t i = 0; i < 4; ++i) {
      // Adds how far `modify` has moved this corner, so outline and shadow follow a bent or
      // jumping letter. The next line lets them fade with it.
      quad[i].at += seen.at[i].at - seen.quad[i].at + shift;
      quad[i].color.a *= seen.at[i].color.a;
    }
    append(first, glyph.page, quad);
  }
}

// Looks for a piece of this page with room left, else adds one at the end. Quads on different
// pages may therefore be drawn in another order than they came.
void TextMesh::append(size_t firstPiece, int page, std::span<const Vertex> quad) {
  auto piece = std::find_if(pieces.begin() + std::ptrdiff_t(firstPiece), pieces.end(), [&](const Piece& one) {
    return one.page == page && one.vertices.size() < mostQuads * 4;
  });
  if (piece == pieces.end()) piece = pieces.insert(piece, {page, {}});
  piece->vertices.insert(piece->vertices.end(), quad.begin(), quad.end());
}

bool TextMesh::outdated() const {
  return edition != GlyphPages::edition();
}

void TextMesh::draw(Painter& painter, const Affine& place) const {
  for (const Piece& piece : pieces)
    painter.triangles(place, GlyphPages::texture(piece.page), piece.vertices,
                      std::span(quadIndices()).first(piece.vertices.size() / 4 * 6));
}
