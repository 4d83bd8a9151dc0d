#include "engine/roundShape.h"

#include <numbers>

std::vector<Vec2> roundedOutline(const Rect& box, Vec2 radii) {
  radii = {std::clamp(radii.x, 0.0f, box.w / 2), std::clamp(radii.y, 0.0f, box.h / 2)};
  const Vec2 middles[] = {{box.right() - radii.x, box.top() - radii.y},
                          {box.x + radii.x, box.top() - radii.y},
                          {box.x + radii.x, box.y + radii.y},
                          {box.right() - radii.x, box.y + radii.y}};
  const int steps = radii.x * radii.y > 0 ? std::clamp(int(std::max(radii.x, radii.y) / 4), 4, 24) : 0;
  std::vector<Vec2> outline;
  for (int corner = 0; corner < 4; ++corner)
    for (int i = 0; i <= steps; ++i) {
      const float angle =
          (float(corner) + (steps ? float(i) / float(steps) : 0)) * std::numbers::pi_v<float> / 2;
      outline.push_back(middles[corner] + radii * Vec2{std::cos(angle), std::sin(angle)});
    }
  return outline;
}
