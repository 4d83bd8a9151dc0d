/*
 * Places a handle to mirror a scroll view, and scrolls that view when the bar is dragged. place()
 * runs with each drawing and reads the view's state, so the view needn't know of its bars.
 */
#include "engine/scrollbar.h"

#include "engine/pointer.h"

MEMBERS(Scrollbar, Visual, view, handle, vertical, hides)

ScrollView* Scrollbar::scrolled() const {
  return view ? view.get() : object().inParents<ScrollView>();
}

void Scrollbar::place() {
  const ScrollView* scroll = scrolled();
  if (!scroll || !handle) return;
  // At least 0.08, to leave something to grab. With 0.25 shown and position 0.5, the handle's
  // anchors span 0.375 to 0.625.
  const float shown = std::clamp(vertical ? scroll->shownPart().y : scroll->shownPart().x, 0.08f, 1.0f);
  handle->setActive(!hides || shown < 1);
  const Vec2 position = scroll->position();
  const float from = std::clamp(vertical ? position.y : position.x, 0.0f, 1.0f) * (1 - shown);
  const Box& box = handle->needBox();
  const Vec2 low = vertical ? Vec2{box.anchorMin.x, from} : Vec2{from, box.anchorMin.y};
  const Vec2 high = vertical ? Vec2{box.anchorMax.x, from + shown} : Vec2{from + shown, box.anchorMax.y};
  // Anchors are set only when they differ, so a resting view causes no layout changes.
  if (low != box.anchorMin || high != box.anchorMax) handle->setAnchors(low, high);
}

void Scrollbar::OnDrag(const PointerEvent& event) {
  ScrollView* scroll = scrolled();
  if (!scroll) return;
  const Rect box = object().rect();
  const Vec2 at = object().fromWorld(event.world) - Vec2{box.x, box.y}, shown = scroll->shownPart();
  const auto part = [](float place, float length, float shown) {
    // Puts the handle's middle under the finger: place 100 of 200 with 0.25 shown gives (0.5 -
    // 0.125) / 0.75 = 0.5. Results outside 0 to 1 are clamped by setPosition.
    return shown < 1 ? (place / length - shown / 2) / (1 - shown) : 0;
  };
  Vec2 position = scroll->position();
  if (vertical)
    position.y = part(at.y, box.h, shown.y);
  else
    position.x = part(at.x, box.w, shown.x);
  scroll->setPosition(position);
  // setPosition doesn't signal by itself, so the drag does, with the position really reached.
  scroll->change(scroll->position());
}
