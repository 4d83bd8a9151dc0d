#include "engine/lineRenderer.h"

MEMBERS(LineRenderer, WorldVisual, points, width, color, closed)

namespace {

// Where the line's edge lies beside a point: on the half between both directions, for one unit of distance.
Vec2 besides(Vec2 before, Vec2 at, Vec2 after) {
  auto across = [](Vec2 way) {
    const float length = way.length();
    return length > 0 ? Vec2{-way.y, way.x} / length : Vec2{};
  };
  const Vec2 a = across(at - before), b = across(after - at);
  if (a == Vec2{}) return b;
  if (b == Vec2{}) return a;
  const Vec2 middle = a + b;
  const float length = Vec2::dot(middle, middle);
  return length < 0.5f ? b : middle * (2 / length);  // a sharp turn would reach too far
}

}  // namespace

// The middle strip has the full colour; one more pixel on each side fades out, so that the edge is smooth.
void LineRenderer::draw(Painter& painter) {
  const size_t count = points.size();
  if (count < 2) return;
  const Affine& place = object().toWorld();
  const float pixel = 1 / std::max(painter.pixelsPerUnit(place), 1e-6f);
  const float inner = std::max(0.0f, (width - pixel) / 2), outer = inner + pixel;
  const Color faded = color.withAlpha(0);

  corners.clear();
  for (size_t i = 0; i < count; ++i) {
    const Vec2 before = i ? points[i - 1] : closed ? points[count - 1] : points[0];
    const Vec2 after = i + 1 < count ? points[i + 1] : closed ? points[0] : points[i];
    const Vec2 side = besides(before, points[i], after);
    corners.push_back({points[i] + side * outer, {}, faded});
    corners.push_back({points[i] + side * inner, {}, color});
    corners.push_back({points[i] - side * inner, {}, color});
    corners.push_back({points[i] - side * outer, {}, faded});
  }
  indices.clear();
  const size_t pieces = closed ? count : count - 1;
  for (size_t i = 0; i < pieces; ++i) {
    const size_t from = i * 4, to = (i + 1) % count * 4;
    for (size_t strip = 0; strip < 3; ++strip)
      for (size_t corner :
           {from + strip, from + strip + 1, to + strip, to + strip, from + strip + 1, to + strip + 1})
        indices.push_back(uint16_t(corner));
  }
  painter.triangles(place, nullptr, corners, indices);
}

Rect LineRenderer::bounds() const {
  const Rect middle = Rect::around(points);
  return {middle.x - width, middle.y - width, middle.w + 2 * width, middle.h + 2 * width};
}
