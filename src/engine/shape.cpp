#include "engine/shape.h"

namespace {

// Calls `visit` with the ends of each edge until it answers true.
template <class F>
bool anyEdge(const std::vector<Vec2>& points, F visit) {
  for (size_t i = 0, last = points.size() - 1; i < points.size(); last = i++)
    if (visit(points[last], points[i])) return true;
  return false;
}

float distance(Vec2 place, Vec2 from, Vec2 to) {
  const Vec2 way = to - from;
  const float length = Vec2::dot(way, way);
  const float part = length > 0 ? std::clamp(Vec2::dot(place - from, way) / length, 0.0f, 1.0f) : 0;
  return Vec2::distance(place, from + way * part);
}

// Whether the way from a to b meets the edge from c to d.
bool cross(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
  const Vec2 way = b - a, edge = d - c;
  const float across = Vec2::cross(way, edge);
  if (across == 0) return false;
  const float onWay = Vec2::cross(c - a, edge) / across, onEdge = Vec2::cross(c - a, way) / across;
  return onWay >= 0 && onWay <= 1 && onEdge >= 0 && onEdge <= 1;
}

bool isNear(const Shape& circle, const Shape& other) {
  const Vec2 center = circle.points.front();
  if (other.contains(center)) return true;
  const float reach = circle.radius + other.radius;
  return anyEdge(other.points, [&](Vec2 from, Vec2 to) { return distance(center, from, to) <= reach; });
}

}  // namespace

Rect Shape::bounds() const {
  const Rect inner = Rect::around(points);
  return {inner.x - radius, inner.y - radius, inner.w + 2 * radius, inner.h + 2 * radius};
}

bool Shape::contains(Vec2 place) const {
  if (points.size() == 1) return Vec2::distance(points[0], place) <= radius;
  bool inside = false;
  if (!empty())
    anyEdge(points, [&](Vec2 from, Vec2 to) {
      if ((from.y > place.y) == (to.y > place.y)) return false;
      if (place.x < from.x + (to.x - from.x) * (place.y - from.y) / (to.y - from.y)) inside = !inside;
      return false;
    });
  return inside;
}

bool Shape::touches(const Shape& other) const {
  if (empty() || other.empty()) return false;
  if (points.size() == 1) return isNear(*this, other);
  if (other.points.size() == 1) return isNear(other, *this);
  if (contains(other.points[0]) || other.contains(points[0])) return true;
  return anyEdge(points, [&](Vec2 a, Vec2 b) {
    return anyEdge(other.points, [&](Vec2 c, Vec2 d) { return cross(a, b, c, d); });
  });
}
