#pragma once

#include "engine/ease.h"
#include "engine/object.h"

// A component or a scene object, by itself or by a Ref.
struct AnyTarget : AnyRef {
  AnyTarget(const AnyRef& ref) : AnyRef(ref) {}
  AnyTarget(const Target& target) : AnyRef(const_cast<Target*>(&target)) {}
};

// A change over time: Tween::move(window, {0, 100}, 0.3f).ease(Ease::Linear).then(mine([this] { ... }));
// It starts by itself, from the value that it finds when its turn comes, goes on while its object is hidden,
// and ends with it. Completions run on the frame, never inside the call that starts it. A routine can wait
// for it.
class Tween {
 public:
  Tween() = default;  // none; it is over

  using Object = const Ref<SceneObject>&;

  static Tween move(Object object, Vec3 to, float seconds);  // in its parent
  static Tween moveX(Object object, float to, float seconds);
  static Tween moveY(Object object, float to, float seconds);
  static Tween moveWorld(Object object, Vec3 to, float seconds);
  static Tween moveWorldX(Object object, float to, float seconds);
  static Tween moveWorldY(Object object, float to, float seconds);
  static Tween scale(Object object, Vec3 to, float seconds);
  static Tween scale(Object object, float to, float seconds);
  static Tween turn(Object object, float degrees, float seconds);  // about the view axis, the shortest way
  static Tween rotateWorld(Object object, Vec3 degrees, float seconds);
  static Tween size(Object object, Vec2 to, float seconds);

  // Of an image, a text, a sprite and whatever else has a colour; opacity of groups, too.
  template <class T>
  static Tween color(const T& target, Color to, float seconds);
  template <class T>
  static Tween opacity(const T& target, float to, float seconds);
  template <class T>
  static Tween fill(const T& image, float to, float seconds);
  template <class T>
  static Tween scroll(const T& view, Vec2 to, float seconds);

  // Any value: a field of the target, or what a getter and a setter say. They are its methods or take it.
  template <class T, class V, class C>
  static Tween value(const T& target, V C::* field, std::type_identity_t<V> to, float seconds);
  template <class T, class Get, class Set, class V>
  static Tween value(const T& target, Get get, Set set, V to, float seconds);
  // Calls `step` with the part of the way, from 0 to 1.
  static Tween run(AnyTarget owner, float seconds, std::function<void(float part)> step);

  // --- How ---
  Tween& ease(Ease ease);  // OutQuad unless told
  Tween& ease(const Curve& curve);
  Tween& delay(float seconds);
  Tween& loop(int rounds = -1);  // without end unless told
  Tween& yoyo(int rounds = -1);  // every other round goes back
  Tween& relative();             // the target value is a way to go, which adds to other movements
  Tween& by(AnyTarget owner);    // ends with it, too
  Tween& then(std::function<void()> completed);
  Tween& ifStopped(std::function<void()> stopped);

  void stop();  // stays where it is; its completion never runs
  bool running() const;
  bool over() const { return !running(); }

  static void stop(AnyTarget target);  // what changes this component, or this object and its looks
  static void stopBy(AnyTarget owner);

  // What changes.
  class Motion {
   public:
    virtual ~Motion() = default;
    virtual void begin() = 0;
    virtual void show(float part) = 0;
    bool relative = false;
  };

  struct State;

 private:
  friend class Sequence;
  Tween(AnyTarget target, float seconds, std::unique_ptr<Motion> motion);

  std::shared_ptr<State> state;
};

// One after the other: Sequence(*this).append(Tween::scale(icon, 1.2f, 0.1f)).wait(1).call([] { ... });
class Sequence : public Tween {
 public:
  explicit Sequence(AnyTarget owner);  // ends with it, and when all objects that it changes have gone

  Sequence& append(const Tween& tween);
  Sequence& join(const Tween& tween);  // begins together with the one before
  Sequence& wait(float seconds);
  Sequence& call(std::function<void()> action);

 private:
  Sequence& add(const Tween& tween, double at);
};

#include "engine/tween.inl"
