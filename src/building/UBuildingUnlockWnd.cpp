#include "building/UBuildingUnlockWnd.h"

#include "building/UBuildingManager.h"
#include "building/UBuildingUnlockCell.h"
#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "core/timeText.h"
#include "core/tip.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/NotEnoughUIManager.h"
#include "main/MainButtonUi.h"
#include "net/msg.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"

MEMBERS(UBuildingUnlockWnd, BaseWindow, instance, building, ISnotEnough, Buideid, notEnough, unlockCellPrefab,
        costContent, unlockTip, titleText, unlockText, needtime, btnUnlock, requestUnlock, updateUIShow,
        NotEnoughAgainUIShow, onClickClose, onClose)

using GUIDE_ENTRY = Tarn::CommonVariable::GUIDE_ENTRY;
using Type = BuildingType;

Ref<UBuildingUnlockWnd> UBuildingUnlockWnd::instance;

namespace {

// The row for the next one of a type, after all that were opened or removed.
std::string rowFor(int type) {
  int opened = 0;
  for (const auto& [id, gone] : UBuildingManager::deleteDic) opened += gone == type;
  return str(type, "_", BuildingUnlockJsonData::numberUpTo(type, opened) + 1);
}

bool guideOpens(int type) {
  switch (type) {
    case Type::gangkou:
      return Guide::teaches(GUIDE_ENTRY::PORT_GUIDE);
    case Type::gaotie:
    case Type::weijiesuodikuai:
      return Guide::teaches(GUIDE_ENTRY::TRAIN_GUIDE);
    case Type::kuaidizhan:
      return Guide::teaches(GUIDE_ENTRY::Express_GUIDE);
    default:
      return false;
  }
}

}  // namespace

void UBuildingUnlockWnd::created() {
  instance = this;
}

// Nothing is left to ask once it has been opened, be it while the line was broken.
void UBuildingUnlockWnd::frame(float) {
  if (!building || (building->state != UBuilding::Working && (building->isPlot() || building->isShut())))
    return;
  building = nullptr;
  close();
}

bool UBuildingUnlockWnd::opens(Ref<UBuilding> wanted) {
  // A plot that is being paid for makes the next one dearer.
  const bool another = building && wanted && building != wanted && building->isPlot() && wanted->isPlot();
  if (another && asked.waits() && building->state != UBuilding::Working)
    return ToastManager::tip(Tip::requesting), false;
  if (std::exchange(building, wanted) != wanted) asked.answered();
  Buideid = wanted ? rowFor(wanted->buildingType) : "";
  const auto row = BuildingUnlockJsonData::getItemData(Buideid);
  if (!row || row->F_build_start_cost.empty()) return close(), false;
  const bool allowed = Tarn::UserData::Level() >= row->f_level;
  unlockTip->object().setActive(!allowed);
  costContent->setActive(allowed);
  if (allowed) {
    guarded([&] { fill(*row); });
    return true;
  }
  unlockTip->setText(str(row->f_level, wanted->isPlot() ? "级可扩建" : "级可解锁"));
  const auto tip = TipJsonData::getItemData(Tip::levelUnlocks);
  ToastManager::tip(str(wanted->row()->F_name, row->f_level, tip ? tip->F_des : ""));
  return false;
}

void UBuildingUnlockWnd::fill(const BuildingUnlockJsonData& row) {
  const bool plot = building->isPlot();
  btnUnlock->object().setTag(guideOpens(building->buildingType) ? "GUIDE_building_1_btn_unlock" : "Untagged");
  titleText->setText(plot ? "扩建" : building->object().name);
  unlockText->setText(plot ? "扩建" : "解锁");
  needtime->setText(wholeTime(row.F_build_time));
  costContent->destroyChildren();
  for (size_t i = 0; i < row.buildStartCostDic.size(); ++i) copy(*unlockCellPrefab, &*costContent);
  ISnotEnough = !fillCosts(row);
}

bool UBuildingUnlockWnd::fillCosts(const BuildingUnlockJsonData& row) {
  notEnough->ClearRewards();
  bool complete = true;
  int line = 0;
  for (const auto& [item, count] : row.buildStartCostDic) {
    if (line == costContent->childCount()) break;
    UBuildingUnlockCell& cell = *costContent->child(line++).get<UBuildingUnlockCell>();
    if (cell.init(item, count)) continue;
    notEnough->AddRewards(item, cell.NeedNum);
    complete = false;
  }
  return complete;
}

void UBuildingUnlockWnd::requestUnlock() {
  HOTFIX(this);
  if (ISnotEnough) return notEnough->ShowUI("Unlock");
  if (asked.waits() || !building || !mayAsk(MSG::SceneLockBuildingReq)) return;
  SceneLockBuildingReq request;
  request.set_id(building->id);
  asked.send(request);
}

void UBuildingUnlockWnd::NotEnoughAgainUIShow() {
  HOTFIX(this);
  if (!Buideid.empty()) updateUIShow(Buideid);
}

void UBuildingUnlockWnd::storeChanged() {
  updateUIShow(Buideid);
}

void UBuildingUnlockWnd::updateUIShow(std::string id) {
  HOTFIX(this, id);
  if (const auto row = BuildingUnlockJsonData::getItemData(id)) ISnotEnough = !fillCosts(*row);
}

void UBuildingUnlockWnd::onClickClose() {
  HOTFIX(this);
  onClose();
}

void UBuildingUnlockWnd::onClose() {
  HOTFIX(this);
  close();
}
