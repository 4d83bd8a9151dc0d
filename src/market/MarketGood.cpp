/*
 * Shows one good in the market window's list and makes it the window's current one when selected.
 * Init fills the entry and calls UpDateGoodNum for stock and lock; Select moves the mark from the
 * previous good and requests the panel's data. The entry has to sit below a MarketWnd, since the
 * current good and the container come from there.
 */
#include "market/MarketGood.h"

#include "core/AssetsManager.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/tables/item.h"
#include "core/tables/production.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Market.pb.h"
#include "inventory/InventoryManager.h"
#include "market/MarketWnd.h"
#include "net/send.h"

MEMBERS(MarketGood, Component, goodName, goodNum, GoodIcon, fluctuation, select, fluctuationSpr, itemid,
        itemNum, islock, GetItemID, GetItemNum, Init, UpDateGoodNum, Select, UnSelect,
        requestMarketItemPanelRes)

void MarketGood::Init(int itemid, float price) {
  HOTFIX(this, itemid, price);
  const auto row = ItemJsonData::getItemData(itemid);
  this->itemid = itemid;
  goodName->setText(row ? std::string(row->F_name) : "");
  GoodIcon->sprite = AssetsManager::LoadItemIcon(itemid);
  // A price change of 0 shows the rising picture.
  fluctuation->sprite = fluctuationSpr.at(price >= 0 ? 0 : 1);
  UpDateGoodNum();
  UnSelect();
}

void MarketGood::UpDateGoodNum() {
  HOTFIX(this);
  const auto recipe = SynthesisJsonData::getItemData(itemid);
  // A good without a recipe gets level 0 and so is not locked by it. With level 10, a player at 9
  // sees the level instead of the stock.
  const int level = recipe ? recipe->F_unlocking : 0;
  islock = Tarn::UserData::level < level;
  itemNum = InventoryManager::inquireAmount(itemid);
  goodNum->setText(islock ? str(level, "级解锁") : str("库存:", itemNum));
  GoodIcon->tint = islock ? Tint::Grey : Tint::Plain;
}

MarketWnd& MarketGood::window() const {
  return *object().inParents<MarketWnd>();
}

void MarketGood::Select(bool onClick) {
  HOTFIX(this, onClick);
  constexpr int selects = 16030000;
  const bool rested = mayAsk(itemid + selects);
  // A reference, so the assignment below changes the window's own field.
  Ref<MarketGood>& current = window().currentGood;
  // These limits hold for clicks; a selection made by code goes on and asks again even for the
  // current good.
  if (onClick && (!rested || current == this)) return;
  // The old mark goes before the new one is set, which also works when both are the same good.
  if (current) current->UnSelect();
  current = this;
  select->setActive(true);
  // The window is told to wait before the request leaves.
  window().awaitPanel();
  requestMarketItemPanelRes();
}

void MarketGood::UnSelect() {
  HOTFIX(this);
  select->setActive(false);
}

void MarketGood::requestMarketItemPanelRes() {
  HOTFIX(this);
  MarketItemPanelReq request;
  request.set_itemid(itemid);
  request.set_containerid(window().container());
  Net::send(request);
}
