/*
 * Covers everything around a hole and lets touches through only there. holeRect() is the common
 * ground: outline(), hits() and draw() all start from it, in the object's own units.
 */
#include "engine/cover.h"

#include "engine/roundShape.h"
#include "engine/shape.h"

MEMBERS(Cover, Graphic, around, hole, holeSize, margin, round, corner)

namespace {

constexpr float reach = 10000;  // beyond every screen

}  // namespace

Rect Cover::bounds() const {
  return {-reach, -reach, 2 * reach, 2 * reach};
}

Rect Cover::holeRect() const {
  Rect inner{hole.x - holeSize.x / 2, hole.y - holeSize.y / 2, holeSize.x, holeSize.y};
  // An object to go around takes precedence over hole and holeSize; its world rect is brought into
  // this object's units.
  if (around) inner = object().toWorld().inverse().bounds(around->worldRect());
  // Checked before the margin is added, which would otherwise open a hole out of nothing. A hole
  // of 100 by 40 with margin 10 becomes 120 by 60.
  if (inner.w <= 0 || inner.h <= 0) return {};
  return {inner.x - margin, inner.y - margin, inner.w + 2 * margin, inner.h + 2 * margin};
}

std::vector<Vec2> Cover::outline() const {
  const Rect inner = holeRect();
  return roundedOutline(inner, round ? inner.size() / 2 : Vec2{corner, corner});
}

bool Cover::hits(Vec2 place) const {
  return touchable && !(holeRect().contains(place) && Shape{outline()}.contains(place));
}

// Two rings around the hole: its soft edge, and from there outwards. Without a hole they begin in one point.
void Cover::draw(Painter& painter) {
  const Rect inner = holeRect();
  const Vec2 middle = inner.center(), half = inner.size() / 2;
  const bool open = inner.w > 0;
  // Without a hole, the corners of a small square serve only to give directions.
  const auto points = open ? outline() : roundedOutline({-1, -1, 2, 2}, {});
  std::vector<Vertex> vertices;
  std::vector<uint16_t> indices;
  for (size_t i = 0; i < points.size(); ++i) {
    const Vec2 way = points[i] - middle;
    // Divided by half the size, the corner of any hole points to (1,1), so the outer ring reaches
    // equally far both ways.
    const Vec2 outwards = open ? Vec2{way.x / half.x, way.y / half.y} : way;
    vertices.push_back(open ? Vertex{points[i], {}, color.withAlpha(0)} : Vertex{middle, {}, color});
    vertices.push_back({points[i] + way / way.length() * 1.5f, {}, color});
    vertices.push_back({middle + outwards * reach, {}, color});
    // Each point has three vertices: edge, end of the soft rim, far outside. The remainder closes
    // the ring: of 8 points, the last starts at 21 and its next at 0.
    const size_t here = i * 3, next = (i + 1) % points.size() * 3;
    for (size_t corner : {here, here + 1, next + 1, here, next + 1, next, here + 1, here + 2, next + 2,
                          here + 1, next + 2, next + 1})
      indices.push_back(uint16_t(corner));
  }
  painter.triangles(object().toWorld(), nullptr, vertices, indices);
}
