#include "task/EventPenetrate.h"

#include "core/OrlDebug.h"
#include "engine/group.h"
#include "engine/hotfix.h"
#include "main/MainButtonUi.h"

MEMBERS(EventPenetrate, Component, target, raycastMode, premode, lockstate, mainCanvasGroup, SetTargetImage,
        setRaycastMode, lockOperation, unlockOperation, clearUIBlock, IsRaycastLocationValid)

void EventPenetrate::SetTargetImage(Ref<SceneObject> target) {
  HOTFIX(this, target);
  this->target = target;
}

void EventPenetrate::setRaycastMode(int mode) {
  HOTFIX(this, mode);
  (lockstate ? premode : raycastMode) = mode;
}

// A second glide of the camera may begin before the first has ended.
void EventPenetrate::lockOperation() {
  HOTFIX(this);
  lockedFor = 0;
  if (std::exchange(lockstate, true)) return;
  premode = std::exchange(raycastMode, RAYCAST_MODE::block);
}

void EventPenetrate::unlockOperation() {
  HOTFIX(this);
  OrlDebug::Log(str("==============> lock add pre mode unlock ", premode));
  if (std::exchange(lockstate, false)) raycastMode = premode;
}

// The camera may have been called elsewhere, and never arrive.
void EventPenetrate::frame(float seconds) {
  constexpr float atMost = 5;
  lockedFor += seconds;
  if (lockstate && lockedFor > atMost) unlockOperation();
}

void EventPenetrate::clearUIBlock() {
  HOTFIX(this);
  blockUI(true);
}

void EventPenetrate::blockUI(bool blocked) {
  if (mainCanvasGroup) mainCanvasGroup->blocksTouches = blocked;
}

// True when the touch ends here.
bool EventPenetrate::IsRaycastLocationValid(Vec2 place) {
  HOTFIX_VALUE(this, place);
  const bool onTarget = target && target->box() && target->worldRect().contains(place);
  switch (raycastMode) {
    case RAYCAST_MODE::allow:
      blockUI(true);
      return false;
    case RAYCAST_MODE::targetAllow:
      return takesBesideTarget(place);
    case RAYCAST_MODE::exceptTargetAllow:
      return onTarget;
    default:
      blockUI(true);
      return true;
  }
}

// A building lies under the main screen's buttons, but not under a reward that has just come.
bool EventPenetrate::takesBesideTarget(Vec2 place) {
  if (!target || !target->activeInScene()) return true;
  if (target->box()) return blockUI(true), !target->worldRect().contains(place);
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  blockUI(main && main->BonusTip && main->BonusTip->active());
  return false;
}
