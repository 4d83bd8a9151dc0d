// How long a building still takes, and the end of it.
#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "net/NetManager.h"

void UBuilding::addTimeText(Ref<SceneObject> label, Ref<Camera> GUICamera) {
  HOTFIX(this, label, GUICamera);
}

// A building site until the time is over; then what has been built.
void UBuilding::updateState() {
  HOTFIX(this);
  const int64_t left = endTime - Net::Connection::now();
  const bool site = state == Working && left > 0;
  cancel(&UBuilding::updateState);
  if (site) later(float(left), &UBuilding::updateState);
  if (isPlot())
    picture().sprite = AssetsManager::LoadDiKuaiUnLockIcon();
  else if (site)
    showSite();
  else
    showNormalPicture();
}

void UBuilding::showSite() {
  picture().sprite = AssetsManager::LoadBuildingLockIcon(buildingType);
  fenceModel = -1;  // none of its shapes is seen
}

void UBuilding::showNormalPicture() {
  if (IsFence) return updateFenceModel(fenceList, false);
  picture().sprite = AssetsManager::LoadBuildingIcon(buildingType, -1);
}

void UBuilding::onClickEnd() {
  HOTFIX(this);
}

void UBuilding::ReqBuildingGetEndRewardReq() {
  HOTFIX(this);
}
