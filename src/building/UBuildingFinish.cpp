#include "building/UBuildingFinish.h"

#include "building/BuildingFinishItem.h"
#include "building/UBuilding.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "main/MainButtonUi.h"

MEMBERS(UBuildingFinish, BaseWindow, curryBuilding, finishItemPre, finishContent, btnFinish, buildingName,
        UpDateFinish, OnClickBuildingFinish, onClose)

namespace {

ItemCounts missingFor(const Ref<UBuilding>& building) {
  const auto row =
      building ? BuildingUnlockJsonData::getItemData(str(building->buildingType, "_", building->ModelNum))
               : nullptr;
  return row ? row->buildFinishCostDic : ItemCounts{};
}

}  // namespace

bool UBuildingFinish::opens(Ref<UBuilding> building) {
  if (missingFor(building).empty()) return onClose(), false;
  object().toFront();
  curryBuilding = building;
  UpDateFinish(building);
  return true;
}

void UBuildingFinish::UpDateFinish(Ref<UBuilding> building) {
  HOTFIX(this, building);
  const ItemCounts needed = missingFor(building);
  if (needed.empty()) return onClose();
  buildingName->setText(building->row()->F_name);
  finishContent->destroyChildren();
  bool complete = true;
  for (const auto& [item, count] : needed)
    complete &= copy(*finishItemPre, &*finishContent).get<BuildingFinishItem>()->init(item, count);
  btnFinish->interactable = complete;
}

void UBuildingFinish::OnClickBuildingFinish() {
  HOTFIX(this);
  if (curryBuilding) curryBuilding->ReqBuildingGetEndRewardReq();
  onClose();
}

void UBuildingFinish::onClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseFinishBuilding();
}
