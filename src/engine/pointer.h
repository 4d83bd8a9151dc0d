#pragma once

#include "engine/object.h"

union SDL_Event;

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

// A finger on the screen; the mouse is touch 0.
struct Touch {
  int id = 0;
  TouchPhase phase = TouchPhase::Began;
  Vec2 at;     // pixels from the bottom left
  Vec2 delta;  // since the last frame
};

// What the pointer handlers of components get.
struct PointerEvent {
  int touch = 0;
  Vec2 at;       // screen pixels from the bottom left
  Vec2 world;    // the same place in the world, or in the interface's units
  Vec2 delta;    // since the last event, in screen pixels
  Vec2 pressed;  // where the touch began
  float scroll = 0;
  Ref<SceneObject> hit;  // the topmost object there
};

// Touches, keys and what lies under a point.
class Input {
 public:
  static const std::vector<Touch>& touches();
  static float wheel();
  static bool keyDown(const std::string& name);  // went down in this frame: "Escape", "Return", "A"...
  static bool keyHeld(const std::string& name);

  // Everything touchable at a screen point, topmost first: interface objects, then colliders.
  static std::vector<Ref<SceneObject>> under(Vec2 screen);
  static std::vector<Ref<SceneObject>> interfaceUnder(Vec2 screen);
  static bool overInterface(Vec2 screen);

  // The window hands on each of its events before the frame.
  static void feed(const SDL_Event& event);
};
