// What a building makes, and what grows on a field.
#include "building/UBuilding.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"

void UBuilding::updateMakingState(std::shared_ptr<const BuildingFactoryRes> factory) {
  HOTFIX(this, factory);
  factoryData = factory;
}

void UBuilding::updateMakingState(std::shared_ptr<const BuildingHusbandryRes> farm) {
  HOTFIX(this, farm);
  husbandryRes = farm;
}

void UBuilding::UpdateCropTime(std::string time, std::string name, int unitid, int price, float rate,
                               float progress, int64_t lefttime) {
  HOTFIX(this, time, name, unitid, price, rate, progress, lefttime);
}

void UBuilding::produce() {}

void UBuilding::plantCrop() {
  HOTFIX(this);
}

void UBuilding::RequestCollect() {
  HOTFIX(this);
}
