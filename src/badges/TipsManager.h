#pragma once

#include "ui/BaseWindow.h"

class Text;

// Suggests what the player could do next, and leads there.
class TipsManager : public BaseWindow {
 public:
  CLASS_ENUM(Tips, None, Shop, Land, Warehouse)
  Tips TipsType = Tips::None;

  void OnClickView();
  void OnClose();

  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  Bound<Text> tipTxt;
};
