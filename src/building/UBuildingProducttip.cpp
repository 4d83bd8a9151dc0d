#include "building/UBuildingProducttip.h"

#include "building/UBuilding.h"
#include "engine/hotfix.h"

MEMBERS(UBuildingProducttip, Component, parentBuilding)

void UBuildingProducttip::OnPointerDown(const PointerEvent& event) {
  object().inParents<UBuilding>()->OnPointerDown(event);
}

void UBuildingProducttip::OnPointerUp(const PointerEvent& event) {
  object().inParents<UBuilding>()->OnPointerUp(event);
}

void UBuildingProducttip::OnPointerClick(const PointerEvent&) {
  HOTFIX(this);
}
