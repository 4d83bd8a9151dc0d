#pragma once

#include "ui/BaseWindow.h"

class Button;
class Text;

// Some buildings need a last delivery of materials before they are finished.
class UBuildingFinish : public BaseWindow {
 public:
  Ref<UBuilding> curryBuilding;

  void UpDateFinish(Ref<UBuilding> building);
  void OnClickBuildingFinish();
  void onClose();

  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  Bound<SceneObject> finishItemPre, finishContent;  // a line, and where the lines lie
  Bound<Button> btnFinish;
  Bound<Text> buildingName;
};
