/*
 * Stretches an image into a progress bar. Show() must come first, because it measures the width by
 * which UpdateProgress scales.
 */
#include "startup/LoadPanelSliced.h"

#include <algorithm>

MEMBERS(LoadPanelSliced, Component, progressImg, progressBoard, tipText, progressTip)

void LoadPanelSliced::Show() {
  object().setActive(true);
  UpdateTip("");
  constexpr float border = 18;  // of the board, left and right together
  width = progressBoard->object().size().x - border;
  SceneObject& bar = progressImg->object();
  bar.setPosition({width * -0.5f, bar.position().y, bar.position().z});
  UpdateProgress(0);
}

void LoadPanelSliced::UpdateProgress(float progress) {
  const float length = std::clamp(progress, 0.0f, 1.0f) * width;
  SceneObject& bar = progressImg->object();
  bar.setSize({length, bar.size().y});
  // Positions count from the middle: at a width of 1000, progress 0.25 gives a length of 250 and
  // puts the tip at -250.
  progressTip->setPosition({length - width * 0.5f, 3, 0});
}

void LoadPanelSliced::UpdateTip(const std::string& tip) {
  tipText->setText(tip);
}

void LoadPanelSliced::Hide() {
  object().setActive(false);
}
