#include "production/BreedManager.h"

#include "building/UBuildingManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "game/heroMsg.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "map/CameraManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "production/BreedItemManager.h"
#include "production/BreedProduceIcon.h"
#include "production/BreedSwitch.h"
#include "production/workplace.h"
#include "task/Guide.h"

MEMBERS(BreedManager, BaseWindow, instance, currentProduce, operaBuilding, currentSelect, breedBoxes, init,
        onClickClose, endDrag, requestDataUpdate, requestSynthesis, requestCollectData, requestUpgrade, pen,
        updateBreed, checkLevelInfo, onBuildingUpgrade, resetCheckFlag, showItemGet, ShowFlyItem,
        UpdateFeedContant, addNewWork, requestSiteList, onClickWorkingSite, UpdateBtnWorkSite, updateBuffList,
        maxcount, nowcount, upgradeUnit, upgradePrice, recheckLevelInfo, feed, breedSwitch, guidetarget,
        btnClose, btnWorkSite, buffListContent, heroWorkSite, buildingName, ShowWindow, HideWindow, onDataRes)

using Tarn::MsgManager;

Ref<BreedManager> BreedManager::instance;

// --- Opening and closing ---

void BreedManager::created() {
  instance = this;
  MsgManager::AddListener(MSG::HeroRelationBuildingRes, &onDataRes);
}

void BreedManager::destroyed() {
  MsgManager::RemoveListener(MSG::HeroRelationBuildingRes, &onDataRes);
}

void BreedManager::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                              bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  const Action begins = mine([=, this] {
    init(building);
    requestDataUpdate();
    requestSiteList();
  });
  BaseWindow::ShowWindow(type, needEffect, building, callback, FromMainUI, begins);
}

void BreedManager::init(Ref<UBuilding> building) {
  HOTFIX(this, building);
  endDrag();
  if (operaBuilding) operaBuilding->manager = nullptr;
  operaBuilding = building;
  building->manager = object();  // hears of its upgrades
  CameraManager::instance->IsUsingUI = true;
  guidetarget->setTag("GUIDE_breeding_3_area");
  breedBoxes->child(0).setTag("GUIDE_breeding_1_pen");
  const auto row = building->row();
  buildingName->setText(row ? std::string(row->F_name) : "");
  breedSwitch->SwitchAtlas(building->buildingType);
  feed->offer(building);
  btnWorkSite->setActive(Tarn::UserData::level >= MainMenuManager::HeroUnlockLevel());
  heroWorkSite->sprite = breedSwitch->workbk;
  updateBuffList(BuffManager::buffList);

  // The tap that has opened the farm doesn't collect, too.
  tapped(0);
  if (currentSelect) currentSelect->unSelect();
  requestList.clear();
  told = nullptr;
  draw();
}

void BreedManager::frame(float) {
  if (!operaBuilding) return;
  if (outdated) requestDataUpdate();
  if (recheckLevelInfo) draw();
  if (BuffManager::buffList != shownBuffs) updateBuffList(BuffManager::buffList);
}

void BreedManager::onClickClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->closeBreed();
}

void BreedManager::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
  BaseWindow::HideWindow(needEffect, nullptr, ControlBtn);
}

// Also when all windows go at once.
void BreedManager::hidden() {
  endDrag();
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
  if (operaBuilding) operaBuilding->manager = nullptr;
}

// --- Asking the server ---

void BreedManager::requestDataUpdate() {
  HOTFIX(this);
  if (!operaBuilding) return OrlDebug::LogError("operate building data error!");
  outdated = !mayAsk(MSG::BuildingSynthesisShowReq);
  if (outdated) return;
  BuildingSynthesisShowReq request;
  request.set_id(operaBuilding->id);
  Net::send(MSG::BuildingSynthesisShowReq, request);
  requestList.clear();
}

void BreedManager::requestSynthesis(int produceBoxIndex, int synthesisId) {
  HOTFIX(this, produceBoxIndex, synthesisId);
  const int number = produceBoxIndex + 1;
  requestList.insert(number);
  BuildingSynthesisReq request;
  request.set_buildingid(operaBuilding->id);
  request.set_index(number);
  request.set_synthesisid(synthesisId);
  Net::send(MSG::BuildingSynthesisReq, request);
  if (produceBoxIndex == 0) Guide::asked(Act::Started, operaBuilding->buildingType);
}

void BreedManager::requestCollectData(int index) {
  HOTFIX(this, index);
  if (!operaBuilding) return OrlDebug::LogError("operate building data error!");
  BuildingSynthesisCollectReq request;
  request.set_index(index);
  request.set_buildingid(operaBuilding->id);
  Net::send(MSG::BuildingSynthesisCollectReq, request);
  Guide::did(Act::Collected, operaBuilding->buildingType);
}

void BreedManager::requestUpgrade() {
  HOTFIX(this);
  askForMore(operaBuilding, upgradeUnit, upgradePrice);
}

// --- The feed ---

void BreedManager::endDrag() {
  HOTFIX(this);
  if (currentProduce) currentProduce->ExitPointer({});
}

void BreedManager::UpdateFeedContant() {
  HOTFIX(this);
  feed->updateNum();
}

void BreedManager::addNewWork(int synthesisId) {
  HOTFIX(this, synthesisId);
  if (const auto recipe = SynthesisJsonData::getSynthesisData(synthesisId)) takeMaterials(*recipe);
}

// --- Who works here, and what helps ---

void BreedManager::requestSiteList() {
  HOTFIX(this);
  askForWorkers(operaBuilding);
}

void BreedManager::onClickWorkingSite() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->openWorkingSite(operaBuilding);
}

void BreedManager::onDataRes(MSG id, const MessageEvent& event) {
  HOTFIX(id, event);
  const auto workers = event.as<HeroRelationBuildingRes>();
  if (instance) instance->UpdateBtnWorkSite(workers);
}

void BreedManager::UpdateBtnWorkSite(std::shared_ptr<const HeroRelationBuildingRes> workers) {
  HOTFIX(this, workers);
  if (operaBuilding && operaBuilding->id == workers->buildingid())
    showWorker(*heroWorkSite, *workers, breedSwitch->workbk);
}

void BreedManager::updateBuffList(const BuffManager::Buffs& list) {
  HOTFIX(this, list);
  shownBuffs = list;
  if (operaBuilding) showBuffs(*buffListContent, list, *operaBuilding);
}
