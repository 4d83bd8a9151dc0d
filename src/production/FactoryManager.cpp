#include "production/FactoryManager.h"

#include "building/UBuilding.h"
#include "core/Loom.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "engine/animation.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "game/heroMsg.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "map/CameraManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "production/FactoryOverItem.h"
#include "production/FactoryProduceIcon.h"
#include "production/FactorySwitch.h"
#include "production/Machine.h"
#include "production/SpeedUpTip.h"
#include "production/workplace.h"
#include "task/Guide.h"

MEMBERS(FactoryManager, BaseWindow, instance, currentProduce, currentData, UnlockAnimationNum, operaBuilding,
        factorySwitch, factoryBoxes, init, onClickClose, endDrag, showSpeedUpTip, showCreateStuff,
        requestDataUpdate, requestSynthesis, requestCollectData, requestSpeedUp, requestUpgrade,
        updateProduceList, getItemList, getCanMakeInfo, updateItemInfo, OnClickArrow,
        (updateFactory, void(std::shared_ptr<const BuildingFactoryRes>), void()), checkLevelInfo, checkFull,
        addNewWork, resetCheckFlag, onBuildingUpgrade, showItemGet, ShowFlyItem, requestSiteList,
        onClickWorkingSite, UpdateBtnWorkSite, updateBuffList, Clear, maxcount, nowcount, upgradeUnit,
        upgradePrice, timeCheck, autoNext, getIndexList, bagMax, content, left, right, scrollRect,
        OverContent, makingContent, pawNode, belt, btnClose, btnWorkSite, buffListContent, heroImage,
        factoryName, speedUpFlowTip, take, bring, ShowWindow, HideWindow, onDataRes)

using Tarn::MsgManager;

Ref<FactoryManager> FactoryManager::instance;

// --- Opening and closing ---

void FactoryManager::created() {
  if (!instance) instance = this;
  MsgManager::AddListener(MSG::HeroRelationBuildingRes, &onDataRes);
}

void FactoryManager::destroyed() {
  MsgManager::RemoveListener(MSG::HeroRelationBuildingRes, &onDataRes);
}

void FactoryManager::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                                bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  const Action opened = mine([=, this] {
    if (MainMenuManager::instance) MainMenuManager::instance->lendCurrency(object());
    if (callback) callback();
  });
  const Action begins = mine([=, this] {
    init(building);
    requestDataUpdate(false);
    requestSiteList();
  });
  if (!needEffect) init(building);
  BaseWindow::ShowWindow(type, needEffect, building, opened, FromMainUI, begins);
}

void FactoryManager::init(Ref<UBuilding> building) {
  HOTFIX(this, building);
  endDrag();
  dropClaws();
  if (operaBuilding) operaBuilding->manager = nullptr;
  operaBuilding = building;
  building->manager = object();  // hears of its upgrades
  timeCheck = autoNext = false;
  factorySwitch->SwitchAtlas(building);
  const auto row = building->row();
  factoryName->setText(row ? std::string(row->F_name) : "");
  speedUpFlowTip->close();
  updateProduceList(true);
  btnWorkSite->setActive(Tarn::UserData::level >= MainMenuManager::HeroUnlockLevel());
  heroImage->sprite = factorySwitch->GoToWorkShop;
  updateBuffList(BuffManager::buffList);
  currentData = building->factoryData;
  redraw();
}

void FactoryManager::frame(float) {
  if (!operaBuilding) return;
  watchSweep();
  showArrows();
  if (BuffManager::buffList != shownBuffs) updateBuffList(BuffManager::buffList);
  updateFactory();
  belt->speed = factorySwitch->machineObject->get<Machine>()->works() ? 1 : 0;
}

void FactoryManager::onClickClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseFactory();
}

void FactoryManager::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
  if (MainMenuManager::instance) MainMenuManager::instance->lendCurrency(nullptr);
  BaseWindow::HideWindow(needEffect, nullptr, ControlBtn);
}

// Also when all windows go at once.
void FactoryManager::hidden() {
  endSweep();
  endDrag();
  dropClaws();
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
  if (operaBuilding) operaBuilding->manager = nullptr;
  currentData = nullptr;
}

void FactoryManager::endDrag() {
  HOTFIX(this);
  if (currentProduce) currentProduce->ExitPointer({});
}

void FactoryManager::Clear() {
  HOTFIX();
  currentData = nullptr;
  UnlockAnimationNum = 0;
}

void FactoryManager::showSpeedUpTip(int itemId, int64_t endTime) {
  HOTFIX(this, itemId, endTime);
  speedUpFlowTip->show(itemId, operaBuilding->buildingType, endTime, operaBuilding->id);
}

void FactoryManager::showCreateStuff(int id) {
  HOTFIX(this, id);
  if (MainButtonUi::_instance) MainButtonUi::_instance->openType1SkipUI(id, operaBuilding);
}

// --- Asking the server ---

void FactoryManager::requestDataUpdate(bool autoNext) {
  HOTFIX(this, autoNext);
  if (!mayAsk(MSG::BuildingSynthesisShowReq)) return;
  if (autoNext) this->autoNext = true;
  if (!operaBuilding) return OrlDebug::LogError("operate building data error!");
  BuildingSynthesisShowReq request;
  request.set_id(operaBuilding->id);
  Net::send(MSG::BuildingSynthesisShowReq, request);
}

void FactoryManager::requestSynthesis(int synthesisId) {
  HOTFIX(this, synthesisId);
  timeCheck = true;
  BuildingSynthesisReq request;
  request.set_buildingid(operaBuilding->id);
  request.set_synthesisid(synthesisId);
  Net::send(MSG::BuildingSynthesisReq, request);
  Guide::asked(Act::Started, operaBuilding->buildingType);
}

void FactoryManager::requestCollectData(int index) {
  HOTFIX(this, index);
  if (!operaBuilding) return OrlDebug::LogError("operate building data error!");
  BuildingSynthesisCollectReq request;
  request.set_index(index + 1);
  request.set_buildingid(operaBuilding->id);
  Net::send(MSG::BuildingSynthesisCollectReq, request);
  Guide::did(Act::Collected, operaBuilding->buildingType);
}

void FactoryManager::requestSpeedUp(bool video, bool repay, int itemId) {
  HOTFIX(this, video, repay, itemId);
  autoNext = true;
  speedUp(operaBuilding->id, 1, video, repay, itemId);
  Guide::asked(Act::Ready, operaBuilding->buildingType);
}

void FactoryManager::requestUpgrade() {
  HOTFIX(this);
  if (mayAsk(MSG::BuildingUpgradeReq)) askForMore(operaBuilding, upgradeUnit, upgradePrice);
}

// --- Who works here, and what helps ---

void FactoryManager::requestSiteList() {
  HOTFIX(this);
  askForWorkers(operaBuilding);
}

void FactoryManager::onClickWorkingSite() {
  HOTFIX(this);
  if (!refusesNow() && MainButtonUi::_instance) MainButtonUi::_instance->openWorkingSite(operaBuilding);
}

void FactoryManager::onDataRes(MSG id, const MessageEvent& event) {
  HOTFIX(id, event);
  const auto workers = event.as<HeroRelationBuildingRes>();
  if (instance) instance->UpdateBtnWorkSite(workers);
}

void FactoryManager::UpdateBtnWorkSite(std::shared_ptr<const HeroRelationBuildingRes> workers) {
  HOTFIX(this, workers);
  if (operaBuilding && operaBuilding->id == workers->buildingid())
    showWorker(*heroImage, *workers, factorySwitch->GoToWorkShop);
}

void FactoryManager::updateBuffList(const BuffManager::Buffs& list) {
  HOTFIX(this, list);
  shownBuffs = list;
  if (operaBuilding) showBuffs(*buffListContent, list, *operaBuilding);
}
