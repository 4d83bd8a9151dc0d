/*
 * Shows the places of one building and passes the player's wishes on. HeroWorking sets
 * `currentBuilding` before it shows this window, and forwards each answer about that building to
 * UpdateHeroRelationList. Enter and leave requests go straight to dispatch, while questions about
 * who works here go back through HeroWorking.
 */
#include "hero/HeroWorkingSite.h"

#include "building/UBuilding.h"
#include "core/ids.h"
#include "engine/hotfix.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroMain.h"
#include "hero/HeroRealationDispatch.h"
#include "hero/HeroWorking.h"
#include "hero/dispatch.h"
#include "net/messageValue.h"
#include "ui/Help.h"

MEMBERS(HeroWorkingSite, BaseWindow, currentBuilding, close, instance, showHelp, UpdateHeroRelationList,
        requestSiteList, sameBuilding, requestEnterBuilding, requestLeaveBuilding, page, dispatchNode)

Ref<HeroWorkingSite> HeroWorkingSite::instance;

void HeroWorkingSite::created() {
  instance = this;
}

// The building is not taken from the argument; `currentBuilding` is already set. The dispatch node
// starts hidden each time.
bool HeroWorkingSite::opens(Ref<UBuilding>) {
  dispatchNode->object().setActive(false);
  object().setActive(true);
  return true;
}

void HeroWorkingSite::close() {
  HOTFIX(this);
  HideWindow(true, nullptr, false);
}

void HeroWorkingSite::UpdateHeroRelationList(Shared<const HeroRelationBuildingRes> reply) {
  HOTFIX(this, reply);
  // The page goes first, since hasModel asks it and the dispatch node should refresh against the
  // new workers.
  page->UpdateHeroRelationList(reply);
  dispatchNode->refresh();
}

void HeroWorkingSite::showHelp() {
  HOTFIX(this);
  ::showHelp(Tarn::Ids::TipType::helpHeroWork);
}

void HeroWorkingSite::requestSiteList() {
  HOTFIX(this);
  // HeroWorking holds the retry for a refused request, so asking through it keeps that in one
  // place. It asks about its own building.
  if (HeroWorking::instance) HeroWorking::instance->requestSiteList();
}

bool HeroWorkingSite::sameBuilding(int buildingId) const {
  HOTFIX_VALUE(this, buildingId);
  return currentBuilding && currentBuilding->id == buildingId;
}

void HeroWorkingSite::requestEnterBuilding(int cardId) {
  HOTFIX(this, cardId);
  if (currentBuilding) enterBuilding(currentBuilding->id, cardId);
}

void HeroWorkingSite::requestLeaveBuilding(int cardId) {
  HOTFIX(this, cardId);
  if (currentBuilding) leaveBuilding(currentBuilding->id, cardId);
}

bool HeroWorkingSite::hasModel(int model) const {
  return page->hasModel(model);
}
