#pragma once

#include "building/MarkedWalk.h"

class UBuilding;

// An animal that roams a plot of land, on some of those that can't be opened yet.
class UBuildingAnimalTrace : public MarkedWalk {
 public:
  UBuildingAnimalTrace();

  Ref<UBuilding> CurryBuilding;  // the plot
  Ref<SceneObject> traceContent;
  std::vector<Ref<SceneObject>> tracePoints;
  Ref<SceneObject> spineParent;  // of the animal; this object unless told

  void show(int mindex, Ref<UBuilding> building);
  void hide();

  static void members(Class&);

 protected:
  void advance(int last) override;

 private:
  void place();
};
