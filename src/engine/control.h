#pragma once

#include "engine/component.h"
#include "engine/sprite.h"

// What a player operates: buttons, switches, fields.
class Control : public Component {
 public:
  static constexpr unsigned marks = hControl;

  bool interactable = true;
  bool usable() const;  // and all groups around it allow it

  // How the image on the same object looks while it is held or disabled.
  Sprite pressedSprite, disabledSprite;  // its own where there is none; a disabled one turns grey then
  Color pressedColor{0.88f, 0.88f, 0.88f, 1};

  bool pressed() const { return pressed_; }

  void OnPointerDown(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent&) override;
  void hidden() override;

  static void members(Class&);

 protected:
  virtual void pressChanged() {}

 private:
  void setPressed(bool on);
  bool pressed_ = false;
};
