#include "engine/sprite.h"

#include <span>

#include "engine/texture.h"

Sprite::Sprite(std::shared_ptr<Texture> texture) {
  if (!texture) return;
  auto whole = std::make_shared<SpriteData>();
  whole->size = texture->size();
  whole->area = {0, 0, whole->size.x, whole->size.y};
  whole->texture = std::move(texture);
  data = std::move(whole);
}

namespace {

constexpr int visible = 26;  // an alpha of a tenth

// The first and the last visible column of a row; left > right in an empty one.
struct Row {
  int left, right;
};
Row visibleIn(const Texture& texture, int x, int width, int y) {
  int left = 0, right = width - 1;
  while (left <= right && texture.alpha(x + left, y) < visible) ++left;
  while (right >= left && texture.alpha(x + right, y) < visible) --right;
  return {left, right};
}

// Leaves out the points that lie within `tolerance` of the line between those that stay.
void simplify(std::span<const Vec2> line, float tolerance, std::vector<Vec2>& out) {
  const Vec2 from = line.front(), way = line.back() - from;
  const float length = way.length();
  size_t farthest = 0;
  float distance = tolerance;
  for (size_t i = 1; i + 1 < line.size(); ++i) {
    const Vec2 to = line[i] - from;
    const float off = length > 0 ? std::abs(Vec2::cross(way, to)) / length : to.length();
    if (off > distance) farthest = i, distance = off;
  }
  if (!farthest) return void(out.push_back(from));  // the last point begins the next line
  simplify(line.subspan(0, farthest + 1), tolerance, out);
  simplify(line.subspan(farthest), tolerance, out);
}

}  // namespace

// Down the right side and up the left one: hollows that open to a side are followed, others are filled.
std::vector<Vec2> outlineOf(const SpriteData& sprite) {
  if (!sprite.outline.empty() || !sprite.texture) return sprite.outline;
  const Rect& area = sprite.area;
  std::vector<Vec2> leftSide, around;
  for (int y = 0; y < int(area.h); ++y) {
    const Row row = visibleIn(*sprite.texture, int(area.x), int(area.w), int(area.y) + y);
    if (row.left > row.right) continue;
    for (int edge : {y, y + 1}) {
      around.push_back({float(row.right + 1), float(edge)});
      leftSide.push_back({float(row.left), float(edge)});
    }
  }
  if (around.empty()) return {};
  around.insert(around.end(), leftSide.rbegin(), leftSide.rend());
  around.push_back(around.front());

  std::vector<Vec2> outline;
  const size_t half = around.size() / 2;  // the lower left corner: begins the way up
  simplify(std::span(around).first(half + 1), 1.5f, outline);
  simplify(std::span(around).subspan(half), 1.5f, outline);
  for (Vec2& point : outline)
    point = (Vec2{point.x / area.w, 1 - point.y / area.h} - sprite.pivot) * sprite.size;
  return outline;
}

bool visibleAt(const SpriteData& sprite, Vec2 place) {
  const Vec2 part = Vec2{place.x / sprite.size.x, place.y / sprite.size.y} + sprite.pivot;
  if (!sprite.texture || part.x < 0 || part.y < 0 || part.x >= 1 || part.y >= 1) return false;
  const Rect& area = sprite.area;
  return sprite.texture->alpha(int(area.x + part.x * area.w), int(area.y + (1 - part.y) * area.h)) >= visible;
}
