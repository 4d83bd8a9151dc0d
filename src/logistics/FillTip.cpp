/*
 * Shows what a slot needs, with the item that may pay instead, and passes the player's choice on
 * to the slot's owner. show copies the slot into the fields, and onFill, UpdateReward and
 * UpdateShowUI work from that copy. The owner does the real loading through Fillable::fill; the
 * tip closes right after asking and doesn't wait for the answer.
 */
#include "logistics/FillTip.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/tables/item.h"
#include "core/tip.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"
#include "inventory/NotEnoughUIManager.h"
#include "inventory/stock.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"

MEMBERS(Fillable, Component)
MEMBERS(FillTip, Component, instance, show, onFill, close, UpdateShowUI, updatePosition, UpdateReward, icon,
        itemNum, repayIcon, repayNum, repayTip, repayBtn, infoNode, board, arrow, expNum, repayUnit,
        repayCost, itemId, needNum, moduleType, buildingType, index, notEnoughNum, target)

using Tarn::CommonVariable;

Ref<FillTip> FillTip::instance;

void FillTip::show(int buildingType, int moduleType, Ref<Fillable> target, int index) {
  HOTFIX(this, buildingType, moduleType, target, index);
  const Fillable::Slot slot = target ? target->slot(index) : Fillable::Slot{};
  // Without a target, for an empty slot or a full one, nothing is touched: a tip that is already
  // open keeps its contents.
  if (!slot.itemId || slot.isFull) return;
  instance = this;  // each feature has a tip of its own
  this->buildingType = buildingType;
  this->moduleType = moduleType;
  this->target = target;
  this->index = index;
  itemId = slot.itemId;
  needNum = slot.num;
  // With 5 needed and 3 in store 2 are missing; with 8 in store it is 0, not a negative number.
  notEnoughNum = std::max(needNum - InventoryManager::inquireAmount(itemId), 0);
  expNum->setText(str(slot.experience));
  icon->sprite = AssetsManager::LoadItemIcon(itemId);
  itemNum->setText(stockText(itemId, needNum));
  object().setActive(true);
  showRepay();
  // Before updatePosition, which reads the arrow's place to decide where the panel opens.
  arrow->setWorldPosition(target->getItemPosition(index));
  updatePosition();
}

// Looks for an item that may replace the goods in this building and module. Only the first row
// counts, and without one the button is disabled and the repay fields keep their values.
void FillTip::showRepay() {
  constexpr int replacesGoods = 2;
  const auto rows = ItemTimeRepayJsonData::getItemDataByFunc(replacesGoods, buildingType, moduleType);
  const bool offered = !rows.empty() && rows.front();
  repayBtn->interactable = offered;
  if (!offered) return;
  repayUnit = rows.front()->item_id;
  repayCost = rows.front()->getNeedNum(1);
  const auto item = ItemJsonData::getItemData(repayUnit);
  repayTip->setText(item ? std::string(item->F_name) : "");
  repayNum->setText(stockText(repayUnit, repayCost));
  repayIcon->sprite = AssetsManager::LoadItemIcon(repayUnit);
}

// The panel opens away from the edge of the screen that the slot is near.
void FillTip::updatePosition() {
  HOTFIX(this);
  constexpr float side = 768, top = 96, gap = 33;
  const Vec3 at = arrow->position();
  struct Way {
    float turn;
    Vec2 pivot, offset;
  };
  // The sides are tested before the top, so a slot in a corner opens sideways. An arrow at x -800
  // turns by -90, and the panel, held by its left edge, begins 33 further right at -767.
  const Way way = at.x < -side  ? Way{-90, {0, 0.5f}, {gap, 0}}
                  : at.x > side ? Way{90, {1, 0.5f}, {-gap, 0}}
                  : at.y > top  ? Way{180, {0.5f, 1}, {0, -gap}}
                                : Way{0, {0.5f, 0}, {0, gap}};
  arrow->turn(way.turn);
  for (SceneObject* panel : {&*infoNode, &*board}) {
    panel->setPivot(way.pivot);
    panel->setPosition(at + Vec3(way.offset));
  }
}

// Stock is read again here, since it may have changed after the tip opened. Too little of the
// paying item only brings a message, too little of the goods leads to the shop list; in both cases
// the tip stays open.
void FillTip::onFill(bool repay) {
  HOTFIX(this, repay);
  if (!target) return close();
  if (repay && InventoryManager::inquireAmount(repayUnit) < repayCost)
    return ToastManager::tip(Tip::itemsMissing);
  if (!repay && InventoryManager::inquireAmount(itemId) < needNum) return UpdateReward();
  // 0 tells the owner that the goods themselves are used.
  target->fill(index, repay ? repayUnit : 0);
  if (Guide::guiding) Guide::instance->guidePaused();
  close();
}

void FillTip::UpdateReward() {
  HOTFIX(this);
  NotEnoughUIManager& missing = *get<NotEnoughUIManager>();
  missing.ClearRewards();
  // The amount is the one worked out when show last ran.
  missing.AddRewards(itemId, notEnoughNum);
  missing.ShowUI("FillTip");
}

void FillTip::UpdateShowUI() {
  HOTFIX(this);
  // Runs show again with its own arguments to refresh the amounts. A hidden tip must not pop up
  // because of it.
  if (object().active()) show(buildingType, moduleType, target, index);
}

void FillTip::close() {
  HOTFIX(this);
  object().setActive(false);
}
