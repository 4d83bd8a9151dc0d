#include "production/BreedManager.h"

#include "building/UBuilding.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "core/tables/production.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "net/messageValue.h"
#include "production/BreedItemManager.h"
#include "production/BreedProduceIcon.h"
#include "production/BreedSwitch.h"
#include "production/workplace.h"
#include "task/Guide.h"

MEMBERS(BreedManager, WorkplaceWindow, instance, currentProduce, breedDic, currentSelect, breedBoxes, init,
        onClose, updateItemInfo, endDrag, requestDataUpdate, requestSynthesis, requestCollectData, pen,
        updateBreed, updateBreedItem, onBuildingUpgrade, showItemGet, ShowFlyItem, UpdateFeedContant,
        addNewWork, requestList, feed, FeedItemId, FeedId, FeedsynthesisId, breedSwitch, guidetarget,
        heroWorkSite, buildingName)

Ref<BreedManager> BreedManager::instance;

// --- Opening and closing ---

void BreedManager::created() {
  instance = this;
  WorkplaceWindow::created();
}

void BreedManager::init(Ref<UBuilding> building) {
  HOTFIX(this, building);
  if (building != operaBuilding)
    for (int i = 0; i < breedBoxes->childCount(); ++i) pen(i).asked.answered();  // of another farm
  guidetarget->setTag("GUIDE_breeding_3_area");
  breedBoxes->child(0).setTag("GUIDE_breeding_1_pen");
  breedSwitch->SwitchAtlas(building->buildingType);
  show(building);
  feed->offer(building);
  FeedItemId = feed->costid;
  FeedId = feed->id;
  FeedsynthesisId = feed->synthesisId;

  // The tap that has opened the farm doesn't collect, too.
  tapped(0);
  if (currentSelect) currentSelect->unSelect();
  requestList.clear();
  state = nullptr;
  building->farmData ? updateBreed(building->farmData) : draw();
}

void BreedManager::frame(float seconds) {
  if (!operaBuilding) return;
  WorkplaceWindow::frame(seconds);
  if (recheckLevelInfo) draw();
}

void BreedManager::onClose() {
  HOTFIX(this);
  WorkplaceWindow::onClose();
  breedDic.clear();
}

Sprite BreedManager::nobody() const {
  return breedSwitch->workbk;
}

// --- Asking the server ---

void BreedManager::requestDataUpdate() {
  HOTFIX(this);
  ask();
  if (!outdated) requestList.clear();
}

bool BreedManager::requestSynthesis(int produceBoxIndex, int synthesisId) {
  HOTFIX_VALUE(this, produceBoxIndex, synthesisId);
  const int number = produceBoxIndex + 1;
  BuildingSynthesisReq request;
  request.set_buildingid(operaBuilding->id);
  request.set_index(number);
  request.set_synthesisid(synthesisId);
  if (!pen(produceBoxIndex).asked.send(request)) return false;
  std::erase(requestList, number);
  requestList.push_back(number);
  begun(synthesisId);
  if (produceBoxIndex == 0) Guide::asked(Act::Started, operaBuilding->buildingType);
  return true;
}

void BreedManager::requestCollectData(int index) {
  HOTFIX(this, index);
  if (!operaBuilding) return OrlDebug::LogError("operate building data error!");
  BuildingSynthesisCollectReq request;
  request.set_index(index);
  request.set_buildingid(operaBuilding->id);
  if (pen(index - 1).asked.send(request)) Guide::did(Act::Collected, operaBuilding->buildingType);
}

// --- The feed ---

void BreedManager::endDrag() {
  HOTFIX(this);
  if (currentProduce) currentProduce->ExitPointer({});
}

void BreedManager::UpdateFeedContant() {
  HOTFIX(this);
  updateItemInfo();
}

void BreedManager::updateItemInfo() {
  HOTFIX(this);
  feed->updateNum();
}

void BreedManager::addNewWork(int synthesisId) {
  HOTFIX(this, synthesisId);
  if (const auto recipe = SynthesisJsonData::getSynthesisData(synthesisId)) takeMaterials(recipe->Cost());
}
