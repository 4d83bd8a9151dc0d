#pragma once

#include "ui/BaseWindow.h"

// Taking crops from strangers' fields. There is no such window yet.
class StealManager : public BaseWindow {
 public:
  static Ref<StealManager> instance;

  static void RequestFarmRandom();  // asks for a new time of stealing
  void TrySteal();

  static void members(Class&);
};
