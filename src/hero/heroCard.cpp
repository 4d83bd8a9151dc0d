#include "hero/heroCard.h"

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroRealationDispatch.h"
#include "hero/HeroWorkingSite.h"
#include "hero/dispatch.h"
#include "hero/heroStars.h"
#include "net/messageValue.h"

MEMBERS(heroCard, Component, show, setSelect, onClickCard, onClickDispatch, onClickLeave, dispatch, button,
        heroName, dispatchTip, heroIcon, starboard, secTag)

void heroCard::show(std::shared_ptr<const HeroInfo> info, Ref<UBuilding> here) {
  HOTFIX(this, info, here);
  enum { rests, worksElsewhere, worksHere };
  constexpr const char* labels[] = {"派遣", "换岗", "调离"};
  currentCardInfo = info;
  this->here = here;
  const auto row = HeroStarJsonData::star(info->modelid(), 1);
  heroName->setText(row->F_hero_name);
  heroIcon->sprite = AssetsManager::LoadHeroHeadSprite(row->F_hero_icon);
  showStars(*starboard, info->star());
  const int state = info->buildingid() <= 0 ? rests : worksIn(*info, here) ? worksHere : worksElsewhere;
  dispatch->sprite = button.at(size_t(state));
  dispatchTip->setText(labels[state]);
  dispatch->object().setTag("");
  setSelect(false);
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
  if (worksIn(hero, here)) return onClickLeave();
  sendToWork(hero, here, [id = hero.id()] {
    if (HeroWorkingSite::instance) HeroWorkingSite::instance->requestEnterBuilding(id);
  });
}

void heroCard::onClickLeave() {
  HOTFIX(this);
  const HeroInfo& hero = *currentCardInfo;
  callBack(hero, [&] { HeroWorkingSite::instance->requestLeaveBuilding(hero.id()); });
}
