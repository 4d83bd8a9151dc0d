#include "engine/inputField.h"

#include "engine/camera.h"
#include "engine/device.h"
#include "engine/pointer.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/utf.h"

MEMBERS(InputField, Control, change, submit, endEdit, content, limit, lines, label, placeholder, text_,
        setText, focus, leave, focused)

// The caret stays as far from the end: typing goes on behind what was put in, and where a letter was taken
// out.
void InputField::setText(std::string text) {
  const int behind = Utf::length(text_) - edit_.caret();
  text_ = std::move(text);
  if (limit > 0) text_.resize(Utf::byteOf(text_, limit));
  edit_.place(Utf::length(text_) - behind);
  show();
}

// --- The keyboard ---

void InputField::focus() {
  if (!usable() || focused()) return;
  edit_.place(Utf::length(text_));
  Keyboard::give(*this);
}
void InputField::leave() {
  Keyboard::take(*this);
}
bool InputField::focused() const {
  return Keyboard::owner() == this;
}

void InputField::hidden() {
  Control::hidden();
  leave();
}

void InputField::keyboardGone() {
  composed_.clear();
  edit_.place(edit_.caret());
  show();
  endEdit(text_);
}

std::string InputField::allowed(const std::string& text) const {
  std::string kept;
  for (size_t byte = 0; byte < text.size();) {
    const char32_t c = Utf::next(text, byte);
    const bool digit = c >= '0' && c <= '9';
    const bool letter = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
    const bool sign = c == '-' && edit_.from() == 0 && kept.empty();
    bool fits = c >= ' ' && c != 0x7f;
    if (c == '\n') fits = lines;
    if (content == Content::Whole) fits = digit || sign;
    if (content == Content::Decimal)
      fits = digit || sign || (c == '.' && text_.find('.') == text_.npos && kept.find('.') == kept.npos);
    if (content == Content::LettersAndDigits) fits = digit || letter;
    if (content == Content::Email)
      fits = digit || letter || (c < 0x80 && std::string("@.-_+").find(char(c)) != std::string::npos);
    if (fits) Utf::append(kept, c);
  }
  return kept;
}

void InputField::typed(const std::string& text) {
  composed_.clear();
  const std::string before = text_;
  edit_.insert(allowed(text), limit);
  show();
  if (text_ != before) change(text_);
}

void InputField::composing(const std::string& text, int cursor) {
  composed_ = text;
  size_t byte = 0;
  for (int i = 0; i < cursor && byte < text.size(); ++i) Utf::next(text, byte);
  composedCursor_ = Utf::unitOf(text, byte);
  show();
}

void InputField::keyPressed(const KeyPress& press) {
  if (!composed_.empty()) return;  // the input method's
  if (press.key == "Return" || press.key == "Keypad Enter") return enter();
  if (press.key == "Escape") return leave();
  const std::string before = text_;
  if (!editByKey(press)) return;
  show();
  if (text_ != before) change(text_);
}

void InputField::enter() {
  if (lines) return typed("\n");
  submit(text_);
  leave();
}

bool InputField::editByKey(const KeyPress& press) {
  const std::string& key = press.key;
  const bool secret = content == Content::Password;
  if (key == "Backspace" || key == "Delete")
    edit_.erase(key == "Delete" ? 1 : -1);
  else if (key == "Left" || key == "Right")
    edit_.step(key == "Right" ? 1 : -1, press.shift);
  else if (key == "Home" || key == "End")
    edit_.place(key == "End" ? Utf::length(text_) : 0, press.shift);
  else if (press.control && key == "A")
    edit_.selectAll();
  else if (press.control && key == "V")
    edit_.insert(allowed(Device::copiedText()), limit);
  else if (press.control && (key == "C" || key == "X") && !secret && edit_.from() != edit_.to()) {
    Device::copyText(edit_.selected());
    if (key == "X") edit_.insert({});
  } else {
    return false;
  }
  return true;
}

// --- The finger ---

void InputField::OnPointerDown(const PointerEvent& event) {
  Control::OnPointerDown(event);
  focus();
  place(event, false);
}

void InputField::OnDrag(const PointerEvent& event) {
  place(event, true);
}

void InputField::place(const PointerEvent& event, bool select) {
  if (!label || !focused() || !composed_.empty()) return;
  edit_.place(label->gapAt(label->object().fromWorld(event.world)), select);
  keepCaretVisible();
}

// --- The looks ---

std::string InputField::shownText() const {
  std::string shown = text_;
  if (content == Content::Password) {
    shown.clear();
    for (int i = Utf::length(text_); i--;) shown += "●";
  }
  return shown.insert(Utf::byteOf(shown, edit_.caret()), composed_);
}

void InputField::show() {
  if (label) {
    label->markup = false;
    label->wrap = lines;
    label->setText(shownText());
    keepCaretVisible();
  }
  if (placeholder) placeholder->object().setActive(text_.empty() && composed_.empty());
}

void InputField::copied(const Component& from) {
  shift_ = static_cast<const InputField&>(from).shift_;
}

Rect InputField::caret() const {
  return label->gapBefore(edit_.caret() + (composed_.empty() ? 0 : composedCursor_));
}

// A text that is longer than its field moves sideways below the caret.
void InputField::keepCaretVisible() {
  if (lines) return;
  const Rect box = label->object().rect();
  const float x = caret().x, room = box.w;
  float shift = 0;
  if (focused() && label->preferredWidth() > room) shift = std::clamp(shift_, box.x - x, box.right() - x);
  if (shift == shift_) return;
  const Vec3 at = label->object().position();
  label->object().setPosition({at.x + shift - shift_, at.y, at.z});
  shift_ = shift;
}

void InputField::fill(Painter& painter, const Rect& area, Color color) const {
  const Vertex corners[] = {{{area.x, area.top()}, {}, color},
                            {{area.right(), area.top()}, {}, color},
                            {{area.right(), area.y}, {}, color},
                            {{area.x, area.y}, {}, color}};
  constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3};
  painter.triangles(label->object().toWorld(), nullptr, corners, indices);
}

void InputField::draw(Painter& painter) {
  const Rect box = object().rect();
  const Vec2 corners[] = {{box.x, box.y}, {box.right(), box.y}, {box.right(), box.top()}, {box.x, box.top()}};
  painter.pushClip(object().toWorld(), corners);
  // The selection, or what the input method has not finished.
  const int from = edit_.from(), to = composed_.empty() ? edit_.to() : from + Utf::length(composed_);
  if (!label || !focused() || from == to) return;
  const Rect start = label->gapBefore(from), end = label->gapBefore(to);
  constexpr Color marked{0.45f, 0.75f, 1, 0.5f};
  if (start.y == end.y) return fill(painter, {start.x, start.y, end.x - start.x, start.h}, marked);
  const Rect room = label->object().rect();
  fill(painter, {start.x, start.y, room.right() - start.x, start.h}, marked);
  fill(painter, {room.x, end.top(), room.w, start.y - end.top()}, marked);
  fill(painter, {room.x, end.y, end.x - room.x, end.h}, marked);
}

void InputField::drawAfterChildren(Painter& painter) {
  const bool blinked = std::fmod(Time::now, 1.0) > 0.6;
  if (label && focused() && !blinked) {
    const Rect at = caret();
    fill(painter, {at.x - 1, at.y + at.h * 0.12f, 2.5f, at.h * 0.76f}, label->color);
  }
  painter.popClip();
}

Rect InputField::typingPlace() const {
  if (!label) return {};
  const Canvas* canvas = object().inParents<Canvas>();
  const Rect at = label->object().toWorld().bounds(caret());
  if (!canvas) return at;
  const Vec2 low = canvas->toScreen({at.x, at.y}), high = canvas->toScreen({at.right(), at.top()});
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}
