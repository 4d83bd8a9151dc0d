/*
 * Runs one hero's card in a list that is used both for training and for selling. init() stores the
 * hero, updateDisplayMode() fits the card to the mode and draws the rest, and taps are passed on
 * to the HeroEditManager above it in the tree. The manager keeps the selection for sale, and the
 * card mirrors it in its own flag and mark.
 */
#include "hero/HeroCardM.h"

#include "core/AssetsManager.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroEditManager.h"
#include "hero/dispatch.h"
#include "hero/heroStars.h"
#include "inventory/stock.h"
#include "net/messageValue.h"

MEMBERS(HeroCardM, Component, init, ShowNone, updateDisplayMode, checkCanUpgrade, updateInfo, setSelect,
        AutoSelect, getPrice, getSellUnit, getInfoId, onClickCard, onClickDismiss, info, favor, index,
        editMode, selected, price, sellunit, secTag, stars, canUpdateTag, working, heroIcon, typeIcon,
        heroName, friendliness, workplace)

HeroEditManager& HeroCardM::manager() const {
  return *object().inParents<HeroEditManager>();
}

void HeroCardM::init(Shared<const HeroInfo> info, Shared<const HeroFavor> favor, int index) {
  HOTFIX(this, info, favor, index);
  this->info = info;
  this->favor = favor;
  this->index = index;
  friendliness->setText(str(favor->level()));
  workplace->setText(workplaceOf(*info));
}

void HeroCardM::ShowNone() {
  HOTFIX(this);
  selected = false;
  for (const auto& mark : {secTag, canUpdateTag, working}) mark->setActive(false);
}

void HeroCardM::updateDisplayMode(int displayMode) {
  HOTFIX(this, displayMode);
  // Set before checkCanUpgrade(), which reads it for the upgrade tag.
  editMode = displayMode;
  const bool sells = editMode == HeroEditManager::sell;
  checkCanUpgrade();
  working->setActive(sells && info->buildingid() > 0);
  // Takes the selection back from the manager, so the mark returns when selling is resumed and is
  // gone in the other modes.
  setSelect(sells && manager().isSelected(info->id()));
}

void HeroCardM::checkCanUpgrade() {
  HOTFIX(this);
  const auto row = HeroStarJsonData::star(info->modelid(), info->star());
  if (!row) return;
  heroIcon->sprite = AssetsManager::LoadHeroHeadSprite(row->F_hero_icon);
  typeIcon->sprite = AssetsManager::LoadHeroTypeSprite(row->F_hero_mark);
  heroName->setText(row->F_hero_name);
  showStars(*stars, info->star());
  // Starts from zero because this runs again at each change of mode or hero, and the price would
  // add up otherwise.
  price = 0;
  for (const auto& [item, count] : salePrice(*info)) price += count, sellunit = item;
  const ItemCounts cost = starCost(info->modelid(), info->star());
  // An empty cost shows no tag, even though there would be nothing missing to pay it.
  canUpdateTag->setActive(editMode == HeroEditManager::train && !cost.empty() && holds(cost));
}

void HeroCardM::updateInfo(Shared<const HeroInfo> info) {
  HOTFIX(this, info);
  // Stored first, since the redraw and the manager's panels below have to work with the new data.
  this->info = info;
  updateDisplayMode(editMode);
  manager().showHeroTrain(info, favor, this, index);
  manager().showHeroUpdateMsg();
}

// --- For sale ---

void HeroCardM::setSelect(bool selected) {
  HOTFIX(this, selected);
  this->selected = selected;
  secTag->setActive(selected);
}

int HeroCardM::AutoSelect() {
  HOTFIX_VALUE(this);
  constexpr int beginner = 2;  // stars
  // Picks heroes of at most two stars who have no workplace, and deselects the others. The next
  // line reads the result back from the manager, so card and manager agree.
  manager().select(info->id(), info->star() <= beginner && info->buildingid() <= 0);
  setSelect(manager().isSelected(info->id()));
  return info->id();
}

int HeroCardM::getPrice() const {
  HOTFIX_VALUE(this);
  // 0 for cards that aren't selected, so the prices of all cards can simply be added up.
  return selected ? price : 0;
}

int HeroCardM::getSellUnit() const {
  HOTFIX_VALUE(this);
  return sellunit;
}

int HeroCardM::getInfoId() const {
  HOTFIX_VALUE(this);
  return info && selected ? info->id() : -1;
}

// --- Taps ---

void HeroCardM::onClickCard() {
  HOTFIX(this);
  if (editMode == HeroEditManager::train) return manager().showHeroTrain(info, favor, this, index);
  // Flips the card first, because the next two lines use the new state: getInfoId() gives the id
  // after selecting and -1 after deselecting.
  setSelect(!selected);
  manager().select(info->id(), selected);
  manager().updateSellState(getInfoId());
}

void HeroCardM::onClickDismiss() {
  HOTFIX(this);
  requestHeroDismiss(info);
}
