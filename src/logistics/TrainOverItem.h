#pragma once

#include "engine/component.h"

class TrainBody;

// Lets the player unload carriages by sweeping a finger over them.
class TrainOverItem : public Component {
 public:
  void OnPointerClick(const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  bool touched();  // by the first finger
  bool fits();     // into the warehouse
  void collect();
  void frame(float seconds) override;
  static void members(Class&);

 private:
  Bound<TrainBody> body;
  bool chooseThis = false;  // the finger is on it
};
