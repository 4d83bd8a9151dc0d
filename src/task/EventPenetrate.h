#pragma once

#include "engine/object.h"

class Group;

// Decides over the whole screen which touches reach the game while the guide is shown.
class EventPenetrate : public Component {
 public:
  struct RAYCAST_MODE {  // which touches it lets through
    enum : int { block, allow, targetAllow, exceptTargetAllow };
  };

  Ref<SceneObject> target;
  int raycastMode = RAYCAST_MODE::block;
  int premode = RAYCAST_MODE::block;  // comes back when the lock is lifted
  bool lockstate = false;
  Ref<Group> mainCanvasGroup;  // the main screen's buttons

  void SetTargetImage(Ref<SceneObject> target);
  void setRaycastMode(int mode);
  void lockOperation();
  void unlockOperation();
  void clearUIBlock();
  void frame(float seconds) override;
  bool IsRaycastLocationValid(Vec2 place) override;

  static void members(Class&);

 private:
  void blockUI(bool blocked);

  float lockedFor = 0;  // seconds
  bool takesBesideTarget(Vec2 place);
};
