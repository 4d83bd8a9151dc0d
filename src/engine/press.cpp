// How touches find their handlers.
#include "engine/press.h"

#include <algorithm>
#include <optional>

#include "engine/camera.h"
#include "engine/keyboard.h"
#include "engine/pointer.h"
#include "engine/time.h"

MEMBERS(Playground, Component)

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

// The interface covers the world, which takes longer to search.
Ref<SceneObject> topmost(Vec2 at) {
  auto hits = Input::interfaceUnder(at);
  if (hits.empty()) hits = Input::under(at);
  return hits.empty() ? nullptr : hits.front();
}

// --- Taps that are quicker than the eye ---

// What a player takes for one thing: the whole map, a playground, a button.
Ref<SceneObject> thingAt(const Ref<SceneObject>& hit) {
  if (!hit) return nullptr;
  if (!hit->inParents<Canvas>()) return hit->root();
  if (const Playground* ground = hit->inParents<Playground>()) return ground->object();
  return takerOf(hit, pressing);
}

struct Tap {
  Vec2 at;
  Ref<SceneObject> meant;  // none once it has gone, or does something else
  double time = 0;

  bool outdate(const SceneObject& changed) {
    if (!meant || !meant->isInside(changed)) return false;
    meant = nullptr;
    return true;
  }
};
std::vector<Tap> taps;  // of the last moment
double watched = 0;     // seconds

// Who taps again at once means what stood there a moment ago. This is that tap, if something else has taken
// the place since.
const Tap* outdatedTap(Vec2 at) {
  constexpr double moment = 0.5;
  constexpr float trembling = 80;  // interface units
  std::erase_if(taps, [](const Tap& tap) { return watched - tap.time > moment; });
  const auto last = std::find_if(taps.rbegin(), taps.rend(), [&](const Tap& tap) {
    return Vec2::distance(tap.at, at) < trembling * Canvas::scale();
  });
  if (last == taps.rend() || (last->meant && last->meant == thingAt(topmost(last->at)))) return nullptr;
  return &*last;
}

// A touch from its beginning to its end.
class Press {
 public:
  explicit Press(const Touch& touch) {
    event.touch = touch.id;
    event.at = event.pressed = touch.at;
    event.hit = topmost(event.at);
    Keyboard::touched(event.hit);
    pressed = takerOf(event.hit, pressing);
    dragged = takerOf(event.hit, dragging);
    const Ref<SceneObject> thing = thingAt(event.hit);
    const Tap* before = outdatedTap(event.at);
    const bool stray = before && (!thing || thing != before->meant);
    if (thing || stray) tap = {event.at, stray ? before->meant : thing};
    if (!stray) take();
  }

  int touch() const { return event.touch; }
  bool stray() const { return !taken; }
  const Ref<SceneObject>& hit() const { return event.hit; }
  void withholdClick() { clicks = false; }
  void outdate(const SceneObject& changed) {
    if (tap && tap->outdate(changed)) clicks = false;
  }

  void follow(const Touch& touch) {
    event.delta = touch.at - event.at;
    event.at = touch.at;
    look();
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
    event.hit = topmost(event.at);
    if (taken) enter(takerOf(event.hit, hEnter | hExit));
  }

  void enter(const Ref<SceneObject>& next) {
    if (next == entered) return;
    const Ref<SceneObject> left = std::exchange(entered, next);
    send(left, hExit, &Component::OnPointerExit, event);
    send(next, hEnter, &Component::OnPointerEnter, event);
  }

  void drag() {
    const bool pulls = Vec2::distance(event.at, event.pressed) >= dragThreshold * Canvas::scale();
    if (pulls && !taken) takeUp();
    if (!dragged) return;
    if (!moving) {
      if (!pulls) return;
      moving = true;
      letGo();
      send(dragged, hBeginDrag, &Component::OnBeginDrag, event);
    }
    send(dragged, hDrag, &Component::OnDrag, event);
  }

  // Who pulls at something has seen it.
  void takeUp() {
    tap.reset();
    clicks = false;
    if (pressed != dragged) pressed = nullptr;
    take();
  }

  // What was pressed gets no click when the drag belongs to something else, such as the list around it.
  void letGo() {
    if (pressed == dragged) return;
    send(std::exchange(pressed, nullptr), hUp, &Component::OnPointerUp, event);
  }

  void release(bool byPlayer) {
    if (tap && !moving) taps.push_back({tap->at, tap->meant, watched});
    if (!taken) return;
    const bool clicked = byPlayer && clicks && pressed && takerOf(event.hit, pressing) == pressed;
    send(pressed, hUp, &Component::OnPointerUp, event);
    if (clicked) send(pressed, hClick, &Component::OnPointerClick, event);
    if (moving) send(dragged, hEndDrag, &Component::OnEndDrag, event);
    enter(nullptr);
  }

  PointerEvent event;
  Ref<SceneObject> pressed, dragged, entered;
  std::optional<Tap> tap;  // none where nothing is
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
  event.hit = topmost(event.at);
  send(takerOf(event.hit, hScroll), hScroll, &Component::OnScroll, event);
}

}  // namespace

void withholdClick(int touch) {
  for (Press& press : presses)
    if (press.touch() == touch) press.withholdClick();
}

void meansAnew(const SceneObject& changed) {
  for (Press& press : presses) press.outdate(changed);
  for (Tap& tap : taps) tap.outdate(changed);
}

void sendPointerEvents(std::vector<Touch>& touches) {
  constexpr float drawn = 0.1f;  // a frame that takes longer shows nothing new meanwhile
  watched += std::min(Time::realDelta, drawn);
  for (Touch& touch : touches) follow(touch);
  if (Input::wheel() != 0) turnWheel();
}
