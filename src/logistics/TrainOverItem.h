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
  void frame(float seconds) override;
  static void members(Class&);

 private:
  bool touched() const;
  bool fits() const;
  void collect();

  Bound<TrainBody> body;
  bool chooseThis = false;  // the finger is on it
};
