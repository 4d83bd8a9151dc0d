/*
 * Offers one experience item to the hero of a level-up panel. A tap adds one unit to the panel's
 * choice and calls its Use at once, while long-press signals only add and leave Use to the end of
 * the press. The number on the cell is what the store holds less what the panel has already
 * chosen, and Init must come first because that needs both the panel and the item id.
 */
#include "hero/heroLevelCell.h"

#include "core/cooldown.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "hero/HeroLevelUp.h"
#include "inventory/InventoryManager.h"
#include "net/msg.h"
#include "toast/ToastManager.h"
#include "ui/ExtendButton.h"
#include "ui/itemCell.h"

MEMBERS(heroLevelCell, Component, Init, UpDateitemNum, OnClick, onLongPress, OnPressCancel, ClearSelectButton,
        itemId, itemNum, select, favor, gain)

void heroLevelCell::Init(Row<HeroItemExpJsonData> expItem, Ref<HeroLevelUp> heroLevelUp) {
  HOTFIX(this, expItem, heroLevelUp);
  this->heroLevelUp = heroLevelUp;
  // A cell can be filled again for another item; handlers left from the last time would add a
  // second unit for each tap.
  ClearSelectButton();
  select->click.add(mine([this] { OnClick(); }));
  select->onLongPress.add(mine([this] { onLongPress(); }));
  select->onPressCancel.add(mine([this] { OnPressCancel(); }));
  itemId = expItem->f_item_id;
  favor->setActive(!expItem->f_like.empty());
  gain->setText(str("+", expItem->f_exp));
  UpDateitemNum();
}

void heroLevelCell::UpDateitemNum() {
  HOTFIX(this);
  // With 5 in the store and 2 already chosen in the panel, 3 are left to give.
  itemNum = InventoryManager::inquireAmount(itemId) - heroLevelUp->chosen(itemId);
  showItem(object(), itemId, str(itemNum));
}

// At the highest level he takes nothing more.
bool heroLevelCell::add() {
  if (itemNum < 1) return false;
  if (heroLevelUp->isFull()) {
    if (mayAsk(Tip::heroLevelFull, 5)) ToastManager::tip(Tip::heroLevelFull);  // not for every present
    return false;
  }
  heroLevelUp->addItemDic(itemId);
  showItem(object(), itemId, str(--itemNum));  // the store may know of some already
  return true;
}

void heroLevelCell::OnClick() {
  HOTFIX(this);
  constexpr float pause = 0.1f;
  if (mayAsk(MSG::HeroLevelUpgradeReq, pause) && add()) heroLevelUp->Use();
}

void heroLevelCell::onLongPress() {
  HOTFIX(this);
  add();
}

void heroLevelCell::OnPressCancel() {
  HOTFIX(this);
  heroLevelUp->Use();
}

void heroLevelCell::ClearSelectButton() {
  HOTFIX(this);
  for (Signal<>* told : {&select->click, &select->onLongPress, &select->onPressCancel}) told->clear();
}
