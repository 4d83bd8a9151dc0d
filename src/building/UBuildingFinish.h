#pragma once

#include "ui/BaseWindow.h"

class Button;
class Text;

// Some buildings need a last delivery of materials before they are finished.
class UBuildingFinish : public BaseWindow {
 public:
  Ref<UBuilding> curryBuilding;

  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void HideWindow(bool needEffect, Action callback, bool ControlBtn) override;
  void UpDateFinish(Ref<UBuilding> building);
  void OnClickBuildingFinish();
  void onClose();

  static void members(Class&);

 private:
  Bound<SceneObject> finishItemPre, finishContent;  // a line, and where the lines lie
  Bound<Button> btnFinish;
  Bound<Text> buildingName;
};
