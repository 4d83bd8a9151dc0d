#pragma once

#include "building/MarkedWalk.h"

// The farmer who looks after an empty field.
class UBuildingFarmer : public MarkedWalk {
 public:
  UBuildingFarmer();

  Ref<SceneObject> mvtrans;  // holds the points
  std::vector<Ref<SceneObject>> mvpointlist;

  void init();
  void Show();
  void Hide();

  void shown() override;
  static void members(Class&);
};
