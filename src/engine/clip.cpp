/*
 * Cuts convex pieces to a convex polygon whose edge fades over one unit. ClipShape::set prepares
 * the borders, sideOf sorts out pieces that need no cutting, and the rest becomes a solid core
 * plus one strip per edge from soften. Border::cut works through a single static buffer, so two
 * cuts must not run at once.
 */
#include "engine/clip.h"

namespace {

SoftCorner between(const SoftCorner& a, const SoftCorner& b, float t) {
  return {lerp(a.at, b.at, t), lerp(a.uv, b.uv, t), lerp(a.color, b.color, t)};
}

Border through(Vec2 from, Vec2 to) {
  const Vec2 way = to - from;
  const float length = way.length();
  const Vec2 normal = length > 0 ? Vec2{-way.y, way.x} / length : Vec2{};
  return {normal, Vec2::dot(normal, from)};
}

// Inside is what is nearer to `a` than to `b`, seen from within the polygon.
Border parting(const Border& a, const Border& b) {
  // The distance to this border is b's minus a's: 3 - 1 = 2 is inside. The normal is not of length
  // 1, so only the sign counts.
  return {b.normal - a.normal, b.offset - a.offset};
}

}  // namespace

void Border::cut(Piece& piece) const {
  static Piece before;
  bool crossed = false;
  for (const SoftCorner& corner : piece) crossed |= distance(corner.at) < 0;
  if (!crossed) return;
  before.swap(piece);
  piece.clear();
  for (size_t i = 0; i < before.size(); ++i) {
    const SoftCorner &a = before[i], &b = before[i + 1 < before.size() ? i + 1 : 0];
    const float da = distance(a.at), db = distance(b.at);
    if (da >= 0) piece.push_back(a);
    // Distances of 3 and -1 cross at t = 3 / 4. Differing signs keep the divisor from being 0.
    if ((da < 0) != (db < 0)) piece.push_back(between(a, b, da / (da - db)));
  }
}

void ClipShape::set(std::span<const Vec2> polygon) {
  edges.clear();
  float area = 0;
  for (size_t i = 0; i < polygon.size(); ++i)
    area += Vec2::cross(polygon[i], polygon[(i + 1) % polygon.size()]);
  for (size_t i = 0; i < polygon.size(); ++i) {
    const Vec2 a = polygon[i], b = polygon[(i + 1) % polygon.size()];
    // The sign of the area tells which way round the corners run, so normals always point inwards.
    // Doubled corners are left out: their border would have no direction and, moved inwards, would
    // cut everything away.
    if (a != b) edges.push_back({area > 0 ? through(a, b) : through(b, a)});
  }
  for (size_t i = 0; i < edges.size(); ++i) {
    Edge& edge = edges[i];
    edge.toNext = parting(edge.border, edges[(i + 1) % edges.size()].border);
    edge.toPrevious = parting(edge.border, edges[(i + edges.size() - 1) % edges.size()].border);
  }
}

ClipShape::Side ClipShape::sideOf(const Piece& piece) const {
  Side side = Side::Inside;
  for (const Edge& edge : edges) {
    float nearest = 1e9f, farthest = -1e9f;
    for (const SoftCorner& corner : piece) {
      const float distance = edge.border.distance(corner.at);
      nearest = std::min(nearest, distance);
      farthest = std::max(farthest, distance);
    }
    // The fade reaches half a unit to both sides, so distances from 0.2 to 9 still need cutting.
    if (farthest <= -0.5f) return Side::Outside;
    if (nearest < 0.5f) side = Side::Both;
  }
  return side;
}

bool ClipShape::soften(const Piece& piece, const Edge& edge) {
  strip = piece;
  for (const Border& border :
       {edge.border.moved(0.5f).reversed(), edge.border.moved(-0.5f), edge.toNext, edge.toPrevious}) {
    border.cut(strip);
    if (strip.size() < 3) return false;
  }
  for (SoftCorner& corner : strip) {
    // Rises from 0 at -0.5 over 0.5 on the border to 1 at 0.5, where the core begins. All four
    // channels are scaled because the colour is already multiplied by its alpha.
    const float seen = std::clamp(edge.border.distance(corner.at) + 0.5f, 0.0f, 1.0f);
    corner.color = corner.color * Color{seen, seen, seen, seen};
  }
  return true;
}
