#include "engine/slider.h"

#include "engine/pointer.h"

MEMBERS(Slider, Control, change, least, most, whole, vertical, filling, handle, value_, setValue)

void Slider::setValue(float value) {
  value_ = allowed(value);
  place();
}

float Slider::allowed(float value) const {
  if (whole) value = std::round(value);
  return std::clamp(value, std::min(least, most), std::max(least, most));
}

void Slider::OnPointerDown(const PointerEvent& event) {
  Control::OnPointerDown(event);
  follow(event);
}

void Slider::follow(const PointerEvent& event) {
  if (!usable()) return;
  const Ref<SceneObject> on = handle ? handle : filling;
  const SceneObject& bar = on ? *on->parent() : object();
  const Rect box = bar.rect();
  const Vec2 at = bar.fromWorld(event.world) - Vec2{box.x, box.y};
  const float part = vertical ? at.y / std::max(box.h, 1.0f) : at.x / std::max(box.w, 1.0f);
  const float next = allowed(least + std::clamp(part, 0.0f, 1.0f) * (most - least));
  if (next == value_) return;
  setValue(next);
  change(value_);
}

// By the anchors, so that both follow when the bar changes its size.
void Slider::place() {
  const float part = most == least ? 0 : std::clamp((value_ - least) / (most - least), 0.0f, 1.0f);
  const auto hold = [&](SceneObject& on, float from) {
    const Box& box = on.needBox();
    Vec2 low = box.anchorMin, high = box.anchorMax;
    (vertical ? low.y : low.x) = from;
    (vertical ? high.y : high.x) = part;
    if (low != box.anchorMin || high != box.anchorMax) on.setAnchors(low, high);
  };
  if (filling) hold(*filling, 0);
  if (handle) hold(*handle, part);
}
