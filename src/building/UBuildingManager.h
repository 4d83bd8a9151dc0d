#pragma once

#include <vector>

#include "engine/object.h"

// The buildings of the town: the last layer, after the roads. None are built yet.
class UBuildingManager : public Component {
 public:
  static Ref<UBuildingManager> instance;
  static Ref<UBuildingManager> Instance();
  inline static std::vector<Ref<SceneObject>> buildingObjectsList;

  void startInit(bool update);

  static void members(Class&);
};
