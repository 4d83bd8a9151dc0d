#pragma once

#include "ui/BaseWindow.h"

class Text;

// Suggests what the player could do next, and leads there.
class TipsManager : public BaseWindow {
 public:
  CLASS_ENUM(Tips, None, Shop, Land, Warehouse)
  Tips TipsType = Tips::None;

  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void HideWindow(bool needEffect, Action callback, bool ControlBtn) override;
  void OnClickView();
  void OnClose();

  static void members(Class&);

 private:
  Bound<Text> tipTxt;
};
