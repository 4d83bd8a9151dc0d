// Touches and keys: what has come from the window since the last frame.
#include "engine/pointer.h"

#include <SDL.h>

#include <algorithm>
#include <set>
#include <utility>

#include "engine/camera.h"
#include "engine/device.h"
#include "engine/keyboard.h"
#include "engine/loop.h"
#include "engine/press.h"

MEMBERS(Touch, void, id, phase, at, delta, stray, hit)
MEMBERS(PointerEvent, void, touch, at, world, delta, pressed, scroll, rested, hit)

namespace {

struct Change {
  int id;
  TouchPhase phase;
  Vec2 at;
};
std::vector<Change> changes;
std::vector<Touch> now;
Vec2 lastPlace;

float steps = 0, newSteps = 0;

std::set<std::string> held, pressed, newlyPressed;

// --- Touches ---

bool isOver(const Touch& touch) {
  return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
}

// A tap can begin and end between two frames. Each of the two gets a frame of its own, so that nobody misses
// it; false puts the change off.
bool take(const Change& change) {
  const auto touch = std::find_if(now.begin(), now.end(), [&](const Touch& t) { return t.id == change.id; });
  if (change.phase == TouchPhase::Began) {
    if (touch != now.end()) return !isOver(*touch);
    now.push_back({.id = change.id, .phase = TouchPhase::Began, .at = change.at});
  } else {
    if (touch == now.end()) return true;
    if (touch->phase == TouchPhase::Began || isOver(*touch)) return false;
    touch->delta += change.at - touch->at;
    touch->at = change.at;
    touch->phase = change.phase;
  }
  return true;
}

void takeTouches() {
  std::erase_if(now, isOver);
  for (Touch& touch : now) touch.phase = TouchPhase::Stationary, touch.delta = {};
  std::vector<Change> later;
  for (const Change& change : std::exchange(changes, {})) {
    const bool blocked =
        std::any_of(later.begin(), later.end(), [&](const Change& one) { return one.id == change.id; });
    if (blocked || !take(change)) later.push_back(change);
  }
  changes.insert(changes.begin(), later.begin(), later.end());
}

const bool taking = Loop::at(Phase::Input, [] {
  takeTouches();
  steps = std::exchange(newSteps, 0);
  pressed = std::exchange(newlyPressed, {});
  Keyboard::deliver();  // before a press may give the keyboard to another field
  sendPointerEvents(now);
});

// --- The window's events ---

// Fingers have long numbers of their own; ours are the lowest free ones.
constexpr SDL_FingerID mouse = -1;
std::vector<SDL_FingerID> fingers;
constexpr SDL_FingerID none = -2;

int numberOf(SDL_FingerID finger) {
  const auto known = std::find(fingers.begin(), fingers.end(), finger);
  return known == fingers.end() ? -1 : int(known - fingers.begin());
}

void touchBy(SDL_FingerID finger, TouchPhase phase, Vec2 at) {
  int id = numberOf(finger);
  if (id < 0 && phase != TouchPhase::Began) return;
  if (id < 0) id = numberOf(none);
  if (id < 0) id = int(fingers.size()), fingers.push_back(none);
  fingers[id] = phase == TouchPhase::Ended ? none : finger;
  Input::touch(id, phase, at);
}

// The window counts from its top.
Vec2 fromWindow(float x, float y) {
  return {x, Screen::size().y - y};
}

void feedFinger(const SDL_TouchFingerEvent& event, TouchPhase phase) {
  if (event.touchId == SDL_MOUSE_TOUCHID) return;
  const Vec2 size = Screen::size();
  touchBy(event.fingerId, phase, fromWindow(event.x * size.x, event.y * size.y));
}

void feedMouse(const SDL_MouseButtonEvent& event) {
  if (event.which == SDL_TOUCH_MOUSEID || event.button != SDL_BUTTON_LEFT) return;
  const TouchPhase phase = event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Began : TouchPhase::Ended;
  touchBy(mouse, phase, fromWindow(float(event.x), float(event.y)));
}

void feedMouse(const SDL_MouseMotionEvent& event) {
  if (event.which == SDL_TOUCH_MOUSEID) return;
  const Vec2 at = fromWindow(float(event.x), float(event.y));
  Input::movePointer(at);
  touchBy(mouse, TouchPhase::Moved, at);
}

void feedKey(const SDL_KeyboardEvent& event) {
  const SDL_Keysym& key = event.keysym;
  const std::string name = key.sym == SDLK_AC_BACK ? "Escape" : SDL_GetKeyName(key.sym);
  const bool down = event.type == SDL_KEYDOWN;
  if (!event.repeat) Input::key(name, down);
  if (down) Keyboard::press({name, bool(key.mod & KMOD_SHIFT), bool(key.mod & (KMOD_CTRL | KMOD_GUI))});
}

void feedComposition(const SDL_TextEditingExtEvent& event) {
  Keyboard::compose(event.text, event.start);
  SDL_free(event.text);
}

void feedWindow(const SDL_WindowEvent& event) {
  if (event.event == SDL_WINDOWEVENT_FOCUS_GAINED) Device::setFocused(true);
  if (event.event != SDL_WINDOWEVENT_FOCUS_LOST) return;
  held.clear();  // their release goes to another window
  Device::setFocused(false);
}

}  // namespace

void Input::feed(const SDL_Event& event) {
  switch (event.type) {
    case SDL_FINGERDOWN:
      return feedFinger(event.tfinger, TouchPhase::Began);
    case SDL_FINGERMOTION:
      return feedFinger(event.tfinger, TouchPhase::Moved);
    case SDL_FINGERUP:
      return feedFinger(event.tfinger, TouchPhase::Ended);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      return feedMouse(event.button);
    case SDL_MOUSEMOTION:
      return feedMouse(event.motion);
    case SDL_MOUSEWHEEL:
      return turnWheel(event.wheel.preciseY);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return feedKey(event.key);
    case SDL_TEXTINPUT:
      return Keyboard::type(event.text.text);
    case SDL_TEXTEDITING:
      return Keyboard::compose(event.edit.text, event.edit.start);
    case SDL_TEXTEDITING_EXT:
      return feedComposition(event.editExt);
    case SDL_WINDOWEVENT:
      return feedWindow(event.window);
    case SDL_APP_WILLENTERBACKGROUND:
      return Device::setPaused(true);
    case SDL_APP_DIDENTERFOREGROUND:
      return Device::setPaused(false);
  }
}

void Input::touch(int id, TouchPhase phase, Vec2 at) {
  changes.push_back({id, phase, at});
  if (id == 0) lastPlace = at;
}

void Input::movePointer(Vec2 at) {
  lastPlace = at;
}

void Input::turnWheel(float steps) {
  newSteps += steps;
}

void Input::key(const std::string& name, bool down) {
  if (!down) return void(held.erase(name));
  held.insert(name);
  newlyPressed.insert(name);
}

const std::vector<Touch>& Input::touches() {
  return now;
}
Vec2 Input::pointer() {
  return lastPlace;
}
float Input::wheel() {
  return steps;
}
bool Input::keyDown(const std::string& name) {
  return pressed.contains(name);
}
bool Input::keyHeld(const std::string& name) {
  return held.contains(name) || pressed.contains(name);
}
