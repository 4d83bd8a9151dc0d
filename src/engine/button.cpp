#include "engine/button.h"

#include "engine/object.h"

MEMBERS(Button, Control, click, pressedScale)

void Button::OnPointerClick(const PointerEvent&) {
  if (usable()) click();
}

// Whoever changes the scale meanwhile, such as the effect of a closing window, has the last word.
void Button::pressChanged() {
  SceneObject& own = object();
  if (pressed()) {
    restScale_ = own.scale();
    heldScale_ = {restScale_.x * pressedScale, restScale_.y * pressedScale, restScale_.z};
    own.setScale(heldScale_);
  } else if (own.scale() == heldScale_) {
    own.setScale(restScale_);
  }
}

void Button::copied(const Component& from) {
  const auto& button = static_cast<const Button&>(from);
  if (button.pressed() && object().scale() == button.heldScale_) object().setScale(button.restScale_);
}
