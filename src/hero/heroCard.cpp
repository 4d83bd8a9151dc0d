/*
 * Fills a card with a hero and offers one button, whose picture and label follow from where he
 * works compared with the building of HeroWorkingSite. Clicks on the card go to the
 * HeroRealationDispatch above it; clicks on the button go through dispatch and then to the site,
 * which sends the request. The stored hero is the source for all the getters.
 */
#include "hero/heroCard.h"

#include "core/AssetsManager.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroRealationDispatch.h"
#include "hero/HeroWorkingSite.h"
#include "hero/dispatch.h"
#include "hero/heroStars.h"
#include "net/messageValue.h"

MEMBERS(heroCard, Component, show, setSelect, onClickCard, onClickDispatch, onClickLeave, ModelId, InfoStar,
        RelationId, currentCardInfo, dispatch, button, heroName, dispatchTip, heroIcon, starboard, secTag)

void heroCard::show(Shared<const HeroInfo> info) {
  HOTFIX(this, info);
  // These values index both `labels` and `button`, so all three must keep the same order.
  enum { rests, worksElsewhere, worksHere };
  constexpr const char* labels[] = {"派遣", "换岗", "调离"};
  const auto task = [](const HeroInfo& hero) { return std::pair(hero.id(), hero.buildingid()); };
  // Compares with the hero shown so far, so it must come before he is replaced. A new hero or a
  // new building counts as a change; a new star alone does not.
  if (currentCardInfo && task(*currentCardInfo) != task(*info)) meansAnew(object());  // others have moved up
  currentCardInfo = info;
  const auto row = HeroStarJsonData::star(info->modelid(), 1);
  heroName->setText(row->F_hero_name);
  heroIcon->sprite = AssetsManager::LoadHeroHeadSprite(row->F_hero_icon);
  showStars(*starboard, info->star());
  const HeroWorkingSite* site = HeroWorkingSite::instance.get();
  const bool here = site && site->sameBuilding(info->buildingid());
  // With the site at building 7, a hero in 7 gets the last label, one in 4 the middle one, and one
  // with 0 the first. Without a site, a working hero counts as elsewhere.
  const int state = info->buildingid() <= 0 ? rests : here ? worksHere : worksElsewhere;
  dispatch->sprite = button.at(size_t(state));
  dispatchTip->setText(labels[state]);
  dispatch->object().setTag("");
  // Showing a hero again also clears his selection.
  setSelect(false);
}

int heroCard::ModelId() const {
  HOTFIX_VALUE(this);
  return currentCardInfo ? currentCardInfo->modelid() : -1;
}

int heroCard::InfoStar() const {
  HOTFIX_VALUE(this);
  return currentCardInfo ? currentCardInfo->star() : -1;
}

int heroCard::RelationId() const {
  HOTFIX_VALUE(this);
  return currentCardInfo ? int(HeroStarJsonData::star(ModelId(), 1)->F_hero_relation_main) : -1;
}

void heroCard::setSelect(bool sec) {
  HOTFIX(this, sec);
  secTag->setActive(sec);
}

void heroCard::onClickCard() {
  HOTFIX(this);
  object().inParents<HeroRealationDispatch>()->onSelectCard(this);
}

// One button sends him here or calls him back, as it says.
void heroCard::onClickDispatch() {
  HOTFIX(this);
  const HeroInfo& hero = *currentCardInfo;
  const Ref<HeroWorkingSite> site = HeroWorkingSite::instance;
  if (!site) return;
  // Decided anew at the click, from the hero's building and the site's, not from the label.
  if (site->sameBuilding(hero.buildingid())) return onClickLeave();
  sendToWork(hero, site->currentBuilding,
             site->mine([site, id = hero.id()] { site->requestEnterBuilding(id); }));
}

void heroCard::onClickLeave() {
  HOTFIX(this);
  const HeroInfo& hero = *currentCardInfo;
  callBack(hero, [&] { HeroWorkingSite::instance->requestLeaveBuilding(hero.id()); });
}
