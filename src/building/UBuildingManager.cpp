#include "building/UBuildingManager.h"

#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "map/onlyOne.h"

Ref<UBuildingManager> UBuildingManager::instance;

MEMBERS(UBuildingManager, Component, instance, Instance, buildingObjectsList, startInit)

Ref<UBuildingManager> UBuildingManager::Instance() {
  HOTFIX_VALUE();
  return onlyOne(instance);
}

void UBuildingManager::startInit(bool update) {
  HOTFIX(this, update);
  OrlDebug::Log("=====> start load building: there are none yet");
  if (!update) Tarn::CommonVariable::checkDataInitOver();
}
