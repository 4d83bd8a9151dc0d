#pragma once

#include "building/MarkedWalk.h"

// Somebody who is busy around a building. Steps aside while it is moved.
class UBuildingWorker : public PathWalk {
 public:
  UBuildingWorker();
  static void members(Class&);
};
