#pragma once

#include "engine/object.h"
#include "engine/pointer.h"

// A picture that follows the finger and returns to its place.
class IconDrag : public Component {
 public:
  void OnScroll(const PointerEvent&) override {}
  void shown() override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent&) override {}
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

  virtual void ExitPointer(const PointerEvent&) {}  // ends a press or a drag without any effect
  void SetDraggedPosition(const PointerEvent& eventData);
  void updateDragPosition(const PointerEvent& eventData);

  static void members(Class&);

 protected:
  Vec3 basePos;  // where it rests, in the world
  bool dragFlag = false;
  bool pointerdown = false;

  static bool onScreen(Vec2 at);
};
