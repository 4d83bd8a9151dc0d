/*
 * Scrolls content inside a window by moving the content object itself. Pointer events shift it
 * directly, while frame() measures the finger's speed during a drag and afterwards lets the
 * content glide and draws it back. Everything is measured in the space of the content's parent,
 * and excess() is the one place that knows the limits. Where nothing may stick out, a shift is
 * followed by a second one by excess().
 */
#include "engine/scrollView.h"

#include "engine/pointer.h"

MEMBERS(ScrollView, Visual, content, change, horizontal, vertical, inertia, elastic, wheelStep, position,
        setPosition, toStart, toEnd, stop)
MEMBERS(ScrollCells, Component)

namespace {

// One axis: how far [low, high] must move to lie within its limits around a window. Content that is smaller
// than the window stays at the start: the low end, or the high one.
float back(float low, float high, float windowLow, float windowHigh, bool startsHigh) {
  if (high - low <= windowHigh - windowLow) return startsHigh ? windowHigh - high : windowLow - low;
  if (low > windowLow) return windowLow - low;
  if (high < windowHigh) return windowHigh - high;
  return 0;
}

}  // namespace

// --- Places ---

SceneObject* ScrollView::moving() const {
  return content ? content.get() : object().find("view/content");
}

Rect ScrollView::window() const {
  const SceneObject* own = moving();
  return own ? own->parent()->rect() : Rect{};
}

Rect ScrollView::contentRect() const {
  const SceneObject* own = moving();
  if (!own) return {};
  const Rect box = own->rect();
  const Vec3 at = own->position(), scale = own->scale();
  return {at.x + box.x * scale.x, at.y + box.y * scale.y, box.w * scale.x, box.h * scale.y};
}

Vec2 ScrollView::excess(const Rect& at) const {
  const Rect view = window();
  return {horizontal ? back(at.x, at.right(), view.x, view.right(), false) : 0,
          vertical ? back(at.y, at.top(), view.y, view.top(), true) : 0};
}

// With a window from 0 to 100 and content 300 high, 200 are hidden: content at -200 gives 1, the
// top, and at 0 gives 0. When nothing is hidden it answers the start, 0 and 1.
Vec2 ScrollView::position() const {
  const Rect view = window(), own = contentRect();
  const Vec2 hiddenPart = own.size() - view.size();
  return {hiddenPart.x > 0.01f ? (view.x - own.x) / hiddenPart.x : 0,
          hiddenPart.y > 0.01f ? (view.y - own.y) / hiddenPart.y : 1};
}

Vec2 ScrollView::shownPart() const {
  const Vec2 view = window().size(), own = contentRect().size();
  return {own.x > view.x ? view.x / own.x : 1, own.y > view.y ? view.y / own.y : 1};
}

void ScrollView::setPosition(Vec2 position) {
  stop();
  const Rect view = window(), own = contentRect();
  const Vec2 hiddenPart = own.size() - view.size();
  const Vec2 part{std::clamp(position.x, 0.0f, 1.0f), std::clamp(position.y, 0.0f, 1.0f)};
  // The reverse of position(): 1 with 200 hidden puts the low edge 200 below the window's.
  const Vec2 corner = Vec2{view.x, view.y} - part * hiddenPart;
  const Vec2 by{horizontal ? corner.x - own.x : 0, vertical ? corner.y - own.y : 0};
  shift(by);
  // Needed for content smaller than the window, which belongs at its start whatever position was
  // asked for.
  shift(excess(contentRect()));
}

void ScrollView::toStart() {
  setPosition({0, 1});
}
void ScrollView::toEnd() {
  setPosition({1, 0});
}

void ScrollView::reveal(const SceneObject& child) {
  SceneObject* own = moving();
  if (!own) return;
  stop();
  const Rect view = window(), at = own->parent()->toWorld().inverse().bounds(child.worldRect());
  const auto way = [](float low, float high, float windowLow, float windowHigh) {
    // A child from 120 to 150 in a window from 0 to 100 moves by -50. One that sticks out on both
    // sides is aligned at its low side.
    return low < windowLow ? windowLow - low : high > windowHigh ? windowHigh - high : 0;
  };
  shift({horizontal ? way(at.x, at.right(), view.x, view.right()) : 0,
         vertical ? way(at.y, at.top(), view.y, view.top()) : 0});
  shift(excess(contentRect()));
}

void ScrollView::shift(Vec2 by) {
  SceneObject* own = moving();
  if (own && by != Vec2{}) own->setPosition(own->position() + Vec3(by));
}

// --- Moving ---

void ScrollView::created() {
  content = moving();
  if (content) content->need<ScrollCells>();
}

// Also lets go of a drag: OnDrag does nothing more until the next OnBeginDrag.
void ScrollView::stop() {
  velocity_ = pulled_ = {};
  held_ = false;
}

void ScrollView::tell() {
  change(position());
}

void ScrollView::OnPointerDown(const PointerEvent&) {
  velocity_ = {};
}

// Stops the gliding in either case. It has to be asked before OnPointerDown, which clears the
// speed as well.
bool ScrollView::caught() {
  constexpr float slow = 150;  // units in a second
  return std::exchange(velocity_, {}).length() > slow;
}

// Icons pass their drags on to the list around them, also to one that is switched off because it is short.
void ScrollView::OnBeginDrag(const PointerEvent& event) {
  if (!enabled()) return;
  const Vec2 way = event.at - event.pressed;
  const bool across = std::abs(way.x) > std::abs(way.y);
  // A drag of (30, 10) goes across, so a list that is only vertical gives it to the nearest scroll
  // view above. That one then gets the whole drag up to its end. If there is none, this view keeps
  // it.
  if (!(across ? horizontal : vertical) && object().parent())
    outer_ = object().parent()->inParents<ScrollView>();
  else
    outer_ = nullptr;
  if (outer_) return outer_->OnBeginDrag(event);
  stop();
  held_ = true;
  last_ = event.world;
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (outer_) return outer_->OnDrag(event);
  SceneObject* own = moving();
  if (!held_ || !own) return;
  const Affine toWindow = own->parent()->toWorld().inverse();
  // Both places go through the same transform, so the difference is in the window's units whatever
  // its scale.
  Vec2 by = toWindow(event.world) - toWindow(std::exchange(last_, event.world));
  by = {horizontal ? by.x : 0, vertical ? by.y : 0};
  const Vec2 beyond = excess(contentRect());
  // `beyond` points back to the limits, so a negative product means pulling further out: 10 then
  // counts as 4.
  if (beyond.x * by.x < 0) by.x *= 0.4f;  // harder to pull the farther it is out
  if (beyond.y * by.y < 0) by.y *= 0.4f;
  shift(by);
  if (!elastic) shift(excess(contentRect()));
  pulled_ += by;
  tell();
}

void ScrollView::OnEndDrag(const PointerEvent& event) {
  if (outer_) return std::exchange(outer_, nullptr)->OnEndDrag(event);
  held_ = false;
  if (!inertia) velocity_ = {};
}

void ScrollView::OnScroll(const PointerEvent& event) {
  stop();
  const float way = event.scroll * wheelStep;
  shift(vertical ? Vec2{0, -way} : Vec2{way, 0});
  shift(excess(contentRect()));
  tell();
}

void ScrollView::frame(float seconds) {
  if (seconds <= 0) return;
  if (held_) {
    // A share of the new speed is mixed in, a quarter at 60 frames a second and all of it from
    // 1/15 second on. A finger that rests before letting go thus brings the speed down.
    velocity_ = lerp(velocity_, std::exchange(pulled_, {}) / seconds, std::min(1.0f, seconds * 15));
    return;
  }
  const Vec2 beyond = excess(contentRect());
  if (velocity_ == Vec2{} && beyond == Vec2{}) return;

  // Slows down on the way, and much faster beyond the limits, from where it is drawn back.
  const auto slowed = [&](float speed, float out) {
    // Within the limits 13.5% of the speed is left after a second. Below 10 it becomes 0, so that
    // gliding comes to an end.
    speed *= std::pow(out == 0 ? 0.135f : 0.00001f, seconds);
    return std::abs(speed) < 10 ? 0 : speed;
  };
  velocity_ = {slowed(velocity_.x, beyond.x), slowed(velocity_.y, beyond.y)};
  // At 60 frames a second about 18% of the way back is covered each frame. The last half unit goes
  // in one step, or it would never quite arrive.
  const float pull = elastic ? 1 - std::exp(-12 * seconds) : 1;
  const auto drawnBack = [&](float out) { return std::abs(out) < 0.5f ? out : out * pull; };
  shift(velocity_ * seconds + Vec2{drawnBack(beyond.x), drawnBack(beyond.y)});
  if (!elastic) shift(excess(contentRect()));
  tell();
}
