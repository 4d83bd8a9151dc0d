#include "building/UBuildingProducttip.h"

#include "building/UBuilding.h"
#include "engine/hotfix.h"

MEMBERS(UBuildingProducttip, Component, parentBuilding)

void UBuildingProducttip::OnPointerClick(const PointerEvent&) {
  HOTFIX(this);
}
