#include "map/Water.h"

#include <cmath>

#include "engine/time.h"
#include "map/UTerrainManager.h"

MEMBERS(Water, WorldVisual, sInstance, wave, ring, area, ripple, wet)

Ref<Water> Water::sInstance;

namespace {

constexpr float rippleSeconds = 1.4f, rippleWidth = 2.6f;
// One wave in each field of this size.
constexpr Vec2 field{3.1f, 1.3f};

// A number from 0 to 1 that belongs to a place, always the same.
float numberOf(int x, int y) {
  const float wild = std::sin(float(x) * 12.9898f + float(y) * 78.233f) * 43758.547f;
  return wild - std::floor(wild);
}

Rect around(Vec2 place, const Sprite& sprite, float width) {
  const float height = width * sprite->size.y / sprite->size.x;
  return {place.x - width / 2, place.y - height / 2, width, height};
}

}  // namespace

void Water::created() {
  sInstance = this;
}

bool Water::wet(Vec2 place) {
  const Ref<Tarn::UTerrainManager> ground = Tarn::UTerrainManager::instance;
  if (!ground) return false;
  const Cell size = ground->map->Size2D();
  const float sum = place.x + float(size.x), difference = place.y * 2 + float(size.y - 1);
  return ground->isWalterPostion(int(std::lround((sum - difference) / 2)),
                                 int(std::lround((sum + difference) / 2)));
}

void Water::ripple(Vec2 place) {
  ripples.push_back({place});
}

void Water::frame(float seconds) {
  for (Ripple& one : ripples) one.age += seconds / rippleSeconds;
  std::erase_if(ripples, [](const Ripple& one) { return one.age >= 1; });
}

void Water::draw(Painter& painter) {
  const Affine world;
  const Rect seen = painter.visible();
  const auto first = [](float from, float step) { return int(std::floor(from / step)); };
  for (int y = first(seen.y, field.y); y <= first(seen.top(), field.y); ++y)
    for (int x = first(seen.x, field.x); x <= first(seen.right(), field.x); ++x) {
      const float own = numberOf(x, y);
      const float shine = std::sin(float(Time::now) * (0.5f + own * 0.5f) + own * 40) - 0.35f;
      if (shine <= 0) continue;
      const Vec2 place{(float(x) + own) * field.x, (float(y) + numberOf(y, x)) * field.y};
      if (wet(place)) painter.picture(world, wave, around(place, wave, 0.7f + own), {1, 1, 1, shine});
    }
  for (const Ripple& one : ripples)
    painter.picture(world, ring, around(one.place, ring, rippleWidth * one.age), {1, 1, 1, 1 - one.age});
}
