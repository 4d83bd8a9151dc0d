#pragma once

#include "engine/button.h"

// A button that can also be held, and tells when the finger has gone.
class ExtendButton : public Button {
 public:
  Signal<> onLongPress;  // again and again while it is held
  Signal<> onDoubleClick, onPressCancel;
  bool longPressLock = false;  // it can only be clicked

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void CheckIsLongPress();
  void onLongPressCall();
  void onPressCancelCall();

  void frame(float seconds) override;
  static void members(Class&);

 private:
  bool my_isStartPress = false;  // held, but not yet for long
  double my_curPointDownTime = 0;
  float my_longPressTime = 0.5f;
  bool my_longPressTrigger = false;  // this press has lasted long enough
};
