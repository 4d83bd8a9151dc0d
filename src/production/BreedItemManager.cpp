#include "production/BreedItemManager.h"

#include <algorithm>

#include "building/UBuildingManager.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/LoadExcelData.h"
#include "core/cooldown.h"
#include "core/timeText.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "inventory/stock.h"
#include "main/MainButtonUi.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "production/Animal.h"
#include "production/BreedManager.h"
#include "production/BreedSwitch.h"
#include "production/workplace.h"
#include "startup/AdManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/WindowManager.h"

MEMBERS(BreedItemManager, Component, statusValue, itemNum, rewardExp, itemId, index, buildingId, breedtype,
        startTime, endTime, currentTime, checkstatuslock, chooseThis, unitId, price, repayCost, animalRoot,
        timeboard, btnSpeedUp, locknode, priceNode, repayObj, timeUI, priceText, speedUpPriceNum,
        repayNumText, trough, priceIcon, speedUpUnitImg, repayIcon, init, initState, updateUnlockdata,
        addTipCall, onSelect, unSelect, onClickSpeedUp, onClickVideoSpeedUp, requestSpeedUp, timeCal,
        showTextTip, tipcontent, showTipOver, repayData, updateTime, OnPointerDown, OnPointerEnter,
        OnPointerExit, CheckGuide)

using Tarn::CommonVariable;
using Type = BuildingType;

namespace {

bool isTaught() {
  constexpr int breeding = 2;
  return Guide::teaches(breeding);
}

// The template of a farm's animal.
const char* animalOf(int farm) {
  switch (farm) {
    case Type::danjichang:
      return "chicken";
    case Type::nainiuchang:
      return "cow";
    case Type::yangzhuchang:
      return "pig";
    case Type::roujichang:
      return "rouChicken";
    case Type::yangyangchang:
      return "sheep";
    default:
      return "";
  }
}

}  // namespace

// --- What the farm tells ---

void BreedItemManager::init(int itemId, int state, int type, int buildingId) {
  HOTFIX(this, itemId, state, type, buildingId);
  constexpr int farms = 2, savesTime = 1;  // kinds of vouchers
  if (std::exchange(statusValue, state) != state) asked.answered();
  this->itemId = itemId;
  this->buildingId = buildingId;
  itemNum = startTime = endTime = shownTime = -1;
  checkstatuslock = showTipOver = false;
  bringAnimal(type);
  if (animal) animal->setLock(state != Locked);
  trough->object().setActive(state != Locked);
  locknode->setActive(state == Locked);
  priceNode->setActive(false);
  timeUI->setActive(state == Making || state == Done);
  showTime(state == Done ? "点击收取" : "");
  if (state != Making) timeboard->setActive(false);

  unitId = CommonVariable::g_plant_time_unit;
  if (unitId >= 0) speedUpUnitImg->sprite = AssetsManager::LoadItemIcon(unitId);
  const auto vouchers = ItemTimeRepayJsonData::getItemDataByModule(farms, type, savesTime);
  repayData = vouchers.empty() ? nullptr : vouchers[0];
  repayObj->setActive(bool(repayData));
  if (repayData) repayIcon->sprite = AssetsManager::LoadItemIcon(repayData->item_id);
}

void BreedItemManager::initState(int index, int state, int itemid, const SynthesisData& synthesisData) {
  HOTFIX(this, index, state, itemid, synthesisData);
  statusValue = state;
  itemId = itemid;
  this->index = index;
  startTime = synthesisData.starttime() / 1000;
  endTime = synthesisData.endtime() / 1000;
  itemNum = int(synthesisData.nownum());
  rewardExp = synthesisData.exp();
  CheckGuide();
}

void BreedItemManager::updateUnlockdata(int upgradeUnit, int upgradePrice) {
  HOTFIX(this, upgradeUnit, upgradePrice);
  priceNode->setActive(true);
  priceIcon->sprite = AssetsManager::LoadItemIcon(upgradeUnit);
  priceText->setText(str(upgradePrice));
}

void BreedItemManager::bringAnimal(int type) {
  if (std::exchange(breedtype, type) == type && animal) return;
  animalRoot->destroyChildren();
  const std::string kind = animalOf(type);
  const SceneObject* prefab = kind.empty() ? nullptr : AssetsManager::LoadBreedAnimalPrefab(kind);
  if (!prefab) return;
  SceneObject& object = copy(*prefab, &*animalRoot);
  object.name = kind;
  animal = object.get<Animal>();
}

void BreedItemManager::addTipCall(std::string content) {
  HOTFIX(this, content);
  if (std::exchange(showTipOver, true)) return;
  tipcontent = content;
  later(0.1f, &BreedItemManager::showTextTip);
}

void BreedItemManager::showTextTip() {
  HOTFIX(this);
  if (ToastManager::Instance)
    ToastManager::Instance->createTextTip(object().worldPosition(), tipcontent, true);
}

// --- Time ---

void BreedItemManager::frame(float) {
  showWork();
  if (statusValue == Making) updateTime();
  if (statusValue == Done && chooseThis) collect();
}

void BreedItemManager::showWork() {
  const BreedSwitch& skin = *BreedManager::instance->breedSwitch;
  const bool fed = statusValue == Making || (statusValue == Idle && asked.waits());
  trough->sprite = fed ? skin.shiPenman : skin.shiPenKong;
  if (animal) animal->setState(statusValue, startTime, endTime);
}

void BreedItemManager::updateTime() {
  HOTFIX(this);
  if (startTime < 1 || endTime < 1) return;
  const int64_t whole = std::max<int64_t>(endTime - startTime, 1);
  const int64_t left = std::clamp<int64_t>(endTime - Net::Connection::now() + 1, 0, whole);
  if (Net::Connection::now() >= endTime && !std::exchange(checkstatuslock, true)) {
    BreedManager::instance->requestDataUpdate();
    return BreedManager::instance->resetCheckFlag();  // the clock says that it has finished
  }
  if (timeboard->active()) updatePrices(left);
  if (std::exchange(shownTime, left) == left) return;
  currentTime = int(left);
  showTime(Net::Connection::now() < endTime ? largestPart(left, {.days = nullptr}) : "点击收取");
  if (animal) animal->turnDial(float(left) / float(whole));
}

void BreedItemManager::timeCal() {
  HOTFIX(this);
  const std::string hours = currentTime >= 3600 ? twoDigits(currentTime / 3600) + " : " : "";
  showTime(hours + twoDigits(currentTime / 60 % 60) + " : " + twoDigits(currentTime % 60));
}

void BreedItemManager::showTime(const std::string& text) {
  timeUI->child(0).get<Text>()->setText(text);
}

void BreedItemManager::updatePrices(int64_t left) {
  price = priceOfTime(left, CommonVariable::g_plant_time_price, CommonVariable::g_plant_time_pricerate);
  btnSpeedUp->setActive(price >= 0);
  speedUpPriceNum->setText(::priceText(price, unitId));
  if (!repayData) return;
  repayCost = repayData->getNeedNum(left);
  repayNumText->setText(str(repayCost));
}

// --- Under the finger ---

void BreedItemManager::OnPointerDown(const PointerEvent& event) {
  HOTFIX(this, event);
  if (statusValue == Done) return collect();  // even when the finger has gone with the next frame
  if (statusValue == Locked && priceNode->active()) return BreedManager::instance->requestUpgrade();
  onSelect();
}

void BreedItemManager::OnPointerEnter(const PointerEvent& event) {
  HOTFIX(this, event);
  chooseThis = true;
}

void BreedItemManager::OnPointerExit(const PointerEvent& event) {
  HOTFIX(this, event);
  chooseThis = false;
}

// Once for each time that the finger comes here, as the server may refuse. Not with the tap that has just
// opened the farm or bought time.
void BreedItemManager::collect() {
  const bool taught =
      Guide::awaits(Act::Collected, breedtype) || Guide::awaits(Act::Closed, WindowType::Breed);
  const bool tooEarly = Guide::guiding && isTaught() && !taught;
  if (BreedManager::currentProduce || tooEarly) return;
  if (!LoadExcelData::AddLockMessageDic(UBuildingManager::pointerupID, LoadExcelData::now(), 3, false))
    return;
  chooseThis = false;
  BreedManager::instance->requestCollectData(index + 1);
}

void BreedItemManager::onSelect() {
  HOTFIX(this);
  Ref<BreedItemManager>& selected = BreedManager::instance->currentSelect;
  if (selected) selected->unSelect();
  selected = this;
  timeboard->setActive(statusValue == Making);
}

void BreedItemManager::unSelect() {
  HOTFIX(this);
  timeboard->setActive(false);
}

// --- Buying time ---

void BreedItemManager::onClickSpeedUp(bool repay) {
  HOTFIX(this, repay);
  if (buildingId < 1 || !mayAsk(MSG::BuildingAccelerateReq) || !tapped(1.5f)) return;
  const int item = repay ? repayData->item_id : unitId, cost = repay ? repayCost : price;
  if (InventoryManager::inquireAmount(item) < cost)
    return ToastManager::tip(repay ? Tip::itemsMissing : Tip::notEnough);
  requestSpeedUp(false, repay, item);
}

void BreedItemManager::onClickVideoSpeedUp() {
  HOTFIX(this);
  const int64_t own = object().number();
  AdManager::requestRewardAD(
      AdManager::AdModule::SpeedUp, own, {buildingId},
      [own, pen = Ref<BreedItemManager>(this), farm = buildingId, place = index + 1](int64_t watched) {
        if (watched != own) return;
        if (!pen || farm != pen->buildingId) return speedUpForVideo(farm, place);
        pen->requestSpeedUp(true, false, pen->repayData ? pen->repayData->item_id : 0);
      });
}

void BreedItemManager::requestSpeedUp(bool video, bool repay, int itemId) {
  HOTFIX(this, video, repay, itemId);
  // A video may last longer than the animal eats: then nothing changes here that would be the answer.
  Net::Awaited once;
  if (!speedUp(video ? once : asked, buildingId, index + 1, video, repay, itemId)) return;
  unSelect();
  Guide::asked(Act::Ready, breedtype);
}

// --- The guide waits until the first pen is so far ---

void BreedItemManager::CheckGuide() {
  HOTFIX(this);
  const bool ofChickens = breedtype == Type::danjichang || breedtype == Type::roujichang;
  if (!ofChickens || index != 0 || !isTaught()) return;
  btnSpeedUp->setTag("GUIDE_breeding_1_btn_breed_speedup");
  const bool making = statusValue == Making;
  if (making && Guide::guiding) onSelect();  // else the player chooses
  Guide::did(making ? Act::Started : Act::Ready, breedtype);
}
