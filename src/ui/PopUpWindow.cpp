#include "ui/PopUpWindow.h"

#include "building/UBuilding.h"
#include "engine/camera.h"
#include "engine/hotfix.h"

MEMBERS(PopUpWindow, BaseWindow, ShowWindow)

void PopUpWindow::ShowWindow(int type, bool needEffect, Ref<UBuilding> manager, Action callback,
                             bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, manager, callback, FromMainUI, RequestCallback);
  if (!mayOpen(type, manager)) return;
  object().toFront();
  if (callback) callback();
  show(needEffect, nullptr, FromMainUI, nullptr);
}

void PopUpWindow::keepOnScreen(const SceneObject& board) {
  constexpr float margin = 12;
  const Canvas* canvas = object().inParents<Canvas>();
  if (!canvas) return;
  const Vec2 room = (canvas->object().size() - board.size()) / 2 - Vec2{margin, margin};
  const auto inside = [](float at, float room) { return std::clamp(at, -std::abs(room), std::abs(room)); };
  const Vec3 at = object().worldPosition();
  object().setWorldPosition({inside(at.x, room.x), inside(at.y, room.y), at.z});
}
