#include "production/SpeedUpTip.h"

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/tables/item.h"
#include "core/timeText.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"
#include "inventory/stock.h"
#include "net/NetManager.h"
#include "production/FactoryManager.h"
#include "production/workplace.h"
#include "startup/AdManager.h"
#include "toast/ToastManager.h"

MEMBERS(SpeedUpTip, Component, nameText, icon, repayObj, speedUpUnitIcon, speedUpUnitCost, repayIcon,
        repayCost, timeText, speedUpCostNum, repayCostNum, speedUpUnit, repayUnit, endTime, buildingId, show,
        close, onClickSpeedUp, onClickVideoSpeedUp, updateTime)

using Tarn::CommonVariable;

void SpeedUpTip::show(int itemId, int buildingType, int64_t endTime, int buildingId) {
  HOTFIX(this, itemId, buildingType, endTime, buildingId);
  constexpr int factories = 1, savesTime = 1;
  this->endTime = endTime;
  this->buildingId = buildingId;
  speedUpUnit = CommonVariable::g_synthesis_time_unit;
  speedUpUnitIcon->sprite = AssetsManager::LoadItemIcon(speedUpUnit);
  icon->sprite = AssetsManager::LoadItemIcon(itemId);
  const auto item = ItemJsonData::getItemData(itemId);
  nameText->setText(item ? std::string(item->F_name) : "");

  const auto vouchers = ItemTimeRepayJsonData::getItemDataByModule(factories, buildingType, savesTime);
  repayObj->setActive(!vouchers.empty());
  if (!vouchers.empty()) {
    repay = vouchers[0];
    repayUnit = repay->item_id;
    repayIcon->sprite = AssetsManager::LoadItemIcon(repayUnit);
  }
  object().setActive(true);
  updateTime();
}

void SpeedUpTip::close() {
  HOTFIX(this);
  object().setActive(false);
}

// --- Time ---

void SpeedUpTip::frame(float) {
  updateTime();
}

void SpeedUpTip::updateTime() {
  HOTFIX(this);
  const int64_t left = endTime - Net::Connection::now() + 1;
  if (left <= 0) return close();
  timeText->setText(countdown(left, {.days = nullptr}));
  speedUpCostNum =
      priceOfTime(left, CommonVariable::g_synthesis_time_price, CommonVariable::g_synthesis_time_pricerate);
  speedUpUnitIcon->object().parent()->setActive(speedUpCostNum >= 0);
  if (repay) repayCostNum = repay->getNeedNum(left);
  speedUpUnitCost->setText(str(speedUpCostNum));
  repayCost->setText(str(repayCostNum));
}

// --- Paying ---

void SpeedUpTip::onClickSpeedUp(bool repay) {
  HOTFIX(this, repay);
  const int item = repay ? repayUnit : speedUpUnit, cost = repay ? repayCostNum : speedUpCostNum;
  if (InventoryManager::inquireAmount(item) < cost)
    return ToastManager::tip(repay ? Tip::itemsMissing : Tip::notEnough);
  if (FactoryManager::instance && FactoryManager::instance->requestSpeedUp(false, repay, repayUnit)) close();
}

void SpeedUpTip::onClickVideoSpeedUp() {
  HOTFIX(this);
  const int64_t own = object().number();
  AdManager::requestRewardAD(AdManager::AdModule::SpeedUp, own, {buildingId},
                             [own, item = repayUnit, building = buildingId](int64_t watched) {
                               if (watched != own) return;
                               // The factory goes on with its next order, if it is still the open one.
                               const Ref<FactoryManager> factory = FactoryManager::instance;
                               const bool open = factory && factory->operaBuilding &&
                                                 factory->operaBuilding->id == building;
                               if (!open || !factory->requestSpeedUp(true, false, item))
                                 speedUpForVideo(building, 1);
                             });
  close();
}
