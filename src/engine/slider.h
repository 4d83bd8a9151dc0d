#pragma once

#include "engine/control.h"

// A value between two others, pulled along a bar.
class Slider : public Control {
 public:
  Signal<float> change;  // by the player's hand only
  float least = 0, most = 1;
  bool whole = false;  // whole numbers only
  bool vertical = false;
  // Both lie on the bar, which is the object around them.
  Ref<SceneObject> filling;  // reaches from the start to the value
  Ref<SceneObject> handle;   // stands at the value

  float value() const { return value_; }
  void setValue(float value);

  void created() override { place(); }
  void draw(Painter&) override { place(); }
  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override { follow(event); }

  static void members(Class&);

 private:
  float allowed(float value) const;
  void follow(const PointerEvent& event);
  void place();

  float value_ = 0;
};
