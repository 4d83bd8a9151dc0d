#include "inventory/SellBoard.h"

#include "core/AssetsManager.h"
#include "core/cooldown.h"
#include "core/cost.h"
#include "core/tables/item.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "net/msg.h"
#include "task/Guide.h"

MEMBERS(SellBoard, ItemPanel, show, onClickSell, onClickClose, onSellItemOut, itemIcon, priceIcon,
        itemSellNum, goleNum, price)
KNOWN_AS(SellBoard, Id, SellBoard::itemId)
KNOWN_AS(SellBoard, sellNum, SellBoard::exchangeNum)
KNOWN_AS(SellBoard, btnSell, SellBoard::btnUse)

// Half of them, to begin with.
void SellBoard::show(int id, int total) {
  HOTFIX(this, id, total);
  ItemCounts worth;
  if (const auto row = ItemJsonData::getItemData(id)) readCostUntilFailure(row->F_sell, worth);
  if (worth.empty()) return;
  ready = true;
  std::tie(InventoryManager::priceType, price) = *worth.begin();
  itemIcon->sprite = AssetsManager::LoadItemIcon(id);
  priceIcon->sprite = AssetsManager::LoadItemIcon(InventoryManager::priceType);
  open(id);
  offer((total + 1) / 2, total);
}

void SellBoard::showNumbers() {
  itemSellNum->setText(str("x", exchangeNum));
  goleNum->setText(str("x", int64_t(exchangeNum) * price, ")"));
}

void SellBoard::onClickSell() {
  HOTFIX(this);
  if (!tapped() || !mayAsk(MSG::ItemSellReq)) return;
  ItemSellReq request;
  request.set_itemid(itemId);
  request.set_num(exchangeNum);
  if (!asked.send(request)) return;
  sold = itemId;
  Guide::asked(Act::Sold);
}

void SellBoard::onClickClose() {
  HOTFIX(this);
  constexpr float small = 0.6f, time = 0.15f;
  const Ref<SceneObject> board = object().find("board");
  Tween::stop(board);
  Tween::scale(board, small, time).then(mine([this] { Close(); }));
  if (!asked.waits()) InventoryManager::sellOperateId = InventoryManager::priceType = -1;
}

void SellBoard::taken(int item) {
  if (item != sold) return;
  sold = 0;
  asked.answered();
  Guide::did(Act::Sold);
}

void SellBoard::onSellItemOut() {
  HOTFIX(this);
  ready = false;  // nothing more is sold while it closes
  onClickClose();
}
