#include "map/WaterInteraction.h"

#include "engine/visual.h"
#include "map/CameraManager.h"
#include "map/UTouchManager.h"
#include "map/Water.h"

MEMBERS(WaterInteraction, Component, dragTarget)

using Tarn::UTouchManager;

void WaterInteraction::started() {
  UTouchManager::touchBeginEvent.add({this, &WaterInteraction::pressed});
}

void WaterInteraction::destroyed() {
  UTouchManager::touchBeginEvent.remove({this, &WaterInteraction::pressed});
}

void WaterInteraction::pressed(const TouchPlus& touch) {
  CameraManager& camera = *CameraManager::instance;
  const Vec2 place = camera.GetScreenHit(touch.touchRaw.at).xy();
  const Vec2 boat = dragTarget->worldPosition().xy();
  if (!camera.IsUsingUI && dragTarget->get<Visual>()->bounds().contains(place - boat)) {
    isBeginDrag = camera.IsUsingUI = true;
    Offset = place - boat;
  } else if (Water::sInstance && Water::wet(place)) {
    Water::sInstance->ripple(place);
  }
}

void WaterInteraction::frame(float) {
  if (!isBeginDrag) return;
  if (Input::touches().empty()) {
    isBeginDrag = CameraManager::instance->IsUsingUI = false;
    return;
  }
  const Vec2 to = CameraManager::instance->GetScreenHit(Input::touches()[0].at).xy() - Offset;
  if (!Water::wet(to)) return;  // it would run aground
  const Vec3 from = dragTarget->worldPosition();
  if (std::abs(to.x - from.x) > 0.01f) dragTarget->setScale({to.x < from.x ? 1.0f : -1.0f, 1, 1});
  dragTarget->setWorldPosition({to, from.z});
}
