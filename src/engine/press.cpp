// How touches find their handlers.
#include "engine/press.h"

#include <algorithm>

#include "engine/camera.h"
#include "engine/keyboard.h"
#include "engine/pointer.h"
#include "engine/scrollView.h"
#include "engine/tappedPlaces.h"
#include "engine/time.h"
#include "engine/touchedSeconds.h"

MEMBERS(Playground, Component)
MEMBERS(Priced, Component)

namespace {

using Handler = void (Component::*)(const PointerEvent&);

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

TappedPlaces tapped;
double seen = 0;  // seconds

// A touch from its beginning to its end.
class Press {
 public:
  explicit Press(const Touch& touch) {
    event.touch = touch.id;
    event.at = event.pressed = touch.at;
    event.hit = Input::topmost(event.at);
    Keyboard::touched(event.hit);
    pressed = pressTaker(event.hit);
    dragged = takerOf(event.hit, dragging);
    const bool glides = catchesList();
    if (tapped.takes(event.at, event.hit) && !glides) take();
  }

  int touch() const { return event.touch; }
  bool stray() const { return !taken; }
  const Ref<SceneObject>& hit() const { return event.hit; }
  void withholdClick() { clicks = false; }
  void outdate(const SceneObject& changed) {
    if (pressed && pressed->isInside(changed)) clicks = false;
  }

  void follow(const Touch& touch) {
    event.delta = touch.at - event.at;
    event.at = touch.at;
    look();
    if (!taken) rest();
    if (event.delta != Vec2{}) drag();
    if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled)
      release(touch.phase == TouchPhase::Ended);
  }

 private:
  void take() {
    taken = true;
    look();
    send(pressed, hDown, &Component::OnPointerDown, event);
  }

  void look() {
    event.hit = Input::topmost(event.at);
    if (taken) enter(takerOf(event.hit, hEnter | hExit));
  }

  void enter(const Ref<SceneObject>& next) {
    if (next == entered) return;
    const Ref<SceneObject> left = std::exchange(entered, next);
    send(left, hExit, &Component::OnPointerExit, event);
    send(next, hEnter, &Component::OnPointerEnter, event);
  }

  // A finger stops a list that glides, and can't have chosen what passes by.
  bool catchesList() const {
    bool caught = false;
    for (SceneObject* above = event.hit.get(); above; above = above->parent())
      if (ScrollView* list = above->get<ScrollView>()) caught |= list->caught();
    return caught;
  }

  // Who rests on something new, or pulls at it, has seen it after all. That is no tap any more.
  void rest() {
    constexpr double enough = 0.5;  // seconds
    event.rested = float(watched() - began);
    if (event.rested >= enough && pressTaker(event.hit) == pressed) takeUp();
  }
  void takeUp() {
    clicks = false;
    tapped.learn(event.pressed, event.hit);
    take();
  }

  float way() const { return Vec2::distance(event.at, event.pressed) / Canvas::scale(); }

  void drag() {
    const bool pulls = way() >= dragThreshold;
    if (pulls && !taken) {
      if (pressed != dragged) pressed = nullptr;
      takeUp();
    }
    if (!dragged) return;
    if (!moving) {
      if (!pulls) return;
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
    if (!taken) return;
    if (way() > TappedPlaces::trembling) tapped.forget();  // he has seen what he has moved
    const bool clicked = byPlayer && clicks && pressed && pressTaker(event.hit) == pressed;
    send(pressed, hUp, &Component::OnPointerUp, event);
    if (clicked) send(pressed, hClick, &Component::OnPointerClick, event);
    if (moving) send(dragged, hEndDrag, &Component::OnEndDrag, event);
    enter(nullptr);
  }

  PointerEvent event;
  double began = watched();
  Ref<SceneObject> pressed, dragged, entered;
  bool taken = false, moving = false, clicks = true;
};

std::vector<Press> presses;

void follow(Touch& touch) {
  if (touch.phase == TouchPhase::Began) presses.emplace_back(touch);
  const auto press =
      std::find_if(presses.begin(), presses.end(), [&](const Press& p) { return p.touch() == touch.id; });
  if (press == presses.end()) return;
  if (touch.phase != TouchPhase::Began) press->follow(touch);
  touch.stray = press->stray();
  touch.hit = press->hit();
  if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled) presses.erase(press);
}

void turnWheel() {
  PointerEvent event;
  event.at = event.pressed = Input::pointer();
  event.scroll = Input::wheel();
  event.hit = Input::topmost(event.at);
  send(takerOf(event.hit, hScroll), hScroll, &Component::OnScroll, event);
}

}  // namespace

Ref<SceneObject> pressTaker(const Ref<SceneObject>& hit) {
  return takerOf(hit, hDown | hUp | hClick);
}

double watched() {
  return seen;
}

void withholdClick(int touch) {
  for (Press& press : presses)
    if (press.touch() == touch) press.withholdClick();
}

void meansAnew(SceneObject& changed) {
  for (Press& press : presses) press.outdate(changed);
  tapped.outdate(changed);
}

void sendPointerEvents(std::vector<Touch>& touches) {
  seen += touchedSeconds(Time::delta);
  tapped.watch();
  for (Touch& touch : touches) follow(touch);
  if (Input::wheel() != 0) turnWheel();
}
