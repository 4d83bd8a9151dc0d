#pragma once

#include "engine/image.h"
#include "engine/text.h"

// The bar that shows how far the update is.
class LoadPanelSliced : public Component {
 public:
  void Show();
  void UpdateProgress(float progress);
  void UpdateTip(const std::string& tip);
  void Hide();

  static void members(Class&);

 private:
  Bound<Image> progressImg, progressBoard;
  Bound<Text> tipText;
  Bound<SceneObject> progressTip;  // sits at the bar's growing end
  float width = 0;                 // of the full bar
};
