#pragma once

#include "building/MarkedWalk.h"

// Somebody who is busy around a building. Steps aside while it is moved.
class UBuildingWorker : public MarkedWalk {
 public:
  UBuildingWorker();

  Ref<SceneObject> mvtrans;  // holds the points
  std::vector<Ref<SceneObject>> mvpointlist;

  void init();
  void Show();
  void Hide();

  void shown() override;
  static void members(Class&);
};
