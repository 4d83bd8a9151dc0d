/*
 * Starts eased tweens that scale, move, turn or fade a target, and builds two longer flights from
 * such tweens. The simple ones pass their tween to finish, which attaches the callback if there is
 * one. A chase has two stages: Push works out the accelerated part for each axis, then a linear
 * glide covers what is left and carries the callback.
 */
#include "ui/PBTween.h"

#include <cmath>

#include "core/OrlDebug.h"
#include "engine/group.h"
#include "engine/hotfix.h"

using Tarn::PBTween;

MEMBERS(PBTween, void, ScaleOut, PositionOut, RotationOut, FadeOut, traceObj, flyToTarget)

namespace {

void finish(Tween tween, PBTween::Action callback) {
  if (callback) tween.then(std::move(callback));
}

// One axis of a chase: how long it speeds up, and where it has come to.
struct Push {
  float speedUp, way;
  float time;

  // The push ends at top speed or at the end of the way, whichever comes first. With speed 10,
  // speedUp 5 and way 40 that is min(2, 4) = 2 seconds, in which 10 of the 40 are covered; with
  // way 2.5 it is 1 second and nothing is left. speedUp is a divisor and must be above 0.
  Push(float speed, float speedUp, float way)
      : speedUp(speedUp), way(way), time(std::min(speed / speedUp, std::sqrt(2 * std::abs(way) / speedUp))) {}
  // speedUp carries no sign, so the direction is taken from the way; an axis without a way stays
  // put.
  float after(float seconds) const {
    const float come = 0.5f * speedUp * seconds * seconds;
    return way > 0 ? come : way < 0 ? -come : 0;
  }
};

}  // namespace

void PBTween::ScaleOut(Ref<SceneObject> target, Vec3 targetScale, float time, const Curve& curve,
                       Action callback) {
  HOTFIX(target, targetScale, time, curve, callback);
  finish(Tween::scale(target, targetScale, time).ease(curve), std::move(callback));
}

void PBTween::PositionOut(Ref<SceneObject> target, Vec3 targetPosition, float time, Ease curve,
                          Action callback) {
  HOTFIX(target, targetPosition, time, curve, callback);
  finish(Tween::move(target, targetPosition, time).ease(curve), std::move(callback));
}

void PBTween::RotationOut(Ref<SceneObject> target, Vec3 targetPosition, float time, const Curve& curve,
                          Action callback) {
  HOTFIX(target, targetPosition, time, curve, callback);
  finish(Tween::rotateWorld(target, targetPosition, time).ease(curve), std::move(callback));
}

void PBTween::FadeOut(Ref<Group> target, float targetOpacity, float time, const Curve& curve,
                      Action callback) {
  HOTFIX(target, targetOpacity, time, curve, callback);
  finish(Tween::opacity(target, targetOpacity, time).ease(curve), std::move(callback));
}

void PBTween::traceObj(Ref<SceneObject> obj, Vec3 startPos, Vec3 endPos, float speedX, float addSpeedX,
                       float speedY, float addSpeedY, Action callback) {
  HOTFIX(obj, startPos, endPos, speedX, addSpeedX, speedY, addSpeedY, callback);
  const Vec3 direction = endPos - startPos;
  const Push x(speedX, addSpeedX, direction.x), y(speedY, addSpeedY, direction.y);
  const float time = std::max(x.time, y.time);
  // The glide takes the average speed of the axis that pushes longer: 5 speed-up over 2 seconds
  // gives 0.5 * 5 * 2 = 5. If both push equally long, it is raised by the square root of 2.
  float glide = 0.5f * (x.time >= y.time ? addSpeedX * x.time : addSpeedY * y.time);
  if (x.time == y.time) glide *= 1.4142135f;
  Tween::run(obj, time,
             [=](float part) {
               // The shorter axis is held at its own time below, so it waits at the end of its
               // push while the other goes on.
               const float now = part * time;
               // Read afresh on each step, so the push changes x and y and leaves the depth alone.
               const float depth = obj->worldPosition().z;
               obj->setWorldPosition({startPos.x + x.after(std::min(now, x.time)),
                                      startPos.y + y.after(std::min(now, y.time)), depth});
             })
      .ease(Ease::Linear)
      .then([=] {
        const float left = Vec2::distance(obj->worldPosition().xy(), endPos.xy());
        // With 30 left at a glide of 5 the rest takes 6 seconds. The glide is 0 when neither axis
        // has a way, and the test avoids dividing by it.
        const float rest = glide > 0 ? left / glide : 0;
        OrlDebug::LogError(str("时间", rest, "速度", glide, "距离", left));
        finish(Tween::moveWorld(obj, endPos, rest).ease(Ease::Linear), callback);
      });
}

Sequence PBTween::flyToTarget(Ref<SceneObject> obj, Vec3 start, Vec3 target, float time, Action callback) {
  HOTFIX_VALUE(obj, start, target, time, callback);
  Sequence flight(obj);
  // The bow comes from the two easings: at half the time the height has covered half its way, the
  // OutQuad move across already three quarters. Both last equally long, so the callback on the
  // second marks the end of the flight.
  flight.append(Tween::moveWorldY(obj, target.y, time).ease(Ease::Linear));
  Tween across = Tween::moveWorldX(obj, target.x, time).ease(Ease::OutQuad);
  if (callback) across.then(std::move(callback));
  flight.join(across);
  return flight;
}
