#pragma once

#include "engine/visual.h"

// How an image is drawn at the moment.
struct Dress {
  const Sprite* sprite;
  Color color;
  Tint tint;
};

// What a player operates: buttons, switches, fields.
class Control : public Visual {
 public:
  static constexpr unsigned marks = Visual::marks | hControl;

  bool interactable = true;
  // How the image on the same object looks while it is held or disabled. Without a sprite it keeps its own,
  // and a disabled one is grey.
  Sprite pressedSprite, disabledSprite;
  Color pressedColor{0.88f, 0.88f, 0.88f, 1};

  bool usable() const;  // interactable, and so are all groups around it
  bool pressed() const { return pressed_; }
  void dress(Dress& image) const;

  void draw(Painter&) override {}
  // Without a picture of its own it is touched wherever its box is.
  bool hits(Vec2 place) const override;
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
