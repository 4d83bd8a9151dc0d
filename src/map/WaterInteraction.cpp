#include "map/WaterInteraction.h"

#include "engine/visual.h"
#include "map/CameraManager.h"
#include "map/UTouchManager.h"
#include "map/Water.h"

MEMBERS(WaterInteraction, Component, dragTarget, swipeSize)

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
  }
}

void WaterInteraction::frame(float) {
  CameraManager& camera = *CameraManager::instance;
  if (Input::touches().empty()) {
    if (isBeginDrag) isBeginDrag = camera.IsUsingUI = false;
    return;
  }
  const Vec2 finger = camera.GetScreenHit(Input::touches()[0].at).xy();
  if (isBeginDrag) return sail(finger - Offset);
  if (!camera.IsUsingUI && !camera.fromUIArea && Water::wet(finger)) Water::DrawMesh(finger, swipeSize);
}

void WaterInteraction::sail(Vec2 to) {
  if (!Water::wet(to)) return;  // it would run aground
  const Vec3 from = dragTarget->worldPosition();
  if (std::abs(to.x - from.x) > 0.01f) dragTarget->setScale({to.x < from.x ? 1.0f : -1.0f, 1, 1});
  dragTarget->setWorldPosition({to, from.z});
}
