#pragma once

#include "engine/component.h"
#include "engine/signal.h"

// Goes on step by step while it is held; a tap is one step.
class CustomButton : public Component {
 public:
  float holdTime = 0.5f;  // seconds until it repeats
  Signal<> onLongPress;   // each step

  void OnPointerClick(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnLongPress();

  static void members(Class&);
};
