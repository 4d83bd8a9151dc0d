#pragma once

#include "engine/control.h"

class Button : public Control {
 public:
  Signal<> click;
  float pressedScale = 0.95f;  // 1 keeps the size

  void OnPointerClick(const PointerEvent&) override;
  void copied(const Component& from) override;

  static void members(Class&);

 protected:
  void pressChanged() override;

 private:
  Vec3 restScale_;  // while it is pressed
};
