/*
 * Shows a usable card with the number held and asks the server to use one on a click. The count is
 * read in init, which needs a valid row and must run before either click handler.
 */
#include "market/MarketItem.h"

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/coloured.h"
#include "core/cooldown.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "net/msg.h"
#include "toast/ToastManager.h"

MEMBERS(MarketItem, Component, itemName, use, num, itemIcon, itemnum, init, OnClickUse, OnClickItemMessage)

void MarketItem::init(Row<ItemJsonData> row) {
  HOTFIX(this, row);
  itemjsonData = row;
  itemnum = InventoryManager::inquireAmount(row->id);
  itemName->setText(row->F_name);
  use->setText("使用");
  // The 1 is what one use costs: 3 held reads "3/1" in green, none reads "0/1" in red.
  num->setText(coloured(itemnum >= 1 ? "#82bf20" : Tarn::CommonVariable::fontcolor_limitred, itemnum) + "/1");
  itemIcon->sprite = AssetsManager::LoadItemIcon(row->id);
}

void MarketItem::OnClickUse() {
  HOTFIX(this);
  if (!mayAsk(MSG::ItemUseReq)) return;
  // Relies on the count from the last init.
  if (itemnum < 1) return ToastManager::tip(Tip::noneHeld);
  ItemUseReq request;
  request.set_itemid(itemjsonData->id);
  request.set_itemnum(1);
  // The tip follows send's result and does not wait for the server's answer.
  if (asked.send(request, {MSG::ItemUseRes})) ToastManager::tip(Tip::used);
}

void MarketItem::OnClickItemMessage() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->openItemMessage(itemjsonData->id, object(), 0);
}
