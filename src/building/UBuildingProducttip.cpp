#include "building/UBuildingProducttip.h"

#include "building/UBuilding.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"

MEMBERS(UBuildingProducttip, Component, parentBuilding, OnPointerClick)

void UBuildingProducttip::OnPointerDown(const PointerEvent& event) {
  object().inParents<UBuilding>()->OnPointerDown(event);
}

void UBuildingProducttip::OnPointerUp(const PointerEvent& event) {
  object().inParents<UBuilding>()->OnPointerUp(event);
}

void UBuildingProducttip::OnPointerClick(const PointerEvent& event) {
  HOTFIX(this, event);
}
