#pragma once

#include <functional>

#include "engine/tween.h"

class Group;

namespace Tarn {

// The moves that windows and flying icons share.
struct PBTween {
  using Action = std::function<void()>;

  static void ScaleOut(Ref<SceneObject> target, Vec3 targetScale, float time, const Curve& curve,
                       Action callback);
  static void PositionOut(Ref<SceneObject> target, Vec3 targetPosition, float time, Ease curve,
                          Action callback);
  static void RotationOut(Ref<SceneObject> target, Vec3 targetPosition, float time, const Curve& curve,
                          Action callback);
  static void FadeOut(Ref<Group> target, float targetOpacity, float time, const Curve& curve,
                      Action callback);

  // Speeds up along each axis, to a top speed or until the way is covered, and then glides to the end.
  static void traceObj(Ref<SceneObject> obj, Vec3 startPos, Vec3 endPos, float speedX, float addSpeedX,
                       float speedY, float addSpeedY, Action callback);
  // In a bow.
  static Sequence flyToTarget(Ref<SceneObject> obj, Vec3 start, Vec3 target, float time, Action callback);

  static void members(Class&);
};

}  // namespace Tarn
