#pragma once

#include "ui/BaseWindow.h"

// The rules of a feature, behind its question mark.
class Help : public BaseWindow {
 public:
  Bound<Text> Tip;
  Bound<SceneObject> board;  // as high as the text needs

  void ShowWindow(int type, bool needEffect, Ref<UBuilding> manager, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void show(int type);  // a TipType
  void close();

  static void members(Class&);
};
