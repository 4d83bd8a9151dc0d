#pragma once

#include "engine/control.h"
#include "engine/keyboard.h"

class Text;

ENUM(Content, Any, Whole, Decimal, LettersAndDigits, Email, Password)

// A field that the player types into.
class InputField : public Control, public Typist {
 public:
  // By the player's hand only. A handler may correct the text with setText().
  Signal<std::string> change, endEdit;
  Signal<std::string> submit;  // the enter key
  Content content = Content::Any;
  int limit = 0;          // in UTF-16 units; 0 for none
  bool lines = false;     // the enter key begins a new line
  Ref<Text> label;        // shows what was typed
  Ref<Text> placeholder;  // shown while there is nothing

  const std::string& text() const { return text_; }
  void setText(std::string text);
  void focus();
  void leave();
  bool focused() const;

  void created() override;
  void hidden() override;
  void copied(const Component&) override { show(); }
  void OnPointerDown(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent&) override {}
  void OnDrag(const PointerEvent& event) override;

  void typed(const std::string& text) override;
  void composing(const std::string& text, int cursor) override;
  void keyPressed(const KeyPress& press) override;
  void keyboardGone() override;
  Rect typingPlace() const override;

  static void members(Class&);

 private:
  void show();
  std::string text_;
};
