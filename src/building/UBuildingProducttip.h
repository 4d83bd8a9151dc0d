#pragma once

#include "engine/component.h"

class UBuilding;

// The bubble with what a building has made. A tap on it is one on the building; only scripts do more with it.
class UBuildingProducttip : public Component {
 public:
  Ref<UBuilding> parentBuilding;

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  static void members(Class&);
};
