#include "ui/ExtendButton.h"

#include "engine/hotfix.h"
#include "engine/pointer.h"
#include "engine/time.h"

MEMBERS(ExtendButton, Button, onLongPress, onDoubleClick, onPressCancel, longPressLock, my_longPressTime,
        onLongPressCall, onPressCancelCall, OnPointerDown, CheckIsLongPress, OnPointerUp, OnPointerExit,
        OnPointerClick)

void ExtendButton::OnPointerDown(const PointerEvent& event) {
  HOTFIX(this, event);
  Button::OnPointerDown(event);
  my_curPointDownTime = Time::now;
  my_isStartPress = true;
  my_longPressTrigger = false;
}

void ExtendButton::frame(float) {
  CheckIsLongPress();
}

void ExtendButton::CheckIsLongPress() {
  HOTFIX(this);
  if (longPressLock || !my_isStartPress || my_longPressTrigger) return;
  if (Time::now <= my_curPointDownTime + my_longPressTime) return;
  my_isStartPress = false;
  my_longPressTrigger = true;
  every(0, 0.1f, &ExtendButton::onLongPressCall);
}

void ExtendButton::OnPointerUp(const PointerEvent& event) {
  HOTFIX(this, event);
  Button::OnPointerUp(event);
  my_isStartPress = false;
  if (longPressLock) return;
  cancel(&ExtendButton::onLongPressCall);
  onPressCancelCall();
}

void ExtendButton::OnPointerExit(const PointerEvent& event) {
  HOTFIX(this, event);
  Button::OnPointerExit(event);
  cancel(&ExtendButton::onLongPressCall);
  if (std::exchange(my_isStartPress, false)) onPressCancelCall();
}

void ExtendButton::OnPointerClick(const PointerEvent& event) {
  HOTFIX(this, event);
  if (!my_longPressTrigger) Button::OnPointerClick(event);
}

void ExtendButton::onLongPressCall() {
  HOTFIX(this);
  onLongPress();
}

void ExtendButton::onPressCancelCall() {
  HOTFIX(this);
  onPressCancel();
}
