#include "map/Surf.h"

#include <cmath>

#include "engine/time.h"

MEMBERS(Surf, SpriteRenderer)

void Surf::draw(Painter& painter) {
  constexpr double speed = 1.4, alongShore = 0.3;
  const Vec3 place = object().worldPosition();
  color.a = float(0.55 + 0.45 * std::sin(Time::now * speed + (place.x - 2 * place.y) * alongShore));
  SpriteRenderer::draw(painter);
}
