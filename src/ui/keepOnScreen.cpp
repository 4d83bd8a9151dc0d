#include "ui/keepOnScreen.h"

#include "engine/camera.h"

void keepOnScreen(SceneObject& object, Vec2 size) {
  constexpr float margin = 12;
  const Canvas* canvas = object.inParents<Canvas>();
  if (!canvas) return;
  const Vec2 room = (canvas->object().size() - size) / 2 - Vec2{margin, margin};
  const auto inside = [](float at, float room) { return std::clamp(at, -std::abs(room), std::abs(room)); };
  const Vec3 at = object.worldPosition();
  object.setWorldPosition({inside(at.x, room.x), inside(at.y, room.y), at.z});
}
