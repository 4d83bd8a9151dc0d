#include "shop/HeroShopBox.h"

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/PlayerPrefsOverride.h"
#include "core/ids.h"
#include "core/tables/item.h"
#include "core/tables/shop.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "net/messageValue.h"
#include "shop/HeroShopManager.h"
#include "shop/ShopManager.h"
#include "toast/ToastManager.h"

MEMBERS(HeroShopBox, Component, Init, showGetItem, itemName, priceTip, itemNum, priceIcon, itemIcon,
        pieceIcon, heroPiece, sold, btnBuy, lastColor, itemId)

void HeroShopBox::created() {
  lastColor = priceTip->color;
}

void HeroShopBox::Init(int index, const ShopGoodsInfo& info) {
  HOTFIX(this, index, info);
  constexpr int onSale = 1;
  constexpr Color black{0, 0, 0};
  const int goodsId = info.goodsid();
  const auto goods = ShopJsonData::getItemData(goodsId);
  if (!goods) return;
  if (std::exchange(itemId, goods->F_item_id) != goods->F_item_id) meansAnew(btnBuy->object());
  const auto item = ItemJsonData::getItemData(itemId);
  const bool isPiece = item && item->F_type == ItemType::heroPiece;
  itemIcon->sprite = pieceIcon->sprite = AssetsManager::LoadItemIcon(itemId);
  heroPiece->setActive(isPiece);
  itemIcon->object().setActive(!isPiece);
  itemNum->setText(str("x", goods->F_number));
  itemName->setText(item ? std::string(item->F_name) : "");

  ItemCounts cost;
  readCostWithoutFailures(goods->F_purchase, cost);
  if (cost.empty()) return;
  const auto [currency, price] = *cost.begin();
  priceIcon->sprite = AssetsManager::LoadItemIcon(currency);
  priceTip->setText(str("x", price));
  priceTip->color = InventoryManager::inquireAmount(currency) < price ? black : lastColor;

  const bool sells = info.state() == onSale;
  btnBuy->click.clear();
  btnBuy->click.add([=, currency = currency, price = price] {
    const Ref<HeroShopManager> market = HeroShopManager::instance;
    if (market && market->currentBuilding)
      ShopManager::onBuyGoods(index, goodsId, currency, price, market->currentBuilding->id);
  });
  btnBuy->interactable = sells;
  btnBuy->object().setActive(sells);
  priceIcon->object().setActive(sells);
  sold->setActive(!sells);
}

void HeroShopBox::showGetItem(int goodsId, int count) {
  HOTFIX(this, goodsId, count);
  constexpr int heroes = 101;
  const auto goods = ShopJsonData::getItemData(goodsId);
  if (!goods) return;
  if (ToastManager::Instance && object().activeInScene())
    ToastManager::Instance->createGetItem(itemIcon->object().worldPosition(), goods->F_item_id, count,
                                          itemIcon->object().scale().x);
  // Whom the player has hired here is no surprise in the recruiting window.
  const auto item = ItemJsonData::getItemData(goods->F_item_id);
  if (goods->F_Group == heroes && item) PlayerPrefsOverride::SetInt(str("hero", item->F_parameter), 1);
}
