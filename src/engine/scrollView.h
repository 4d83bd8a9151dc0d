#pragma once

#include "engine/component.h"

// A window onto content that is larger, pulled by the finger.
class ScrollView : public Component {
 public:
  Signal<Vec2> moved;        // with the new position, whoever moves it
  Ref<SceneObject> content;  // what moves; its parent is the window. Without one, "view/content"
  bool horizontal = false, vertical = true;
  bool inertia = true;  // goes on moving when it is let go
  bool elastic = true;  // can be pulled beyond its ends, and comes back
  float wheelStep = 90;

  // How far it is scrolled: 0 is the left and the bottom, 1 the right and the top.
  Vec2 position() const;
  void setPosition(Vec2 position);
  void toStart();  // the left or the top
  void toEnd();
  void reveal(const SceneObject& child);  // as little as needed
  void stop();
  Vec2 velocity() const { return velocity_; }

  static void members(Class&);

 private:
  Vec2 velocity_;
};

// A thin bar that shows where a scroll view is; its handle can be pulled.
class Scrollbar : public Component {
 public:
  Ref<ScrollView> view;  // without one, the nearest above
  Ref<SceneObject> handle;
  bool vertical = true;

  static void members(Class&);
};
