/*
 * Reads the fingers in each frame, keeps a lasting record for up to two of them and sends gestures
 * through signals that all listeners share. One finger becomes a tap, a drag or a long press,
 * judged by how long it has been down and how far it has travelled; two fingers become a zoom.
 * Touches on the interface are held back before the one-finger gestures are told apart.
 */
#include "map/UTouchManager.h"

#include "core/GlobalConfig.h"
#include "engine/app.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "engine/touchedSeconds.h"
#include "map/CameraManager.h"

namespace Tarn {

MEMBERS(UTouchManager, Component, touchBeginEvent, touchNormalEvent, dragEvent, longPressEvent, tapEvent,
        touchEndEvent, beginZoomEvent, endZoomEvent, zoomValueEvent,
        (CheckGUIRaycastObjects, bool(Vec2), bool(Vec2, Ref<SceneObject>)), CheckGUIRaycastCollectObjects)

namespace {

// Whether the point lies on an element of the interface for which `counts` holds. Windows are made later than
// their canvas, whose layer counts for all of them.
template <class F>
bool onInterface(Vec2 position, F counts) {
  for (const Ref<SceneObject>& hit : Input::interfaceUnder(position)) {
    const Canvas* canvas = hit->inParents<Canvas>();
    if (canvas && canvas->object().layer() == "UI" && counts(hit)) return true;
  }
  return false;
}

}  // namespace

bool UTouchManager::CheckGUIRaycastObjects(Vec2 position) {
  HOTFIX_VALUE(position);
  return onInterface(position, [](const auto&) { return true; });
}

bool UTouchManager::CheckGUIRaycastObjects(Vec2 position, Ref<SceneObject> exceptTarget) {
  HOTFIX_VALUE(position, exceptTarget);
  return onInterface(position, [&](const auto& hit) { return hit != exceptTarget; });
}

bool UTouchManager::fingerIsDown() {
  // A finger that has just been lifted is still in the list with its last phase, so the list being
  // filled isn't enough.
  return std::ranges::any_of(Input::touches(), [](const Touch& touch) {
    return touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled;
  });
}

bool UTouchManager::CheckGUIRaycastCollectObjects(Vec2 position, Ref<SceneObject> Target) {
  HOTFIX_VALUE(position, Target);
  return onInterface(position, [&](const auto& hit) { return hit == Target; });
}

void UTouchManager::created() {
  App::framesPerSecond = 45;  // a town that stands still needn't warm the phone
}

void UTouchManager::frame(float seconds) {
  constexpr float wheelStep = 0.3f;
  // The wheel is read before the fingers are counted, as it must work without any. It sends no
  // beginning or end.
  if (Input::wheel() != 0) zoomValueEvent(Input::wheel() * wheelStep);

  const auto& touches = Input::touches();
  if (touches.empty() || touches.size() > 2) return;
  for (size_t i = 0; i < touches.size(); ++i) {
    managedTouches[i].touchRaw = touches[i];
    managedTouches[i].lifeTime += touchedSeconds(seconds);
    managedTouches[i].isValid = true;
  }
  touches.size() == 1 ? one(managedTouches[0]) : two();
}

void UTouchManager::one(TouchPlus& touch) {
  const bool begins = touch.touchRaw.phase == TouchPhase::Began;
  if (touch.touchRaw.stray || CheckGUIRaycastObjects(touch.touchRaw.at)) {
    if (begins) {  // neither a tap nor the end of the last drag, if it uncovers the map
      touch.ResetTouchInfo();
      // A tap needs less than this threshold, so a touch that starts at it can't become one.
      touch.lifeTime = GlobalConfig::tapTimeThreshold;
    }
    return;
  }
  switch (touch.touchRaw.phase) {
    case TouchPhase::Began:
      touch.ResetTouchInfo();
      touch.initialTouchPos = touch.touchRaw.at;
      touch.initialPosOnGround = CameraManager::ScreenPosToGround(touch.touchRaw.at);
      touchBeginEvent(touch);
      touchNormalEvent(touch);
      break;
    case TouchPhase::Moved:
      moved(touch);
      break;
    case TouchPhase::Stationary:
      if (touch.lifeTime > GlobalConfig::longPressTimeThreshold) longPressEvent(touch);
      break;
    case TouchPhase::Ended:
      ended(touch);
      break;
    case TouchPhase::Canceled:
      break;
  }
  // The newest movement is added after the phase is handled, so CalcMoveVelocity runs before the
  // last one is in.
  touch.EnqueueNewTouchMovements(touch.touchRaw.delta);
}

void UTouchManager::moved(TouchPlus& touch) {
  // This is the length of the path, not the distance from the start: 3 pixels there and 3 back
  // make 6. It only grows, so a long press that has turned into a drag stays one.
  touch.touchTravelDist += touch.touchRaw.delta.length();
  const bool creeps = touch.lifeTime > GlobalConfig::longPressTimeThreshold &&
                      touch.touchTravelDist < GlobalConfig::touchStaticThreshold;
  (creeps ? longPressEvent : dragEvent)(touch);
}

void UTouchManager::ended(TouchPlus& touch) {
  if (touch.lifeTime < GlobalConfig::tapTimeThreshold &&
      touch.touchTravelDist < GlobalConfig::touchStaticThreshold) {
    tapEvent(touch);
    // Without this, touchEndEvent could carry the velocity of an earlier drag.
    touch.touchMoveVelocity = {};
    touchEndEvent(touch);
  } else if (touch.touchTravelDist > GlobalConfig::touchStaticThreshold) {
    touch.CalcMoveVelocity();
    touchEndEvent(touch);
  }
  touch.isValid = false;
}

void UTouchManager::two() {
  const auto distance = [&] {
    return Vec2::distance(managedTouches[0].touchRaw.at, managedTouches[1].touchRaw.at);
  };
  // Both records are up to date by now, so the distance is right whichever finger came last. A
  // finger that ends makes its record invalid, which keeps the zoom below from being sent in that
  // frame.
  for (TouchPlus& touch : managedTouches) {
    if (touch.touchRaw.phase == TouchPhase::Ended) {
      endZoomEvent();
      touch.isValid = false;
    } else if (touch.touchRaw.phase == TouchPhase::Began) {
      touch.ResetTouchInfo();
      doubleTouchInitialDistance = distance();
      beginZoomEvent();
    }
  }
  // Fingers that began 200 pixels apart send 0.5 at 300 and -0.5 at 100. A start at the same point
  // would divide by zero.
  if (managedTouches[0].isValid && managedTouches[1].isValid && doubleTouchInitialDistance > 0)
    zoomValueEvent(distance() / doubleTouchInitialDistance - 1);
}

}  // namespace Tarn
