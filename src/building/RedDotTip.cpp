/*
 * Keeps a tip over its building in every late frame, scaled with the camera, and turns it off when
 * there is no building. A tap updates the tips' data through UBuildingManager and shows one
 * experience gained.
 */
#include "building/RedDotTip.h"

#include "building/UBuildingManager.h"
#include "building/overBuilding.h"
#include "core/ids.h"
#include "engine/hotfix.h"
#include "map/CameraManager.h"
#include "toast/ToastManager.h"

MEMBERS(RedDotTip, Component, baseBuilding, offset, init, Onclick)

void RedDotTip::init(Ref<UBuilding> building) {
  HOTFIX(this, building);
  // Only changes the target; it does not turn the tip on.
  baseBuilding = building;
}

void RedDotTip::Onclick() {
  HOTFIX(this);
  UBuildingManager::Instance()->UpdateRedDotSynthesisDataTips();
  if (ToastManager::Instance)
    ToastManager::Instance->createGetItem(object().worldPosition(), ItemId::experience, 1, 1);
}

void RedDotTip::lateFrame() {
  if (!baseBuilding) return object().setActive(false);
  if (CameraManager::instance) object().setScale(CameraManager::instance->getScaleFactor());
  putOver(*baseBuilding, offset, object());
}
