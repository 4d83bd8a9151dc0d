#include "map/PressPoint.h"

#include <utility>

#include "building/UBuilding.h"
#include "engine/collider.h"
#include "engine/hotfix.h"
#include "map/CameraManager.h"
#include "map/UTouchManager.h"

using Tarn::UTouchManager;

MEMBERS(PressPoint, Component, radius, target, touched, show, checkEvent, onPointerDown, onPointerUp)

void PressPoint::started() {
  UTouchManager::touchBeginEvent.add({this, &PressPoint::onPointerDown});
  UTouchManager::touchEndEvent.add({this, &PressPoint::onPointerUp});
}

void PressPoint::destroyed() {
  UTouchManager::touchBeginEvent.remove({this, &PressPoint::onPointerDown});
  UTouchManager::touchEndEvent.remove({this, &PressPoint::onPointerUp});
}

void PressPoint::onPointerDown(const TouchPlus& touch) {
  HOTFIX(this, touch);
  release();
  // A building right under the finger is pressed by the engine.
  for (const Ref<SceneObject>& hit : Input::under(touch.touchRaw.at))
    if (hit->inParents<UBuilding>()) return;
  touched = true;
  show(CameraManager::instance->GetScreenHit(touch.touchRaw.at));
}

void PressPoint::show(Vec3 pos) {
  HOTFIX(this, pos);
  object().setPosition(pos);
  cancel(&PressPoint::checkEvent);
  later(0.05f, &PressPoint::checkEvent);
}

void PressPoint::checkEvent() {
  HOTFIX(this);
  for (const Ref<Collider>& near : Collider::within(object().worldPosition().xy(), radius)) {
    target = near->object().inParents<UBuilding>();
    if (!target) continue;
    target->OnPointerDown({});
    if (!touched) release();  // a short tap is over by now
    return;
  }
}

void PressPoint::onPointerUp(const TouchPlus& touch) {
  HOTFIX(this, touch);
  touched = false;
  release();
}

// Not every touch ends with a gesture.
void PressPoint::frame(float) {
  if (touched && Input::touches().empty()) onPointerUp({});
}

void PressPoint::release() {
  if (const Ref<UBuilding> pressed = std::exchange(target, nullptr)) pressed->OnPointerUp({});
}
