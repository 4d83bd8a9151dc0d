#pragma once

#include <vector>

#include "engine/object.h"

// What grows on a field. Nothing does yet.
class CropManager : public Component {
 public:
  bool canHarvest = false;
  static void members(Class&);
};

// The panel from which seeds are dragged onto the fields. There is none yet.
class PlantManager : public Component {
 public:
  static Ref<PlantManager> _instance;
  inline static std::vector<Ref<SceneObject>> cropList;  // crops, each named by the id of its field

  bool draging = false;  // a seed is on its way

  static void harvestAll();  // asks the server for every crop that is ripe

  static void members(Class&);
};
