#pragma once

#include "engine/component.h"
#include "ui/WindowManager.h"

class UBuilding;

// Opens the window that tells where something comes from.
class SkipDrag : public Component {
 public:
  bool triggerFlag = true;
  int id = 0;   // the item
  int num = 0;  // how many are needed
  int windowType = WindowType::SkipUI;
  Ref<UBuilding> curryBuilding;

  void Init(int itemId, int num, Ref<UBuilding> building, int windowType);
  void OpenSkipUI();

  static void members(Class&);
};
