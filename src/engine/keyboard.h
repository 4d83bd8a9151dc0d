#pragma once

#include <string>

#include "engine/component.h"

struct KeyPress {
  std::string key;  // "Return", "Backspace", "Left", "A", ...
  bool shift = false;
  bool control = false;  // or command
};

// What an input field gets while it has the keyboard.
class Typist {
 public:
  virtual ~Typist() = default;
  virtual void typed(const std::string& text) = 0;
  // The unfinished text of an input method, with the cursor in it, counted in characters; empty when it is
  // over. What comes of it is typed.
  virtual void composing(const std::string& text, int cursor) = 0;
  virtual void keyPressed(const KeyPress& press) = 0;  // again and again while it is held
  virtual void keyboardGone() {}                       // to another field, or to none
  virtual Rect typingPlace() const = 0;                // on the screen; the input method opens beside it
};

// Who gets what is typed. A press anywhere outside a field takes the keyboard from it.
class Keyboard {
 public:
  template <class Field>
  static void give(Field& field) {
    give(field, field);
  }
  static void take(const Component& field);  // if it has it
  static Ref<Component> owner();             // none also while it is hidden

  // --- From the window, and from tests: delivered in the next frame, in their order ---
  static void type(const std::string& text);
  static void compose(const std::string& text, int cursor);
  static void press(const KeyPress& press);

  // --- Once a frame ---
  static void deliver();
  static void touched(const Ref<SceneObject>& hit);

 private:
  static void give(Component& field, Typist& typist);
};
