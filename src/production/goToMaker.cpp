#include "production/goToMaker.h"

#include "building/UBuildingManager.h"
#include "building/workshops.h"
#include "core/MusicManager.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "core/tip.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "production/PlantManager.h"
#include "toast/ToastManager.h"
#include "ui/wanted.h"

using Type = BuildingType;
using Building = Ref<UBuilding>;

namespace {

Building freeField() {
  for (const auto& [id, building] : UBuildingManager::buildingDic)
    if (building->isField() && !building->isGrowed) return building;
  return nullptr;
}

void look(const Building& building, std::function<void()> there) {
  CameraManager::instance->moveMainCameraToPosition(building, std::move(there), 0.5f);
}

// The first field on which nothing grows, with the seed that is wanted.
void goToField(const Building& any, int seed) {
  const Building free = freeField();
  if (!free) return look(any, [] { ToastManager::tip("请收割后种植"); });
  wantAt(free, [free, seed] {
    PlantManager::finishFlag = false;
    MainButtonUi::_instance->openPlant(free, seed);
  });
}

void goToBroken(const Building& building) {
  wantAt(building, [building] {
    if (building->GetState() != UBuilding::Broken || !building->NeedFixed()) return;
    MainButtonUi::_instance->OpenUnlockBuildingWindow(building);
    MainButtonUi::_instance->CloseOtherWnd();
  });
}

void tellToBuild(int type) {
  const auto kind = BuildingBaseData::getItemData(type);
  const auto tip = TipJsonData::getItemData(Tip::needBuilding);
  if (kind && tip) ToastManager::tip(str(std::string(tip->F_des), std::string(kind->F_name)));
}

}  // namespace

void goToMaker(int type, int item) {
  const Building* known = UBuildingManager::buildingforTypeDic.get(type);
  if (!known || !*known) return tellToBuild(type);
  const Building building = *known;
  MainButtonUi& main = *MainButtonUi::_instance;
  if (building->GetState() != UBuilding::Idle) return goToBroken(building);
  if (building->isField()) return goToField(building, item);
  if (isFactory(type))
    main.openFactory(building, nullptr);
  else if (isFarm(type))
    main.openBreed(building, nullptr);
  else if (type == Type::fishing)
    main.openFishingPool(building, nullptr);
  else
    return look(building, nullptr);
  MusicManager::play(Sound::windowOpen);
}
