// The chosen order of the express station: who has given it, what he wants, and what he pays.
#include "logistics/Express.h"

#include <algorithm>

#include "building/UBuildingManager.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/ids.h"
#include "core/tables/hero.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/Exchange.pb.h"
#include "inventory/InventoryManager.h"
#include "inventory/NotEnoughUIManager.h"
#include "inventory/TextMsgManager.h"
#include "inventory/stock.h"
#include "logistics/ExpressCell.h"
#include "net/NetManager.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

using Tarn::CommonVariable;

namespace {

// ExpressCell.cpp has the same two values. They must agree, or the cell and this panel would judge
// one order differently.
enum State { Open = 0, Cooling = 1 };

}  // namespace

// The chosen order stays while it can be delivered; else the first that can, or the last of all.
void Express::currentCellAutoSet() {
  HOTFIX(this);
  // checkCanFinish repaints the cell's board as well, so this test also brings the picture up to
  // date.
  if (currentCell && currentCell->object().active() && currentCell->checkCanFinish())
    return selectCell(currentCell);
  Ref<ExpressCell> chosen;
  for (const auto& [id, cell] : expressInfos) {
    if (!cell->object().active()) continue;
    // Each active cell overwrites the one before until a deliverable one ends the loop. Of three
    // active cells with only the second ready, the second is taken; with none ready, the third;
    // with none active it stays empty and selectCell shows that there is no order.
    chosen = cell;
    if (cell->checkCanFinish()) break;
  }
  selectCell(chosen);
}

// Takes an empty cell, too, which clears the choice. The old mark goes before the new one is set,
// so choosing the same cell again leaves it marked.
void Express::selectCell(Ref<ExpressCell> cell) {
  HOTFIX(this, cell);
  if (currentCell) currentCell->setSecState(false);
  currentCell = cell;
  if (currentCell) {
    currentCell->setSecState(true);
    currentCell->object().toFront();  // its neighbours may lie over it
  }
  meansAnew(*accept->object().parent());  // whoever has just discarded an order doesn't mean this one
  updateCurrentInfoState(true);
}

// Picks one of three views: no order, waiting, or the details of an open order. Customer and
// details are redrawn only with force, so whoever changes the order has to pass true; without it
// an open order's details stay as they are.
void Express::updateCurrentInfoState(bool force) {
  HOTFIX(this, force);
  showDelivery();
  // Fetched anew each time, as checkData may have given the cell another order since.
  currentInfo = currentCell ? currentCell->getInfo() : nullptr;
  if (!currentInfo) return showNoOrder();
  if (force) showCustomer();
  if (currentInfo->state() != Open) return showWaiting();
  if (force) showDetails();
}

void Express::showNoOrder() {
  infonode->setActive(false);
  cdnode->setActive(true);
  accept->object().setActive(false);
  speedUpBtn->setActive(false);
  cdStateTip->setText(expresslist ? "该订单已取消" : "");  // until the first list nobody knows
  cdTip->setText("");
  currentNode->setActive(true);
  currentNPC->sprite = defaultIcon;
  portrait.putAway();
}

void Express::showCustomer() {
  constexpr float size = 1.05f;
  const int hero = currentInfo->showheromodelid();
  // A hero counts as known only with a positive id and a row in the table; for others currentNode
  // is shown instead of heroParent.
  const bool known = hero > 0 && HeroStarJsonData::star(hero, 1);
  currentNode->setActive(!known);
  heroParent->setActive(known);
  currentNPC->sprite = defaultIcon;
  if (!known || !object().active()) return portrait.putAway();
  // A model that already stands there isn't loaded a second time.
  if (portrait.model() != hero) portrait.show(hero, *heroParent, size);
}

void Express::showWaiting() {
  infonode->setActive(false);
  cdnode->setActive(true);
  accept->object().setActive(false);
  // getSpeedUpInfo must have found a price before; while one of the three values is below 1 the
  // button stays hidden.
  const bool priced = speedup_unit >= 1 && speedup_price >= 1 && speedup_pricerate >= 1;
  speedUpBtn->setActive(currentInfo->state() == Cooling && priced);
  // In a state that is neither open nor cooling both buttons are hidden and the texts keep what
  // they said last.
  if (currentInfo->state() != Cooling) return;
  // cd is a point in time in milliseconds, the connection's clock counts seconds. The difference
  // stops at 0 when the time is already over. 125 seconds left read as 2 minutes and 5 seconds,
  // while 45 leave the minutes out.
  const int64_t left = std::max<int64_t>(currentInfo->cd() / 1000 - Net::Connection::now(), 0);
  const std::string minutes = left >= 60 ? str(left / 60, "分") : "";
  cdStateTip->setText("等待新订单");
  cdTip->setText(str("下一个订单出现还有", minutes, left % 60, "秒"));
  if (priced) speedupCost->setText(str(priceOfTime(left, 1, speedup_pricerate)));
}

void Express::showDetails() {
  showCost();
  showReward();
  cdnode->setActive(false);
  accept->object().setActive(true);
  infonode->setActive(true);
}

// Paints what the order costs and collects the shortfall for the shop list on the way. With 3 held
// of 5 needed the row reads 3/5 with the 3 in red, and 2 go on the list; holding exactly 5 is
// enough.
void Express::showCost() {
  const Ref<UBuilding>* station = UBuildingManager::buildingforTypeDic.get(BuildingType::kuaidizhan);
  NotEnoughUIManager& missing = *get<NotEnoughUIManager>();
  // Emptied first, or the shortfall of the order shown before would be added to this one's.
  missing.ClearRewards();
  for (int i = 0; i < currentInfo->cost_size(); ++i) {
    const int item = currentInfo->cost(i).itemid(), needed = int(currentInfo->cost(i).num());
    const int held = InventoryManager::inquireAmount(item);
    const char* color = held >= needed ? CommonVariable::fontcolor_bulle : CommonVariable::fontcolor_red;
    SceneObject& row = cellAt(*costContent, i);
    row.setActive(true);
    // Without a station the row still shows icon and amounts, but its TextMsgManager isn't set up
    // for this item.
    if (station) row.get<TextMsgManager>()->Init(item, needed, *station, 0, WindowType::SkipUI);
    row.child(0).get<Image>()->sprite = AssetsManager::LoadItemIcon(item);
    row.child(1).get<Text>()->setText(str("<color=", color, ">", held, "/</color><color=",
                                          CommonVariable::fontcolor_bulle, ">", needed, "</color>"));
    if (held < needed) missing.AddRewards(item, needed - held);
  }
  endCells(*costContent, currentInfo->cost_size());
}

void Express::showReward() {
  for (int i = 0; i < currentInfo->reward_size(); ++i) {
    const Item& reward = currentInfo->reward(i);
    SceneObject& row = cellAt(*bonusNode, i);
    // The partner's row appears only while currentNPC's object is active; other rewards don't
    // depend on it.
    row.setActive(currentNPC->object().active() || reward.itemid() != ItemId::partner);
    row.child(0).get<Text>()->setText(str(int64_t(reward.num())));
    row.child(1).get<Image>()->sprite =
        reward.itemid() == ItemId::experience ? expIcon : AssetsManager::LoadLitterItemIcon(reward.itemid());
  }
  endCells(*bonusNode, currentInfo->reward_size());
}

void Express::getSpeedUpInfo() {
  HOTFIX(this);
  const auto price = TimeAccelerateJsonData::getItemData(CommonVariable::TIME_ACCELERATE::EXPRESS);
  // A missing row or a negative value leaves the earlier price in force. A zero does get through,
  // and showWaiting then hides the button.
  if (!price || std::min({price->F_item_type, price->F_item_num, price->F_ratio}) < 0) return;
  speedup_unit = price->F_item_type;
  speedup_price = price->F_item_num;
  speedup_pricerate = price->F_ratio;
  speedupUnitIcon->sprite = AssetsManager::LoadItemIcon(speedup_unit);
}
