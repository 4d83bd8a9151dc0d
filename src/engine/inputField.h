#pragma once

#include "engine/control.h"
#include "engine/keyboard.h"
#include "engine/textEdit.h"

class Text;

// What may be typed.
ENUM(Content, Any, Whole, Decimal, LettersAndDigits, Email, Password)

// A field that the player types into.
class InputField : public Control, public Typist {
 public:
  // By the player's hand only. A handler may correct the text with setText().
  Signal<std::string> change;
  Signal<std::string> submit;   // with the enter key
  Signal<std::string> endEdit;  // the player has turned to something else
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

  void created() override { show(); }
  void hidden() override;
  void copied(const Component& from) override;
  void draw(Painter& painter) override;
  void drawAfterChildren(Painter& painter) override;
  bool wrapsChildren() const override { return true; }
  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

  void typed(const std::string& text) override;
  void composing(const std::string& text, int cursor) override;
  void keyPressed(const KeyPress& press) override;
  void keyboardGone() override;
  Rect typingPlace() const override;

  static void members(Class&);

 private:
  std::string allowed(const std::string& text) const;
  std::string shownText() const;
  bool editByKey(const KeyPress& press);
  void enter();
  void place(const PointerEvent& event, bool select);
  void show();
  void keepCaretVisible();
  Rect caret() const;  // in the label's units
  void fill(Painter& painter, const Rect& area, Color color) const;

  std::string text_;
  TextEdit edit_{text_};
  std::string composed_;  // by the input method, not yet typed
  int composedCursor_ = 0;
  float shift_ = 0;  // of a label that is longer than the field
};
