#pragma once

#include "engine/tween.h"

class Group;

template <>
struct Read<std::optional<Vec3>> {
  static void into(std::optional<Vec3>& out, const Source& source) {
    Read<Vec3>::into(out.emplace(), source);
  }
};

// What a motion of a window's panel begins and ends with.
struct PB {
  std::optional<Vec3> startPosition, endPosition;  // without one the panel's own place
  Vec3 startScale{1, 1, 1}, endScale{1, 1, 1};
  Vec3 startRotation, endRotation;
  float durationTime = 0.25f;
  Curve curve;                                           // of the scale
  float startAlpha = 0, endAlpha = 1, alphaTime = 0.2f;  // of the close button

  static void members(Class&);
};

// Lets a window's panel appear and go, and flies an icon to its place. It stands on the window's first child.
class EffectsManager : public Component {
 public:
  using Action = std::function<void()>;

  Ref<SceneObject> Plan;      // the panel
  Ref<SceneObject> Node;      // shown with it
  Ref<SceneObject> btnClose;  // can't be pressed while the panel moves
  PB Turnin{.startScale = {0.6f, 0.6f, 1}, .curve = Curve::smooth({{0, 0}, {0.7f, 1.08f}, {1, 1}})};
  PB Turnout{
      .endScale = {0.6f, 0.6f, 1}, .durationTime = 0.15f, .startAlpha = 1, .endAlpha = 0, .alphaTime = 0.15f};
  PB TurnFly;
  Ref<SceneObject> testobj, targetObj;          // the icon and where it goes
  Vec2 speedX{2000, 3000}, speedY{2000, 3000};  // top speed and how fast it is reached
  float flyDurationTime = 0.5f;

  // Both ignore a repeated call within 300 ms; then no callback runs. The main screen's buttons, which
  // FromMainUI sends away, come back by themselves, whatever ControlBtn says.
  void Open(Action callback, bool FromMainUI, Action RequestCallback);
  void Close(Action callback, bool ControlBtn);
  void DoOpen(Action callback, Action RequestCallback,
              int type);  // type 0 ends with the scale, else with the move
  void DoClose(Action callback, int type);
  void CloseTween(Action callback);
  void Fly(Action callback);
  void FlyObj(Action callback);
  void DoFly(Action callback);

  static void members(Class&);

 private:
  void lockClose(float from, float to, float seconds);
  void releaseClose();
  void turn(const PB& way, int type, Action done);

  Ref<Group> canvasGroup;  // of the close button
};
