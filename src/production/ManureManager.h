#pragma once

#include "ui/BaseWindow.h"

// The plant institute, where better manure is being made.
class ManureManager : public BaseWindow {
 public:
  void HideWindow(bool needEffect, Action callback, bool ControlBtn) override;
  void Close();
  void Explain();

  static void members(Class&);
};
