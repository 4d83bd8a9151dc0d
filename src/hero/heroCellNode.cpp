/*
 * Shows one hero of a list and reports clicks to the window around it. The type passed to init
 * selects the look: 0, which HeroWorking uses, puts his workplace in the name line, others put his
 * name there and mark him if his next star can be paid for. The dispatch buttons act through the
 * window's chosen hero, so they choose this one first.
 */
#include "hero/heroCellNode.h"

#include "core/AssetsManager.h"
#include "core/coloured.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroWorking.h"
#include "hero/dispatch.h"
#include "hero/heroStars.h"
#include "inventory/stock.h"

MEMBERS(heroCellNode, Component, init, checkCanUpgrade, UpdateCultivate, onClickDispatch, onClickLeave,
        ModelId, HeroCellMessage, heroCellMessage, heroBoard, starContent, canUpdateTag, heroIcon, itemBoard,
        level, nameText)

void heroCellNode::init(HeroEntry heroBase, int type) {
  HOTFIX(this, heroBase, type);
  heroCellMessage = heroBase;
  const auto hero = HeroStarJsonData::star(heroBase->info->modelid(), 1);
  heroIcon->sprite = AssetsManager::LoadHeroHeadSprite(hero->F_hero_icon);
  itemBoard->sprite = AssetsManager::LoadItemBoardIcon(heroBase->quality + 2);  // as the hero's card has it
  // Empty for a hero who rests, which then shows as "休息中".
  const std::string work = type == 0 ? workplaceOf(*heroBase->info) : "";
  nameText->setText(type != 0      ? std::string(hero->F_hero_name)
                    : work.empty() ? "休息中"
                                   : coloured("#7689CF", work));
  level->setText(str(heroBase->favor->level()));
  showStars(*starContent, heroBase->info->star());
  // Hidden first, because the check below does not run for type 0 and the cell may have shown
  // another hero.
  canUpdateTag->setActive(false);
  if (type != 0) checkCanUpgrade();
}

int heroCellNode::ModelId() const {
  HOTFIX_VALUE(this);
  return heroCellMessage ? heroCellMessage->info->modelid() : -1;
}

void heroCellNode::checkCanUpgrade() {
  HOTFIX(this);
  const ItemCounts cost = starCost(heroCellMessage->info->modelid(), heroCellMessage->info->star());
  // An empty cost gives no mark, even though nothing would have to be paid.
  canUpdateTag->setActive(!cost.empty() && holds(cost));
}

void heroCellNode::UpdateCultivate() {
  HOTFIX(this);
  const auto window = object().inParents<HeroBaseUpdate>();
  window->DefaultSelection(this);
  window->UpdateHero(heroCellMessage);
}

void heroCellNode::onClickDispatch() {
  HOTFIX(this);
  // HeroWorking sends the hero chosen in its window, not the one of the clicked cell. Without this
  // step the click would move whoever was chosen before.
  UpdateCultivate();
  if (HeroWorking::instance) HeroWorking::instance->onClickDispatch();
}

void heroCellNode::onClickLeave() {
  HOTFIX(this);
  // Needed for the same reason as in onClickDispatch: the window calls back its chosen hero.
  UpdateCultivate();
  if (HeroWorking::instance) HeroWorking::instance->onClickLeave();
}

void heroCellNode::choose(bool chosen) {
  heroBoard->setActive(chosen);
}
