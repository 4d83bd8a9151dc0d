#pragma once

#include "engine/object.h"

class Camera;
class UBuilding;

// The layer below the windows with what floats over buildings: a label for each, and two tips that all share.
class ProgressUIManager : public Component {
 public:
  static Ref<ProgressUIManager> instance;
  static Ref<ProgressUIManager> Instance();

  void createTimerText(Ref<UBuilding> building, Ref<Camera> GUICamera);
  // None without a template. They lie beneath the labels.
  Ref<SceneObject> getTownTip();
  Ref<SceneObject> getRedDotTip();

  static void Clear();
  static void members(Class&);

 private:
  Ref<SceneObject> timerTextPrefab, townTip, redDotTip, Parent;
  Ref<SceneObject> cTownTip, cReddotTip;
};
