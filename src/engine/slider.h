#pragma once

#include "engine/control.h"

// A value between two others, pulled along a bar.
class Slider : public Control {
 public:
  Signal<float> change;  // by the player's hand only
  float least = 0, most = 1;
  bool whole = false;  // whole numbers only
  bool vertical = false;
  Ref<SceneObject> filling;  // reaches from the start to the value
  Ref<SceneObject> handle;   // lies at the value

  float value() const { return value_; }
  void setValue(float value);

  void created() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent&) override {}
  void OnDrag(const PointerEvent& event) override;

  static void members(Class&);

 private:
  void follow(const PointerEvent& event);
  void place();
  float value_ = 0;
};
