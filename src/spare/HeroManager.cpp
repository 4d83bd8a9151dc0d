/*
 * Binds the script names of one class to functions that live elsewhere, so that a script's call
 * goes straight to them. Only backToEdit has a body here.
 */
#include "spare/HeroManager.h"

#include "engine/hotfix.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/dispatch.h"
#include "net/messageValue.h"

MEMBERS(HeroManager, void, backToEdit)
KNOWN_AS(HeroManager, requestHeroList, HeroManagerPlus::requestHeroList)
KNOWN_AS(HeroManager, requestHeroDismiss, requestHeroDismiss)
KNOWN_AS(HeroManager, updateHeroInfoList, HeroManagerPlus::updateInfos)
KNOWN_AS(HeroManager, updateHeroInfo, HeroManagerPlus::updateLastRes)
KNOWN_AS(HeroManager, updateLastRes, HeroManagerPlus::updateLastRes)
KNOWN_AS(HeroManager, updateRedDot, HeroManagerPlus::updateRedDot)
KNOWN_AS(HeroManager, Clear, HeroManagerPlus::Clear)
KNOWN_AS(HeroManager, hide, HeroManagerPlus::hide)
KNOWN_AS(HeroManager, onClickEmploy, HeroManagerPlus::onClickEmploy)
KNOWN_AS(HeroManager, onClickRelation, HeroManagerPlus::onClickRelation)

void HeroManager::backToEdit() {
  HOTFIX();
  if (HeroManagerPlus::instance) HeroManagerPlus::instance->onClickEdit();
}
