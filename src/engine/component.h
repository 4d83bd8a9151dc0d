#pragma once

#include <utility>

#include "engine/class.h"
#include "engine/routine.h"

class SceneObject;
struct PointerEvent;

// What a scene object can do. Operations may be called before any of the calls below.
class Component : public Target {
 public:
  ~Component() override;

  // The object that carries this component.
  SceneObject& object() const;
  const Class& type() const { return *type_; }
  bool enabled() const { return enabled_; }
  void setEnabled(bool on);
  // Switched on, on an object that is active in the scene.
  bool active() const { return shown_; }
  void destroy();  // takes the component off its object

  // The engine's calls. created() runs once, parents first, when the object first becomes active;
  // started() before the first frame in which it is active.
  virtual void created() {}
  virtual void shown() {}
  virtual void started() {}
  virtual void frame(float /*seconds*/) {}
  virtual void lateFrame() {}
  virtual void physics() {}
  virtual void hidden() {}
  virtual void destroyed() {}

  virtual void OnPointerDown(const PointerEvent&) {}
  virtual void OnPointerUp(const PointerEvent&) {}
  virtual void OnPointerClick(const PointerEvent&) {}
  virtual void OnPointerEnter(const PointerEvent&) {}
  virtual void OnPointerExit(const PointerEvent&) {}
  virtual void OnBeginDrag(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent&) {}
  virtual void OnEndDrag(const PointerEvent&) {}
  virtual void OnScroll(const PointerEvent&) {}
  // False lets a touch at this place (in the world) through to what lies below.
  virtual bool IsRaycastLocationValid(Vec2 /*place*/) { return true; }
  // Two colliders, moved by their transforms alone, have met, still meet or have parted.
  virtual void OnTriggerEnter(SceneObject& /*other*/) {}
  virtual void OnTriggerStay(SceneObject& /*other*/) {}
  virtual void OnTriggerExit(SceneObject& /*other*/) {}

  // A child has come, gone, moved in the order, been switched or has another size.
  virtual void childrenChanged() {}
  // After the engine has copied the listed members from another component of the same class.
  virtual void copied(const Component& /*from*/) {}

  // A closure that is kept: it does nothing once this component has gone.
  template <class F>
  auto mine(F call) {
    return [self = Ref<Component>(this), call = std::move(call)]<class... A>(A&&... args) mutable {
      if (self) call(std::forward<A>(args)...);
    };
  }

  // Calls after a time, on a hidden object too; they end with the component.
  template <class B>
  void later(float seconds, void (B::*method)()) {
    repeat(seconds, 0, {static_cast<B*>(this), method});
  }
  void later(float seconds, std::function<void()> call);
  template <class B>
  void every(float first, float interval, void (B::*method)()) {
    repeat(first, interval, {static_cast<B*>(this), method});
  }
  template <class B>
  void cancel(void (B::*method)()) {
    cancel(Delegate<>(static_cast<B*>(this), method));
  }
  void cancelAll();
  template <class B>
  bool waiting(void (B::*method)()) const {
    return waiting(Delegate<>(static_cast<B*>(const_cast<Component*>(this)), method));
  }
  void stopRoutines();

  // The nearest component of that kind on the same object; none when there is none.
  template <class T>
  Found<T> get() const;

  static void members(Class&);

 private:
  friend class SceneObject;
  friend class Loop;
  friend class Routines;
  template <class T>
  friend std::unique_ptr<Component> makeComponent();

  void repeat(float first, float interval, Delegate<> call);
  void cancel(const Delegate<>& call);
  bool waiting(const Delegate<>& call) const;
  void show();
  void hide();

  SceneObject* object_ = nullptr;
  inline static const Class* making = nullptr;  // known inside the constructor already
  const Class* type_ = std::exchange(making, nullptr);
  bool enabled_ = true;
  bool created_ = false;
  bool started_ = false;
  bool shown_ = false;
  bool hasRoutines_ = false;
  uint8_t listed_ = 0;  // in which lists of the frame loop it stands
};

template <class T>
std::unique_ptr<Component> makeComponent() {
  Component::making = &Class::of<T>();
  return std::make_unique<T>();
}

// A call counts as handled when the class, or a base other than Component, overrides it.
#define HANDLES(call, flag)                                                                            \
  (handlesCall<decltype(&Component::call)>([]<class U>(U*) -> decltype(&U::call) { return &U::call; }, \
                                           (T*)nullptr)                                                \
       ? unsigned(flag)                                                                                \
       : 0u)
template <class Plain, class F, class T>
constexpr bool handlesCall(F, T*) {
  if constexpr (std::is_invocable_v<F, T*>)
    return !std::is_same_v<std::invoke_result_t<F, T*>, Plain>;
  else
    return true;  // not public, or overloaded: called in any case
}
template <class T>
constexpr unsigned marksOf() {
  if constexpr (requires { T::marks; })
    return T::marks;
  else
    return 0;
}
template <class T>
unsigned handledCalls() {
  return marksOf<T>() | HANDLES(created, hCreated) | HANDLES(started, hStarted) | HANDLES(shown, hShown) |
         HANDLES(hidden, hHidden) | HANDLES(destroyed, hDestroyed) | HANDLES(frame, hFrame) |
         HANDLES(lateFrame, hLateFrame) | HANDLES(physics, hPhysics) | HANDLES(OnPointerDown, hDown) |
         HANDLES(OnPointerUp, hUp) | HANDLES(OnPointerClick, hClick) | HANDLES(OnPointerEnter, hEnter) |
         HANDLES(OnPointerExit, hExit) | HANDLES(OnBeginDrag, hBeginDrag) | HANDLES(OnDrag, hDrag) |
         HANDLES(OnEndDrag, hEndDrag) | HANDLES(OnScroll, hScroll) |
         HANDLES(IsRaycastLocationValid, hLocation) | HANDLES(OnTriggerEnter, hContact) |
         HANDLES(OnTriggerStay, hContact) | HANDLES(OnTriggerExit, hContact) |
         HANDLES(childrenChanged, hChildren);
}
#undef HANDLES
