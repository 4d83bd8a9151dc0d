// How touches find their handlers.
#include "engine/press.h"

#include <algorithm>

#include "engine/camera.h"
#include "engine/keyboard.h"
#include "engine/pointer.h"

namespace {

using Handler = void (Component::*)(const PointerEvent&);

constexpr unsigned pressing = hDown | hUp | hClick;
constexpr unsigned dragging = hBeginDrag | hDrag | hEndDrag;
// Who was told that something begins is told of its end, though hidden meanwhile: else a held button would
// count on.
constexpr unsigned ending = hUp | hExit | hEndDrag;
constexpr float dragThreshold = 10;  // interface units

bool takes(const Component& component, unsigned calls) {
  return component.type().handles & calls && component.active();
}
bool hears(const Component& component, unsigned call) {
  return takes(component, call) || (component.type().handles & call & ending && component.enabled());
}

// The object that was hit, or the nearest one above it that has a handler.
Ref<SceneObject> takerOf(const Ref<SceneObject>& hit, unsigned calls) {
  for (SceneObject* object = hit.get(); object; object = object->parent())
    if (object->has(calls))
      for (const auto& component : object->components())
        if (takes(*component, calls)) return object;
  return nullptr;
}

void send(const Ref<SceneObject>& taker, unsigned call, Handler handler, PointerEvent event) {
  if (!taker || !taker->has(call)) return;
  event.world = Input::placeFor(*taker, event.at);
  std::vector<Ref<Component>> takers;  // handlers may change the object
  for (const auto& component : taker->components())
    if (hears(*component, call)) takers.push_back(component.get());
  for (const Ref<Component>& component : takers)
    if (component && hears(*component, call)) guarded([&] { ((*component).*handler)(event); });
}

Ref<SceneObject> topmost(Vec2 at) {
  const auto hits = Input::under(at);
  return hits.empty() ? nullptr : hits.front();
}

// A touch from its beginning to its end.
class Press {
 public:
  explicit Press(const Touch& touch) {
    event.touch = touch.id;
    event.at = event.pressed = touch.at;
    look();
    Keyboard::touched(event.hit);
    pressed = takerOf(event.hit, pressing);
    dragged = takerOf(event.hit, dragging);
    send(pressed, hDown, &Component::OnPointerDown, event);
  }

  int touch() const { return event.touch; }
  void withholdClick() { clicks = false; }

  void follow(const Touch& touch) {
    event.delta = touch.at - event.at;
    event.at = touch.at;
    look();
    if (event.delta != Vec2{}) drag();
    if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled)
      release(touch.phase == TouchPhase::Ended);
  }

 private:
  void look() {
    event.hit = topmost(event.at);
    enter(takerOf(event.hit, hEnter | hExit));
  }

  void enter(const Ref<SceneObject>& next) {
    if (next == entered) return;
    const Ref<SceneObject> left = std::exchange(entered, next);
    send(left, hExit, &Component::OnPointerExit, event);
    send(next, hEnter, &Component::OnPointerEnter, event);
  }

  void drag() {
    if (!dragged) return;
    if (!moving) {
      if (Vec2::distance(event.at, event.pressed) < dragThreshold * Canvas::scale()) return;
      moving = true;
      letGo();
      send(dragged, hBeginDrag, &Component::OnBeginDrag, event);
    }
    send(dragged, hDrag, &Component::OnDrag, event);
  }

  // What was pressed gets no click when the drag belongs to something else, such as the list around it.
  void letGo() {
    if (pressed == dragged) return;
    send(std::exchange(pressed, nullptr), hUp, &Component::OnPointerUp, event);
  }

  void release(bool byPlayer) {
    const bool clicked = byPlayer && clicks && pressed && takerOf(event.hit, pressing) == pressed;
    send(pressed, hUp, &Component::OnPointerUp, event);
    if (clicked) send(pressed, hClick, &Component::OnPointerClick, event);
    if (moving) send(dragged, hEndDrag, &Component::OnEndDrag, event);
    enter(nullptr);
  }

  PointerEvent event;
  Ref<SceneObject> pressed, dragged, entered;
  bool moving = false, clicks = true;
};

std::vector<Press> presses;

void follow(const Touch& touch) {
  if (touch.phase == TouchPhase::Began) return void(presses.emplace_back(touch));
  const auto press =
      std::find_if(presses.begin(), presses.end(), [&](const Press& p) { return p.touch() == touch.id; });
  if (press == presses.end()) return;
  press->follow(touch);
  if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled) presses.erase(press);
}

void turnWheel() {
  PointerEvent event;
  event.at = event.pressed = Input::pointer();
  event.scroll = Input::wheel();
  event.hit = topmost(event.at);
  send(takerOf(event.hit, hScroll), hScroll, &Component::OnScroll, event);
}

}  // namespace

void withholdClick(int touch) {
  for (Press& press : presses)
    if (press.touch() == touch) press.withholdClick();
}

void sendPointerEvents() {
  for (const Touch& touch : Input::touches()) follow(touch);
  if (Input::wheel() != 0) turnWheel();
}
