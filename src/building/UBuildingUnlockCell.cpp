#include "building/UBuildingUnlockCell.h"

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/coloured.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"
#include "inventory/stock.h"

MEMBERS(UBuildingUnlockCell, Component, itemId, targetnum, nownum, NeedNum, icon, costNumText, cTip, init)

bool UBuildingUnlockCell::init(int itemid, int targetNum) {
  HOTFIX_VALUE(this, itemid, targetNum);
  const int held = InventoryManager::inquireAmount(itemid);
  const bool enough = held >= targetNum;
  itemId = itemid;
  targetnum = targetNum;
  nownum = held;
  NeedNum = targetNum - held;
  icon->sprite = AssetsManager::LoadItemIcon(itemid);
  cTip->setActive(enough);
  constexpr const char* plain = "#8A5743";
  if (targetNum <= 0) {
    costNumText->setText(coloured(plain, "无消耗"));
  } else {
    const char* color = enough ? plain : Tarn::CommonVariable::fontcolor_red;
    costNumText->setText(coloured(color, heldText(held)) + coloured(plain, "/", targetNum));
  }
  return enough;
}
