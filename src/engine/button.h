#pragma once

#include "engine/control.h"

class Button : public Control {
 public:
  Signal<> click;
  float pressedScale = 0.95f;  // while it is held; 1 keeps the size

  void OnPointerClick(const PointerEvent&) override;
  void copied(const Component& from) override;

  static void members(Class&);

 protected:
  void pressChanged() override;

 private:
  Vec3 heldScale_, restScale_;
};
