#include "engine/keyboard.h"

#include <SDL.h>

#include <utility>

#include "engine/object.h"

namespace {

Ref<Component> field;
Typist* typist = nullptr;  // the same object; followed only while `field` is there

std::vector<std::function<void(Typist&)>> waiting;

Typist* reader() {
  return field && field->active() ? typist : nullptr;
}

void leave() {
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_StopTextInput();
  const Ref<Component> left = std::exchange(field, nullptr);
  if (left) guarded([] { std::exchange(typist, nullptr)->keyboardGone(); });
}

void placeInputMethod() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  const Rect place = typist->typingPlace();
  int height = 0;
  if (SDL_Window* window = SDL_GetKeyboardFocus()) SDL_GetWindowSize(window, nullptr, &height);
  const SDL_Rect below{int(place.x), height - int(place.top()), int(place.w), int(place.h)};
  SDL_SetTextInputRect(&below);
}

}  // namespace

void Keyboard::deliver() {
  if (field && !field->active()) leave();
  for (const auto& tell : std::exchange(waiting, {}))
    if (Typist* now = reader()) guarded([&] { tell(*now); });
  if (reader()) placeInputMethod();
}

void Keyboard::give(Component& taker, Typist& reads) {
  if (field == &taker) return;
  leave();
  field = taker;
  typist = &reads;
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_StartTextInput();
}

void Keyboard::take(const Component& from) {
  if (field == &from) leave();
}

Ref<Component> Keyboard::owner() {
  return reader() ? field : nullptr;
}

void Keyboard::type(const std::string& text) {
  waiting.push_back([text](Typist& reader) { reader.typed(text); });
}

void Keyboard::compose(const std::string& text, int cursor) {
  waiting.push_back([text, cursor](Typist& reader) { reader.composing(text, cursor); });
}

void Keyboard::press(const KeyPress& press) {
  waiting.push_back([press](Typist& reader) { reader.keyPressed(press); });
}

void Keyboard::touched(const Ref<SceneObject>& hit) {
  if (field && (!hit || !hit->isInside(field->object()))) leave();
}
