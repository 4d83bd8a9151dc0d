#include "shop/ShopManager.h"

#include <algorithm>

#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "building/UBuildingManager.h"
#include "building/buffIcons.h"
#include "building/buildingLevel.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/coloured.h"
#include "core/cooldown.h"
#include "core/tables/general.h"
#include "core/timeText.h"
#include "engine/button.h"
#include "engine/group.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/send.h"
#include "shop/HeroShopManager.h"
#include "shop/ShopItemManager.h"
#include "ui/Help.h"
#include "ui/itemCell.h"

MEMBERS(ShopManager, BaseWindow, instance, onClickClose, onClickHelp, onClose, sendGoodsRequest, checkTime,
        updateGoodsList, updateLevelInfo, updateBuffList, affords, onBuyGoods, showGetItem, onClickRefresh,
        onClickUnlock, RequestBuildingUpgradeReq, onBuildingUpgrade, lockOperate, listContent, refreshBtn,
        buffListContent, timeText, refreshPriceText, refreshNum, refreshUnitIcon, nextUpdateTime,
        requestLockTime, refreshPrice, refreshUnit, onDataRes)

using Message::MessageEvent;
using Tarn::CommonVariable;
using Tarn::MsgManager;

Ref<ShopManager> ShopManager::instance;

Ref<UBuilding> ShopManager::shop() {
  return UBuildingManager::building(CommonVariable::ShopBuildingId);
}

void ShopManager::created() {
  if (!instance) instance = this;
  MsgManager::AddListener(MSG::ShopGoodsRes, this);
  MsgManager::AddListener(MSG::ShopGoodsBuyRes, this);
  BuffManager::changed.add({this, &ShopManager::updateBuffList});
}

void ShopManager::destroyed() {
  MsgManager::RemoveListener(MSG::ShopGoodsRes, this);
  MsgManager::RemoveListener(MSG::ShopGoodsBuyRes, this);
  BuffManager::changed.remove({this, &ShopManager::updateBuffList});
}

// --- Opening and closing ---

bool ShopManager::opens(Ref<UBuilding>) {
  RedDotDataMgr::Main_Shop_isRead = true;
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainShop);
  if (const auto refresh = RefreshNumJsonData::getItemData(CommonVariable::RefreshID::shop)) {
    refreshUnit = refresh->costUnit;
    refreshPrice = refresh->costNum;
    refreshUnitIcon->sprite = AssetsManager::LoadItemIcon(refreshUnit);
    refreshPriceText->setText(str(refreshPrice));
  }
  updateBuffList(BuffManager::buffList);
  return true;
}

void ShopManager::appears() {
  refreshNum->setText("");
  refreshBtn->setActive(false);
  updateLevelInfo(0);
  endCells(*listContent, 0);  // one more place is offered behind the goods
  requestLockTime = 1;
}

void ShopManager::stands() {
  if (MainMenuManager::instance) MainMenuManager::instance->lendCurrency(object());
}

bool ShopManager::closes() {
  onClose();
  return true;
}

void ShopManager::onClose() {
  HOTFIX(this);
  if (MainMenuManager::instance) MainMenuManager::instance->returnCurrency(object());
}

void ShopManager::onClickClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->closeShop();
}

void ShopManager::onClickHelp() {
  HOTFIX(this);
  showHelp(CommonVariable::TipType::helpShop);
}

void ShopManager::frame(float seconds) {
  if (requestLockTime > 0) requestLockTime -= seconds;
  listContent->need<Group>().interactable = !refresh.waits();  // what is being changed can't be had any more
  checkTime(false);
}

// --- What there is ---

void ShopManager::sendGoodsRequest() {
  HOTFIX(this);
  const int id = CommonVariable::ShopBuildingId;
  if (!mayAsk(MSG::ShopGoodsReq * 1000 + id)) return;
  OrlDebug::Log(str("==============> shopid:", id));
  ShopGoodsReq request;
  request.set_buildingid(id);
  Net::send(request);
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
    Loom::QueueOnMainThread(mine([=, this] {
      if (reply->buildingid() == CommonVariable::ShopBuildingId)
        updateGoodsList(reply);
      else if (isMarket(reply->buildingid()))
        HeroShopManager::instance->UpdateCommodity(reply);
    }));
  } else if (msg == MSG::ShopGoodsBuyRes) {
    const auto reply = messageEvent.as<ShopGoodsBuyRes>();
    Loom::QueueOnMainThread(mine([=, this] {
      if (reply->buildingid() == CommonVariable::ShopBuildingId)
        showGetItem(reply);
      else if (isMarket(reply->buildingid()))
        HeroShopManager::instance->showGetItem(reply);
      MusicManager::play(bought);
    }));
  }
}

void ShopManager::updateGoodsList(Shared<const ShopGoodsRes> reply) {
  HOTFIX(this, reply);
  requestLockTime = 0;
  const int64_t next = reply->nextrefreshtime() / 1000;
  // Whoever taps on would pay for goods that he hasn't seen.
  if (std::exchange(nextUpdateTime, next) != next) meansAnew(*refreshBtn);
  const int left = reply->maxrefreshnum() - reply->refreshnum();
  const int added = reply->vipmaxrefreshnum() - reply->viprefreshnum();
  refreshBtn->setActive(left > 0 || added > 0);
  refreshNum->setText(str("今日剩余刷新:", left) +
                      (reply->vipmaxrefreshnum() > 0 ? coloured("#25C088", " + ", added) : ""));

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
  offerBuffs(*buffListContent, list, BuildingType::shangdian);
}
