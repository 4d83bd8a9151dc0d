#include "production/FactoryManager.h"

#include "building/UBuilding.h"
#include "core/OrlDebug.h"
#include "engine/animation.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "production/FactoryOverItem.h"
#include "production/FactoryProduceIcon.h"
#include "production/FactorySwitch.h"
#include "production/Machine.h"
#include "production/SpeedUpTip.h"
#include "production/workplace.h"
#include "task/Guide.h"

MEMBERS(FactoryManager, WorkplaceWindow, instance, currentProduce, currentData, UnlockAnimationNum,
        factorySwitch, factoryBoxes, init, onClose, endDrag, showSpeedUpTip, showCreateStuff,
        requestDataUpdate, requestSynthesis, requestCollectData, requestSpeedUp, updateProduceList,
        getItemList, getCanMakeInfo, updateItemInfo, OnClickArrow,
        (updateFactory, void(Shared<const BuildingFactoryRes>), void()),
        (updateFactoryItem, void(int, int, int, const SynthesisData*), void(const BuildingFactoryItem&, int)),
        checkFull, addNewWork, onBuildingUpgrade, showItemGet, ShowFlyItem, onClickWorkingSite, Clear,
        timeCheck, autoNext, finishNum, getIndexList, IndexNumDic, bagMax, content, left, right, scrollRect,
        OverContent, makingContent, pawNode, belt, heroImage, factoryName, speedUpFlowTip, take, bring)

Ref<FactoryManager> FactoryManager::instance;

// --- Opening and closing ---

void FactoryManager::created() {
  if (!instance) instance = this;
  WorkplaceWindow::created();
}

void FactoryManager::stands() {
  if (MainMenuManager::instance) MainMenuManager::instance->lendCurrency(object());
}

void FactoryManager::init(Ref<UBuilding> building) {
  HOTFIX(this, building);
  dropClaws();
  factorySwitch->SwitchAtlas(building);
  if (building != operaBuilding) leaving.clear();
  show(building);
  timeCheck = autoNext = false;
  speedUpFlowTip->close();
  updateProduceList(true);
  currentData = nullptr;
  recheckLevelInfo = true;
  updateFactory();
}

void FactoryManager::frame(float seconds) {
  if (!operaBuilding) return;
  WorkplaceWindow::frame(seconds);
  watchSweep();
  showArrows();
  updateFactory();
  belt->speed = factorySwitch->machineObject->get<Machine>()->works() ? 1 : 0;
}

bool FactoryManager::closes() {
  if (MainMenuManager::instance) MainMenuManager::instance->returnCurrency(object());
  return true;
}

void FactoryManager::onClose() {
  HOTFIX(this);
  endSweep();
  dropClaws();
  WorkplaceWindow::onClose();
  currentData = nullptr;
}

Sprite FactoryManager::nobody() const {
  return factorySwitch->GoToWorkShop;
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

void FactoryManager::onClickWorkingSite() {
  HOTFIX(this);
  if (!refusesNow()) WorkplaceWindow::onClickWorkingSite();
}

// --- Asking the server ---

void FactoryManager::requestDataUpdate(bool autoNext) {
  HOTFIX(this, autoNext);
  ask();
  if (autoNext && !outdated) this->autoNext = true;
}

void FactoryManager::requestSynthesis(int synthesisId) {
  HOTFIX(this, synthesisId);
  timeCheck = true;
  BuildingSynthesisReq request;
  request.set_buildingid(operaBuilding->id);
  request.set_synthesisid(synthesisId);
  if (!Net::send(request)) return;
  begun(synthesisId);
  Guide::asked(Act::Started, operaBuilding->buildingType);
}

void FactoryManager::requestCollectData(int index) {
  HOTFIX(this, index);
  if (!operaBuilding) return OrlDebug::LogError("operate building data error!");
  BuildingSynthesisCollectReq request;
  request.set_index(index + 1);
  request.set_buildingid(operaBuilding->id);
  Net::Awaited sent;
  if (sent.send(request)) {
    leaving.push_back({index, onShelf(index) ? onShelf(index)->itemNum : 0, sent});
    Guide::did(Act::Collected, operaBuilding->buildingType);
  }
  drawShelf();
}

bool FactoryManager::requestSpeedUp(bool video, bool repay, int itemId) {
  HOTFIX_VALUE(this, video, repay, itemId);
  if (!currentData || !currentData->has_synthesisdata() || (!video && !mayHurry())) return false;
  Net::Awaited& request = hurried[{buildingId, currentData->synthesisdata().endtime()}];
  if (!speedUp(request, buildingId, 1, video, repay, itemId)) return false;
  autoNext = true;
  Guide::asked(Act::Ready, operaBuilding->buildingType);
  return true;
}

// The machine would have gone on to the next order, which has a price of its own.
bool FactoryManager::mayHurry() const {
  constexpr int64_t soon = 1;  // the server's clock may be ahead by as much
  if (!currentData || !currentData->has_synthesisdata()) return false;
  const int64_t end = currentData->synthesisdata().endtime();
  const auto paid = hurried.find({buildingId, end});
  return end / 1000 > Net::Connection::now() + soon && (paid == hurried.end() || !paid->second.waits());
}
