/*
 * Shows one reward of a task with its icon, count and quality board, and keeps id and count for
 * whoever lets the rewards fly after a claim.
 */
#include "task/MasterReward.h"

#include "core/AssetsManager.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Info.pb.h"
#include "net/messageValue.h"

MEMBERS(MasterReward, Component, itemId, itemNum, itemIcon, board, num, Init)

void MasterReward::Init(const Item& item) {
  HOTFIX(this, item);
  itemId = item.itemid();
  itemNum = item.num();
  itemIcon->sprite = AssetsManager::LoadItemIcon(itemId);
  num->setText(str("x", itemNum));
  // An item without a table row leaves the board's sprite as it was.
  if (const auto row = ItemJsonData::getItemData(itemId))
    board->sprite = AssetsManager::LoadItemBoardIcon(row->quality);
  object().setActive(true);
}
