#include "engine/spriteRenderer.h"

MEMBERS(SpriteRenderer, WorldVisual, sprite, color, flipX, flipY, tint)

namespace {

constexpr float worldUnits = 0.01f;  // in one pixel of a sprite

Rect areaOf(const Sprite& sprite) {
  if (!sprite) return {};
  const Vec2 size = sprite->size * worldUnits;
  return {-size.x * sprite->pivot.x, -size.y * sprite->pivot.y, size.x, size.y};
}

}  // namespace

void SpriteRenderer::draw(Painter& painter) {
  if (!sprite) return;
  const Affine& place = object().toWorld();
  if (!flipX && !flipY) return painter.picture(place, sprite, areaOf(sprite), color, tint);
  const Affine mirror{flipX ? -1.0f : 1.0f, 0, 0, flipY ? -1.0f : 1.0f, 0, 0};
  painter.picture(place * mirror, sprite, areaOf(sprite), color, tint);
}

Rect SpriteRenderer::bounds() const {
  Rect area = areaOf(sprite);
  if (flipX) area.x = -area.right();
  if (flipY) area.y = -area.top();
  return area;
}

bool SpriteRenderer::hits(Vec2 place) const {
  if (!touchable || !bounds().contains(place)) return false;
  return visibleAt(*sprite, Vec2{flipX ? -place.x : place.x, flipY ? -place.y : place.y} / worldUnits);
}
