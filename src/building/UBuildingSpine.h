#pragma once

#include <array>

#include "engine/enum.h"
#include "engine/figure.h"

ENUM(UBuildingSpineType, idle, eating, outPut)

// Figures beside a building, each of which always does the same.
class UBuildingSpine : public Component {
 public:
  std::vector<UBuildingSpineType> spineType;
  std::vector<Ref<Figure>> Spine;

  void UpdateSpine();

  void shown() override;
  static void members(Class&);
};
