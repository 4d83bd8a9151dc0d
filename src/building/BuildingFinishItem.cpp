/*
 * Compares the stock of one item with the amount needed, shows both numbers and tells the caller
 * whether it suffices. The numbers are a snapshot: init has to be called again when the stock
 * changes.
 */
#include "building/BuildingFinishItem.h"

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/coloured.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"
#include "inventory/stock.h"

MEMBERS(BuildingFinishItem, Component, icon, inventoryNum, needNum, over, itemId, nownum, targetnum, init)

using Tarn::CommonVariable;

bool BuildingFinishItem::init(int itemid, int targetNum) {
  HOTFIX_VALUE(this, itemid, targetNum);
  const int held = InventoryManager::inquireAmount(itemid);
  // Holding 3 of 5 gives red text and false; 5 of 5 gives green and true.
  const bool enough = held >= targetNum;
  itemId = itemid;
  nownum = held;
  targetnum = targetNum;
  icon->sprite = AssetsManager::LoadItemIcon(itemid);
  over->setActive(enough);
  // Nothing is needed, so words take the place of the numbers.
  if (targetNum <= 0) {
    inventoryNum->setText("无");
    needNum->setText("消耗");
    return enough;
  }
  const char* color = enough ? CommonVariable::fontcolor_green : CommonVariable::fontcolor_red;
  inventoryNum->setText(coloured(color, heldText(held)));
  needNum->setText(str(targetNum));
  return enough;
}
