#pragma once

#include "ui/BaseWindow.h"

// Sign-in and other presents. There is no such window yet.
class WelfareManager : public BaseWindow {
 public:
  static Ref<WelfareManager> instance;
  inline static bool autoShow = false;     // the window shows itself once the town has appeared
  Ref<SceneObject> newWelfareToggleGroup;  // a tab for each kind of present

  static void members(Class&);
};
