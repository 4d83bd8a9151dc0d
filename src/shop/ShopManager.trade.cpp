// What the player does in the shop: buys, has the goods changed, and gets one more place.
#include "shop/ShopManager.h"

#include "building/UBuilding.h"
#include "building/buildingLevel.h"
#include "core/CommonVariable.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "core/tables/item.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "shop/ShopItemManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "toast/ask.h"

using Tarn::CommonVariable;

// --- Buying ---

bool ShopManager::affords(int item, int price) {
  HOTFIX_VALUE(item, price);
  if (InventoryManager::inquireAmount(item) >= price) return true;
  const auto row = ItemJsonData::getItemData(item);
  const auto tip = TipJsonData::getItemData(Tip::currencyMissing);
  if (row && tip)
    ToastManager::tip(str(row->F_name, tip->F_des));
  else
    ToastManager::tip(Tip::notEnough);
  return false;
}

void ShopManager::onBuyGoods(int index, int goodsId, int purchaseType, int price, int buildingId) {
  HOTFIX(index, goodsId, purchaseType, price, buildingId);
  if (!affords(purchaseType, price)) return;
  ShopGoodsBuyReq request;
  request.set_localtion(index + 1);
  request.set_buildingid(buildingId);
  request.set_goodsid(goodsId);
  if (purchases[{buildingId, index + 1}].send(request, {MSG::ShopGoodsBuyRes})) Guide::did(Act::Bought);
}

void ShopManager::showGetItem(Shared<const ShopGoodsBuyRes> reply) {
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
  constexpr float look = 4;  // 1.2 s: a second tap would pay for goods that nobody has seen
  if (lockOperate(1) || !mayAsk(MSG::UseNumBugReq, look)) return;
  if (!affords(refreshUnit, refreshPrice)) return;
  UseNumBugReq request;
  request.set_buildingid(CommonVariable::ShopBuildingId);
  request.set_moduleid(CommonVariable::RefreshID::shop);
  if (refresh.send(request, {MSG::UseNumBugRes})) Guide::did(Act::Refreshed);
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
  offeredAt = building->ModelLevel;
  cell.get<ShopItemManager>()->initUnlock(unit, price, InventoryManager::inquireAmount(unit) >= price);
}

void ShopManager::onClickUnlock() {
  HOTFIX(this);
  if (lockOperate(0.2f) || upgrade.waits()) return;
  const Ref<UBuilding> building = shop();
  if (!building) return ToastManager::tip(Tip::noShop);
  const auto level = levelOf(*building);
  if (!level) return;
  if (level->F_upgrade_cost.empty()) return ToastManager::tip(Tip::slotsFull);
  // What is still offered has just come, and the next one costs something else.
  if (building->ModelLevel != offeredAt) return sendGoodsRequest();
  ItemCounts cost;
  readStrictCost(level->F_upgrade_cost, cost);
  std::string price;  // asked for before any jewels are spent
  bool asks = false;
  for (const auto& [id, count] : cost) {
    if (InventoryManager::inquireAmount(id) < count) return ToastManager::tip(Tip::slotCostMissing);
    const auto item = ItemJsonData::getItemData(id);
    if (!item) continue;
    asks |= item->F_type == ItemType::money && item->F_parameter == ItemId::jewel;
    price += str(price.empty() ? "" : "、", count, item->F_name);
  }
  if (!mayAsk(MSG::BuildingUpgradeReq)) return;
  if (!asks) return RequestBuildingUpgradeReq();
  askPlayer(str("是否解锁新栏位？\n需要", price), mine([this] { RequestBuildingUpgradeReq(); }));
}

void ShopManager::RequestBuildingUpgradeReq() {
  HOTFIX(this);
  BuildingUpgradeReq request;
  request.set_id(CommonVariable::ShopBuildingId);
  upgrade.send(request);
}

void ShopManager::onBuildingUpgrade(bool islevelUp) {
  HOTFIX(this, islevelUp);
  if (islevelUp) upgrade.answered();
  sendGoodsRequest();
}
