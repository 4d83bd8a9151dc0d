#include "building/UBuildingManager.h"

#include "core/CommonVariable.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "game/Item.pb.h"
#include "map/UTouchManager.h"
#include "map/onlyOne.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/messageValue.h"

using Tarn::CommonVariable;

MEMBERS(UBuildingManager, Component, instance, Instance, buildingDic, buildingObjectsList, buildingCoordList,
        buildingforTypeDic, gengdiList, weijiesuoList, deleteDic, canBeSteal, helpBuilding,
        listOutlineBuilding, buildingRedDotIdle, GengDiRedDotIdle, currentBuilding, currentType, isEditMode,
        canSettleDownFlag, createFlag, oType, buildingID, minCropNum, type, maxBuildingId, lastBuild,
        initover, currentInfo, curryRedDotIdleBuilding, UpdateSynthesisTime, OnExitBuildingEditMode, building,
        startInit, checkInit, initBuilding, GuidingInitBuiling,
        (reCalculatePos, Vec3(int, int, const UBuilding&), Vec3(int, int, int, int)), ChangeLayer,
        deleteBuilding, TryAddSteal, UpDateSteal, GetMinCropNum, helpNum, beHelpNum, clear, SwitchType,
        createNewBuilding, moveBuilding, IsOccupying, onClickBuildingEdit, settleDownBuilding,
        SendBuildingAlterMessage, updateCreateCurrentInfo, checkCurrentBuildingSelect, onClickDelete,
        lockedBuilding, WriteExcel, baseBuildingPrefab, panelBuilding, tip, editGreen, editRed,
        PlaceBuildingAtMusicPluse, PlaceBuildingAt, ExitBuildingEditMode, cancelToAnotherBuildingEdit,
        CreatGengDi, dontHavNull, direction, findPoint, ChoosePos, ChooseGengDiPos, CheckBuildDic,
        CreateBuildings, UpdateRedDotSynthesisDataTips, onDataRes, ShowFlyItem, ShowCollectFlyItem,
        checkAreaUnlock, checkCanUnlock, getFenceList, mapBuildingList, saveMapBuildingInfo)

Ref<UBuildingManager> UBuildingManager::instance;

namespace {

constexpr MSG::Id told[] = {MSG::BuildingHusbandryRes, MSG::BuildingInfosRes,
                            MSG::BuildingFactoryRes,   MSG::BuildingSynthesisCollectRes,
                            MSG::ItemFlyShowRes,       MSG::HelpBaseRes,
                            MSG::HelpBuildRes};

}  // namespace

Ref<UBuildingManager> UBuildingManager::Instance() {
  HOTFIX_VALUE();
  return onlyOne(instance);
}

void UBuildingManager::started() {
  void (UBuildingManager::* const presses[])() = {
      &UBuildingManager::settleDownBuilding, &UBuildingManager::OnExitBuildingEditMode,
      &UBuildingManager::onClickDelete, &UBuildingManager::lockedBuilding};
  for (int i = 0; panelBuilding && i < panelBuilding->childCount(); ++i)
    panelBuilding->child(i).get<Button>()->click.add({this, presses[i]});
  Tarn::UTouchManager::touchBeginEvent.add({this, &UBuildingManager::touchElsewhere});
  Tarn::MsgManager::listen(told, this);
}

void UBuildingManager::destroyed() {
  Tarn::UTouchManager::touchBeginEvent.remove({this, &UBuildingManager::touchElsewhere});
  Tarn::MsgManager::unlisten(told, this);
}

// What stands out does so until the map is touched again.
void UBuildingManager::touchElsewhere(const TouchPlus&) {
  if (!lifted && !listOutlineBuilding.empty() && listOutlineBuilding[0])
    listOutlineBuilding[0]->setSelectState(false);
}

UBuildingManager::Building UBuildingManager::building(int id) {
  const Building* found = buildingDic.get(id);
  return found ? *found : nullptr;
}

// --- One building of each type, for those who look for any ---

void UBuildingManager::represent(int type) {
  buildingforTypeDic.erase(type);
  for (const auto& [id, one] : buildingDic)
    if (one && one->buildingType == type) mayRepresent(*one);
}

void UBuildingManager::representAll() {
  buildingforTypeDic.clear();
  for (const auto& [id, one] : buildingDic)
    if (one) mayRepresent(*one);
}

void UBuildingManager::mayRepresent(UBuilding& one) {
  Building& chosen = buildingforTypeDic[one.buildingType];
  if (!chosen || (chosen->state != UBuilding::Idle && one.state == UBuilding::Idle)) chosen = one;
}

// --- Removing ---

void UBuildingManager::removeBuilding(UBuilding& building) {
  deleteDic.insert({building.id, building.buildingType});
  deleteBuilding(building);
  if (initover) checkCanUnlock();
}

void UBuildingManager::deleteBuilding(Building building) {
  HOTFIX(this, building);
  if (building && building == lifted) OnExitBuildingEditMode();
  if (!building) return;
  const int type = building->buildingType;
  const Cell cell{building->dx, building->dy};
  buildingDic.erase(building->id);
  if (const Building* there = buildingCoordList.get(cell); there && *there == building)
    buildingCoordList.erase(cell);
  std::erase(buildingObjectsList, Ref<SceneObject>(building->object()));
  std::erase(weijiesuoList, building);
  std::erase(gengdiList, building->id);
  canBeSteal.erase(building->id);
  buildingRedDotIdle.erase(building->id);
  GengDiRedDotIdle.erase(building->id);
  if (building->IsFence) getFenceList(cell.x, cell.y, type, true, true);
  represent(type);
  building->object().destroy();
}

void UBuildingManager::clear() {
  HOTFIX();
  if (instance) instance->OnExitBuildingEditMode();
  currentBuilding = nullptr;
  buildingObjectsList.clear();
  buildingDic.clear();
  buildingCoordList.clear();
  buildingforTypeDic.clear();
  gengdiList.clear();
  weijiesuoList.clear();
  deleteDic.clear();
  canBeSteal.clear();
  helpBuilding.clear();
  listOutlineBuilding.clear();
  buildingRedDotIdle.clear();
  GengDiRedDotIdle.clear();
  minCropNum = -1;
  instance = nullptr;
  for (int* one : {&CommonVariable::InventoryBuildingId, &CommonVariable::ShopBuildingId,
                   &CommonVariable::MarketBuildingId, &CommonVariable::ExpressBuildingId,
                   &CommonVariable::TrainBuildingId, &CommonVariable::PortBuildingId})
    *one = -1;
}
