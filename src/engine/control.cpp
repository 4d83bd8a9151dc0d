/*
 * Tracks whether a control is held and usable, and lends that look to an image through dress().
 * Every change of the pressed state goes through setPressed(), which reports only real changes.
 */
#include "engine/control.h"

#include "engine/graphic.h"
#include "engine/group.h"

MEMBERS(Control, Visual, interactable, pressedSprite, disabledSprite, pressedColor, usable, pressed)

bool Control::usable() const {
  if (!interactable) return false;
  // Begins with the object itself. A group that is switched off blocks nothing.
  for (const SceneObject* above = &object(); above; above = above->parent())
    if (above->has(hVisual))
      if (const Group* group = above->get<Group>(); group && group->enabled() && !group->interactable)
        return false;
  return true;
}

void Control::dress(Dress& image) const {
  // Being unusable comes before being pressed, even while held.
  if (!usable()) {
    if (disabledSprite)
      image.sprite = &disabledSprite;
    else
      image.tint = Tint::Grey;
  } else if (pressed_) {
    if (pressedSprite) image.sprite = &pressedSprite;
    image.color = image.color * pressedColor;
  }
}

bool Control::hits(Vec2 place) const {
  return touchable && !get<Graphic>() && object().rect().contains(place);
}

void Control::OnPointerDown(const PointerEvent&) {
  if (usable()) setPressed(true);
}
void Control::OnPointerUp(const PointerEvent&) {
  setPressed(false);
}
void Control::hidden() {
  // Otherwise a control hidden while held would still be pressed when it comes back.
  setPressed(false);
}

void Control::setPressed(bool on) {
  if (on == pressed_) return;
  pressed_ = on;
  pressChanged();
}
