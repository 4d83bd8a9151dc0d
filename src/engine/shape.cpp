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

// Where the way from a to b meets the edge from c to d, from 0 to 1.
std::optional<float> crossing(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
  const Vec2 way = b - a, edge = d - c;
  const float across = Vec2::cross(way, edge);
  if (across == 0) return std::nullopt;
  const float onWay = Vec2::cross(c - a, edge) / across, onEdge = Vec2::cross(c - a, way) / across;
  if (onWay < 0 || onWay > 1 || onEdge < 0 || onEdge > 1) return std::nullopt;
  return onWay;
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
    return anyEdge(other.points, [&](Vec2 c, Vec2 d) { return crossing(a, b, c, d).has_value(); });
  });
}

std::optional<float> Shape::entry(Vec2 from, Vec2 to) const {
  if (contains(from)) return 0;
  if (empty()) return std::nullopt;
  if (points.size() > 1) {
    std::optional<float> first;
    anyEdge(points, [&](Vec2 a, Vec2 b) {
      if (const auto at = crossing(from, to, a, b); at && (!first || *at < *first)) first = at;
      return false;
    });
    return first;
  }
  // |from + t·way - centre| = radius, for the smaller t
  const Vec2 way = to - from, off = from - points[0];
  const float a = Vec2::dot(way, way), half = Vec2::dot(way, off);
  const float root = half * half - a * (Vec2::dot(off, off) - radius * radius);
  if (a == 0 || root < 0) return std::nullopt;
  const float at = (-half - std::sqrt(root)) / a;
  return at >= 0 && at <= 1 ? std::optional(at) : std::nullopt;
}
