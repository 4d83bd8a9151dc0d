#pragma once

#include "engine/object.h"

// A panel with two pages: what kinds of buildings there are, and the houses.
class UIControllerBuild : public Component {
 public:
  Bound<SceneObject> panelBuildTypes, panelHouse;

  void OnClickBuild();
  void OnClickHouse();
  void OnClickClose();

  static void members(Class&);
};
