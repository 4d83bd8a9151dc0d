#pragma once

#include "ui/BaseWindow.h"

// A small window in front of the others: it is filled before it can be seen, and the town stays where it is.
class PopUpWindow : public BaseWindow {
 public:
  void ShowWindow(int type, bool needEffect, Ref<UBuilding> manager, Action callback, bool FromMainUI,
                  Action RequestCallback) override;

  static void members(Class&);
};
