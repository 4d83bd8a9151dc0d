#include "shop/ShopManager.h"

#include <algorithm>

#include "building/BuffTip.h"
#include "building/UBuildingManager.h"
#include "building/buffIcons.h"
#include "building/buildingLevel.h"
#include "building/countdown.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/LoadExcelData.h"
#include "core/Loom.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/tables/general.h"
#include "core/tables/item.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "game/Item.pb.h"
#include "market/InventoryManager.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/logText.h"
#include "net/send.h"
#include "shop/HeroShopManager.h"
#include "shop/ShopItemManager.h"
#include "task/Guide.h"
#include "ui/MainButtonUi.h"
#include "ui/MainMenuManager.h"
#include "ui/RedDotDataMgr.h"
#include "ui/RedDotSystem.h"
#include "ui/ToastManager.h"
#include "ui/UserInfo.h"
#include "ui/itemCell.h"

MEMBERS(ShopManager, BaseWindow, instance, onClickClose, onClickHelp, sendGoodsRequest, checkTime,
        updateGoodsList, updateLevelInfo, updateBuffList, affords, onBuyGoods, showGetItem, onClickRefresh,
        onClickUnlock, RequestBuildingUpgradeReq, onBuildingUpgrade, lockOperate, listContent, refreshBtn,
        buffListContent, timeText, refreshPriceText, refreshNum, refreshUnitIcon, nextUpdateTime,
        requestLockTime, refreshPrice, refreshUnit)

using Message::MessageEvent;
using Tarn::CommonVariable;
using Tarn::MsgManager;

Ref<ShopManager> ShopManager::instance;

namespace {

constexpr int refreshModule = CommonVariable::RefreshID::shop;

void stepDone(int step) {
  constexpr int whole = 99;
  if (Guide::isAt(CommonVariable::GUIDE_ENTRY::SHOP_GUIDE, step))
    Guide::instance->onStepOver(false, false, whole);
}

Ref<UBuilding> shop() {
  return UBuildingManager::building(CommonVariable::ShopBuildingId);
}

}  // namespace

void ShopManager::created() {
  if (!instance) instance = this;
  MsgManager::AddListener(MSG::ShopGoodsRes, this);
  MsgManager::AddListener(MSG::ShopGoodsBuyRes, this);
}

void ShopManager::destroyed() {
  MsgManager::RemoveListener(MSG::ShopGoodsRes, this);
  MsgManager::RemoveListener(MSG::ShopGoodsBuyRes, this);
}

// --- Opening and closing ---

void ShopManager::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                             bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  constexpr int opensShop = 2;
  const Action begins = mine([this] {
    refreshNum->setText("");
    refreshBtn->setActive(false);
    endCells(*listContent, 0);
    updateLevelInfo(0);
    checkTime(true);
    requestLockTime = 1;
  });
  const Action opened = mine([=, this] {
    stepDone(opensShop);
    if (MainMenuManager::instance) MainMenuManager::instance->lendCurrency(object());
    if (callback) callback();
  });
  BaseWindow::ShowWindow(type, needEffect, building, opened, FromMainUI, begins);
  RedDotDataMgr::Main_Shop_isRead = true;
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainShop);
  if (const auto refresh = RefreshNumJsonData::getItemData(refreshModule)) {
    refreshUnit = refresh->costUnit;
    refreshPrice = refresh->costNum;
    refreshUnitIcon->sprite = AssetsManager::LoadItemIcon(refreshUnit);
    refreshPriceText->setText(str(refreshPrice));
  }
  updateBuffList(BuffManager::buffList);
}

void ShopManager::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
  if (MainMenuManager::instance) MainMenuManager::instance->lendCurrency(nullptr);
  BaseWindow::HideWindow(needEffect, &freeMain, ControlBtn);
}

void ShopManager::onClickClose() {
  HOTFIX(this);
  constexpr int leavesShop = 8;
  if (MainButtonUi::_instance) MainButtonUi::_instance->closeShop();
  stepDone(leavesShop);
}

void ShopManager::onClickHelp() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->showHelp(CommonVariable::TipType::helpShop);
}

void ShopManager::frame(float seconds) {
  if (requestLockTime > 0) requestLockTime -= seconds;
  checkTime(false);
  if (BuffManager::buffList != shownBuffs) updateBuffList(BuffManager::buffList);
}

// --- What there is ---

void ShopManager::sendGoodsRequest() {
  HOTFIX(this);
  const int id = CommonVariable::ShopBuildingId;
  if (!LoadExcelData::AddLockMessageDic(MSG::ShopGoodsReq * 1000 + id)) return;
  OrlDebug::Log(str("==============> shopid:", id));
  ShopGoodsReq request;
  request.set_buildingid(id);
  Net::send(MSG::ShopGoodsReq, request);
}

void ShopManager::checkTime(bool immediately) {
  HOTFIX(this, immediately);
  const int64_t left = nextUpdateTime - Net::Connection::now();
  const bool due = nextUpdateTime > 0 && left < 0;
  if (immediately || (due && requestLockTime <= 0)) sendGoodsRequest();
  timeText->setText(nextUpdateTime < 1 || left < 0 ? "--:--:--" : clockText(left));
}

void ShopManager::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  constexpr int bought = 44;  // a sound
  const auto isMarket = [](int building) {
    const Ref<HeroShopManager> market = HeroShopManager::instance;
    return market && market->currentBuilding && market->currentBuilding->id == building;
  };
  if (msg == MSG::ShopGoodsRes) {
    const auto reply = messageEvent.as<ShopGoodsRes>();
    OrlDebug::Log("=============> on shop goods res:" + logText(*reply));
    Loom::QueueOnMainThread(mine([=, this] {
      if (reply->buildingid() == CommonVariable::ShopBuildingId)
        updateGoodsList(reply);
      else if (isMarket(reply->buildingid()))
        HeroShopManager::instance->UpdateCommodity(reply);
    }));
  } else if (msg == MSG::ShopGoodsBuyRes) {
    const auto reply = messageEvent.as<ShopGoodsBuyRes>();
    OrlDebug::Log("=============> on shop goods buy res:" + logText(*reply));
    Loom::QueueOnMainThread(mine([=, this] {
      if (reply->buildingid() == CommonVariable::ShopBuildingId)
        showGetItem(reply);
      else if (isMarket(reply->buildingid()))
        HeroShopManager::instance->showGetItem(reply);
      MusicManager::play(bought);
    }));
  }
}

void ShopManager::updateGoodsList(std::shared_ptr<const ShopGoodsRes> reply) {
  HOTFIX(this, reply);
  requestLockTime = 0;
  nextUpdateTime = reply->nextrefreshtime() / 1000;
  const int left = reply->maxrefreshnum() - reply->refreshnum();
  const int added = reply->vipmaxrefreshnum() - reply->viprefreshnum();
  refreshBtn->setActive(left > 0 || added > 0);
  refreshNum->setText(str("今日剩余刷新:", left) +
                      (reply->vipmaxrefreshnum() > 0 ? str("<color=#25C088> + ", added, "</color>") : ""));

  int count = reply->infos_size();
  if (const Ref<UBuilding> building = shop())
    if (const auto level = levelOf(*building)) {
      OrlDebug::Log(str("=================> on upgrade shop level :", building->ModelLevel));
      count = std::min<int>(count, level->F_capacity);
    }
  for (int i = 0; i < count; ++i) {
    SceneObject& cell = cellAt(*listContent, i);
    cell.setActive(true);
    cell.get<ShopItemManager>()->init(i, reply->infos(i), true, reply->rediocost(), reply->redioreward());
  }
  endCells(*listContent, count);
  updateLevelInfo(count);
}

void ShopManager::updateBuffList(const BuffManager::Buffs& list) {
  HOTFIX(this, list);
  shownBuffs = list;
  const auto shown = showBuffs(*buffListContent, list, [](const BuffJsonData& buff) {
    return buff.BuildingList().empty() || std::ranges::count(buff.BuildingList(), BuildingType::shangdian);
  });
  for (size_t i = 0; i < shown.size(); ++i) {
    Button& button = *buffListContent->child(int(i)).get<Button>();
    button.click.clear();
    button.click.add([buff = shown[i]] {
      const Ref<SceneObject> tip = UserInfo::instance ? UserInfo::instance->buffTip : nullptr;
      if (tip) tip->get<BuffTip>()->showSingleBuff(buff);
    });
  }
}

// --- Buying ---

bool ShopManager::affords(int item, int price) {
  HOTFIX_VALUE(item, price);
  constexpr int notEnoughOf = 70729, notEnough = 50205;
  if (InventoryManager::inquireAmount(item) >= price) return true;
  const auto row = ItemJsonData::getItemData(item);
  const auto tip = TipJsonData::getItemData(notEnoughOf);
  if (row && tip)
    ToastManager::tip(str(row->F_name, tip->F_des));
  else
    ToastManager::tip(notEnough);
  return false;
}

void ShopManager::onBuyGoods(int index, int goodsId, int purchaseType, int price, int buildingId) {
  HOTFIX(index, goodsId, purchaseType, price, buildingId);
  constexpr int buys = 3;
  if (!affords(purchaseType, price)) return;
  ShopGoodsBuyReq request;
  request.set_localtion(index + 1);
  request.set_buildingid(buildingId);
  request.set_goodsid(goodsId);
  Net::send(MSG::ShopGoodsBuyReq, request);
  stepDone(buys);
}

void ShopManager::showGetItem(std::shared_ptr<const ShopGoodsBuyRes> reply) {
  HOTFIX(this, reply);
  const int place = reply->localtion() - 1;
  if (place < 0 || place >= listContent->childCount() || !object().active()) return;
  listContent->child(place).get<ShopItemManager>()->showGetItem(reply->goodsid(), reply->goodsnum());
}

bool ShopManager::lockOperate(float cdtime) {
  HOTFIX_VALUE(this, cdtime);
  if (requestLockTime > 0) return true;
  requestLockTime = cdtime;
  return false;
}

void ShopManager::onClickRefresh() {
  HOTFIX(this);
  constexpr int refreshes = 6;
  if (lockOperate(1) || !LoadExcelData::AddLockMessageDic(MSG::UseNumBugReq)) return;
  if (!affords(refreshUnit, refreshPrice)) return;
  UseNumBugReq request;
  request.set_buildingid(CommonVariable::ShopBuildingId);
  request.set_moduleid(refreshModule);
  Net::send(MSG::UseNumBugReq, request);
  stepDone(refreshes);
}

// --- One more place ---

void ShopManager::updateLevelInfo(int count) {
  HOTFIX(this, count);
  const Ref<UBuilding> building = shop();
  if (!building) return;
  building->manager = object();  // hears of its upgrades
  const auto level = levelOf(*building);
  if (!level || level->F_upgrade_cost.empty() || count >= topCapacity(*level)) return;
  ItemCounts cost;
  readCostWithoutFailures(level->F_upgrade_cost, cost);
  if (cost.empty() || level->F_capacity >= listContent->childCount()) return;
  const auto& [unit, price] = *cost.begin();
  SceneObject& cell = listContent->child(level->F_capacity);
  cell.setActive(true);
  cell.get<ShopItemManager>()->initUnlock(unit, price, InventoryManager::inquireAmount(unit) >= price);
}

void ShopManager::onClickUnlock() {
  HOTFIX(this);
  constexpr int noShop = 70730, allUnlocked = 70731, tooLittle = 70732;
  constexpr int money = 9, jewels = 1;  // are not spent without a question
  if (lockOperate(0.2f)) return;
  const Ref<UBuilding> building = shop();
  if (!building) return ToastManager::tip(noShop);
  const auto level = levelOf(*building);
  if (!level) return;
  if (level->F_upgrade_cost.empty()) return ToastManager::tip(allUnlocked);
  ItemCounts cost;
  readStrictCost(level->F_upgrade_cost, cost);
  bool asks = false;
  for (const auto& [id, count] : cost) {
    if (InventoryManager::inquireAmount(id) < count) return ToastManager::tip(tooLittle);
    const auto item = ItemJsonData::getItemData(id);
    asks |= item && item->F_type == money && item->F_parameter == jewels;
  }
  if (!LoadExcelData::AddLockMessageDic(MSG::BuildingUpgradeReq)) return;
  if (!asks || !ToastManager::Instance) return RequestBuildingUpgradeReq();
  ToastManager::Instance->showMsgBox(MessageBox::OK_OR_CANCEL, "", "是否解锁新栏位",
                                     mine([this] { RequestBuildingUpgradeReq(); }), nullptr, "", false);
}

void ShopManager::RequestBuildingUpgradeReq() {
  HOTFIX(this);
  BuildingUpgradeReq request;
  request.set_id(CommonVariable::ShopBuildingId);
  Net::send(MSG::BuildingUpgradeReq, request);
}

void ShopManager::onBuildingUpgrade() {
  HOTFIX(this);
  sendGoodsRequest();
}
