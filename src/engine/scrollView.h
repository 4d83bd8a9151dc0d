#pragma once

#include "engine/visual.h"

// A window onto content that is larger, pulled by the finger. The window is the object around the content,
// and the content grows from its pivot.
class ScrollView : public Visual {
 public:
  Ref<SceneObject> content;  // without one, "view/content"
  Signal<Vec2> change;       // with the position; by the player's hand only, and while it goes on moving
  bool horizontal = false, vertical = true;
  bool inertia = true;  // goes on moving when it is let go
  bool elastic = true;  // can be pulled beyond its ends, and comes back
  float wheelStep = 90;

  // How far it is scrolled: 0 is the left and the bottom, 1 the right and the top.
  Vec2 position() const;
  void setPosition(Vec2 position);
  Vec2 shownPart() const;  // of the whole content; 1 when all of it can be seen
  void toStart();          // the left and the top
  void toEnd();
  void reveal(const SceneObject& child);  // moves as little as that takes
  void stop();
  bool caught();  // a finger stops it; false when it stood nearly still, and what lies there was meant

  void created() override;
  void frame(float seconds) override;
  void hidden() override { stop(); }
  void draw(Painter&) override {}
  // Buttons and icons in the content that take drags themselves may hand them on to these.
  void OnPointerDown(const PointerEvent&) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event) override;

  static void members(Class&);

 private:
  SceneObject* moving() const;
  Rect window() const;  // in the window's own units, like the next two
  Rect contentRect() const;
  Vec2 excess(const Rect& at) const;  // how far it would have to move back to its limits
  void shift(Vec2 by);
  void tell();

  bool held_ = false;
  Vec2 last_;              // place of the finger
  Vec2 pulled_;            // since the last frame
  Vec2 velocity_;          // units in a second
  Ref<ScrollView> outer_;  // gets this drag, which goes across the own direction
};

// Left out of the drawing, with all that is in them: children whose boxes lie outside the window.
class ScrollCells : public Component {
 public:
  static constexpr unsigned marks = hCells;
  static void members(Class&);
};
