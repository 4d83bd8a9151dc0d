#include "building/UBuildingFinish.h"

#include "building/BuildingFinishItem.h"
#include "building/UBuilding.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "main/MainButtonUi.h"

MEMBERS(UBuildingFinish, BaseWindow, curryBuilding, finishItemPre, finishContent, btnFinish, buildingName,
        UpDateFinish, OnClickBuildingFinish, onClose, ShowWindow, HideWindow)

namespace {

ItemCounts missingFor(const Ref<UBuilding>& building) {
  const auto row =
      building ? BuildingUnlockJsonData::getItemData(str(building->buildingType, "_", building->ModelNum))
               : nullptr;
  return row ? row->buildFinishCostDic : ItemCounts{};
}

}  // namespace

void UBuildingFinish::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                                 bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  if (missingFor(building).empty()) return onClose();
  object().toFront();
  BaseWindow::ShowWindow(type, needEffect, building, nullptr, FromMainUI, nullptr);
  curryBuilding = building;
  UpDateFinish(building);
  if (callback) callback();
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

void UBuildingFinish::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
  BaseWindow::HideWindow(
      needEffect,
      [callback] {
        freeMain();
        if (callback) callback();
      },
      ControlBtn);
}

void UBuildingFinish::onClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseFinishBuilding();
}
