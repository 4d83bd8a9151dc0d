/*
 * Makes the window created last reachable through a static reference.
 */
#pragma once

#include "ui/BaseWindow.h"

// The plant institute.
class ManureManager : public BaseWindow {
 public:
  static Ref<ManureManager> instance;

  void Close();
  void Explain();

  void created() override { instance = this; }
  static void members(Class&);
};
