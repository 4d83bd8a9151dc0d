#pragma once

#include "building/MarkedWalk.h"

// The farmer who looks after an empty field.
class UBuildingFarmer : public PathWalk {
 public:
  UBuildingFarmer();
  static void members(Class&);
};
