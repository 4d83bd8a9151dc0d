#pragma once

#include "engine/object.h"

union SDL_Event;

ENUM(TouchPhase, Began, Moved, Stationary, Ended, Canceled)

// A finger on the screen. Fingers are numbered from 0; the mouse is touch 0.
struct Touch {
  int id = 0;
  TouchPhase phase = TouchPhase::Began;
  Vec2 at;               // pixels from the bottom left
  Vec2 delta;            // since the last frame
  bool stray = false;    // a tap too many, at something that has just appeared: nobody was pressed
  Ref<SceneObject> hit;  // the topmost object there, which alone can have been meant

  static void members(Class&);
};

// What the pointer handlers of components get.
struct PointerEvent {
  int touch = 0;
  Vec2 at;       // screen pixels from the bottom left
  Vec2 world;    // the same place in the world, or in the interface's units
  Vec2 delta;    // since the last event, in screen pixels
  Vec2 pressed;  // where the touch began
  float scroll = 0;
  float rested = 0;      // seconds that the finger was there before the press was taken
  Ref<SceneObject> hit;  // the topmost object there

  static void members(Class&);
};

// Touches, keys and what lies under a point.
class Input {
 public:
  static const std::vector<Touch>& touches();
  static Vec2 pointer();                         // where the mouse is, or the first finger was last
  static float wheel();                          // steps in this frame, upwards
  static bool keyDown(const std::string& name);  // went down in this frame: "Escape", "Return", "A"...
  static bool keyHeld(const std::string& name);

  // Everything touchable at a screen point, topmost first: interface objects, then colliders. A touch reaches
  // only the first: the others are covered.
  static std::vector<Ref<SceneObject>> under(Vec2 screen);
  static Ref<SceneObject> topmost(Vec2 screen);
  static std::vector<Ref<SceneObject>> interfaceUnder(Vec2 screen);
  // A screen point in the units in which this object's world position is given: the interface's or the map's.
  static Vec2 placeFor(const SceneObject& object, Vec2 screen);

  // --- From the window, and from tests: seen in the next frame ---
  static void feed(const SDL_Event& event);
  static void touch(int id, TouchPhase phase, Vec2 at);
  static void movePointer(Vec2 at);  // without a button
  static void turnWheel(float steps);
  static void key(const std::string& name, bool down);
};
