#include "shop/ShopItemManager.h"

#include <algorithm>
#include <limits>

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "core/tables/item.h"
#include "core/tables/shop.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "net/messageValue.h"
#include "shop/ShopManager.h"
#include "toast/ToastManager.h"

MEMBERS(ShopItemManager, Component, init, initUnlock, onClickUnlock, showGetItem, OpenItemMessage,
        callToMiniprogramAuth, updateAccountInfo, textName, textNum, textPrice, icon, priceIcon, btnBuy,
        btnShopItem, LockBoard, soldOut, numRate, itemId)

using Tarn::CommonVariable;
using Tarn::UserData;

void ShopItemManager::init(int index, const ShopGoodsInfo& info, bool isUnLock, int costrate, int numrate) {
  HOTFIX(this, index, info, isUnLock, costrate, numrate);
  constexpr int onSale = 1;
  LockBoard->setActive(false);
  const int goodsId = info.goodsid();
  const auto goods = isUnLock ? ShopJsonData::getItemData(goodsId) : nullptr;
  if (!goods) return;
  becomes(goodsId);
  itemId = goods->F_item_id;
  numRate = numrate;
  const auto item = ItemJsonData::getItemData(itemId);
  textName->setText(item ? std::string(item->F_name) : "");
  icon->sprite = AssetsManager::LoadItemIcon(itemId);
  textNum->setText(str("x", int64_t(numrate) * goods->F_number));

  ItemCounts cost;
  readCostWithoutFailures(goods->F_purchase, cost);
  if (cost.empty()) return;
  const auto& [currency, amount] = *cost.begin();
  const int price = int(std::min<int64_t>(int64_t(costrate) * amount, std::numeric_limits<int>::max()));
  offer(currency, price, mine([=, this, currency = currency] { buy(index, goodsId, currency, price); }));
  const bool sold = info.state() != onSale;
  if (sold) textPrice->setText("已售出");
  soldOut->setActive(sold);
  btnBuy->object().setActive(!sold);
  const bool affordable = !sold && InventoryManager::inquireAmount(currency) >= price;
  btnBuy->object().setTag(affordable ? "GUIDE_shop_1_btn_buy" : "Untagged");
}

void ShopItemManager::initUnlock(int unitId, int price, bool canUpgrade) {
  HOTFIX(this, unitId, price, canUpgrade);
  becomes(0);
  LockBoard->setActive(true);
  soldOut->setActive(false);
  btnBuy->object().setActive(true);
  btnBuy->object().setTag("Untagged");
  offer(unitId, price, mine([this] { onClickUnlock(); }));
}

// Whoever has meant the goods before doesn't buy these.
void ShopItemManager::becomes(int goods) {
  if (std::exchange(offered, goods) != goods) meansAnew(btnBuy->object());
}

void ShopItemManager::offer(int currency, int64_t price, std::function<void()> press) {
  priceIcon->sprite = AssetsManager::LoadItemIcon(currency);
  textPrice->setText(str(price));
  btnBuy->click.clear();
  btnBuy->click.add(std::move(press));
}

void ShopItemManager::onClickUnlock() {
  HOTFIX(this);
  if (ShopManager::instance) ShopManager::instance->onClickUnlock();
}

void ShopItemManager::buy(int index, int goodsId, int currency, int price) {
  constexpr int points = 10001;  // are kept by the makers' shop
  if (itemId == points && (UserData::WxUnionId.empty() || !UserData::MiniShopTag))
    return callToMiniprogramAuth();
  ShopManager::onBuyGoods(index, goodsId, currency, price, CommonVariable::ShopBuildingId);
}

// What a doubled offer adds flies by itself, a moment later.
void ShopItemManager::showGetItem(int goodsId, int itemNum) {
  HOTFIX(this, goodsId, itemNum);
  constexpr float beside = 50, pause = 0.2f;
  const auto goods = ShopJsonData::getItemData(goodsId);
  if (!goods) return;
  const auto fly = [this, item = int(goods->F_item_id)](float x, int64_t count) {
    const Vec3 from = icon->object().worldPosition() + Vec3{x, 0};
    if (ToastManager::Instance)
      ToastManager::Instance->createGetItem(from, item,
                                            int(std::min<int64_t>(count, std::numeric_limits<int>::max())),
                                            icon->object().scale().x);
  };
  fly(beside, itemNum);
  if (numRate > 1) later(pause, mine([=, more = int64_t(itemNum) * (numRate - 1)] { fly(-beside, more); }));
}

void ShopItemManager::OpenItemMessage() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->openItemMessage(itemId, icon->object(), 0);
}

void ShopItemManager::callToMiniprogramAuth() {
  HOTFIX(this);
  CommonVariable::callToMiniprogramByPath(
      str("pages/login/login?onlyAuth=true&orlAppId=velmora&orlAccountId=", UserData::AccountId),
      mine([this] { updateAccountInfo(); }), "");
}

void ShopItemManager::updateAccountInfo() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->fetchAccount();
}
