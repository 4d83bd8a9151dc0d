/*
 * Runs the window for one building: it shows how many heroes work there and lets the player send
 * the chosen hero or call him back. Opening stores the building, which later requests and answers
 * are checked against. A new list of heroes leads to updateRoster, which asks the server for the
 * workers; the answer comes to the static onDataRes and goes through `instance` to the counter and
 * the site window. Clicks pass through the checks in dispatch before a request is sent.
 */
#include "hero/HeroWorking.h"

#include "building/UBuilding.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroWorkingSite.h"
#include "hero/dispatch.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "task/Guide.h"
#include "ui/Help.h"

MEMBERS(HeroWorking, HeroBaseUpdate, instance, currentBuilding, showHelp, showSite, requestSiteList,
        UpdateHeroRelationList, onClickDispatch, onClickLeave, sameBuilding, requestEnterBuilding,
        requestLeaveBuilding, GetCurrentBuilding, buildingName, workers, btnToWork, btnCallback, site,
        onDataRes)

using Tarn::MsgManager;

Ref<HeroWorking> HeroWorking::instance;

// The listener is static and finds the window through `instance`, so that is set before listening
// starts. destroyed() takes the same listener off again.
void HeroWorking::created() {
  instance = this;
  MsgManager::AddListener(MSG::HeroRelationBuildingRes, &onDataRes);
}

void HeroWorking::destroyed() {
  MsgManager::RemoveListener(MSG::HeroRelationBuildingRes, &onDataRes);
}

// --- Opening and closing ---

bool HeroWorking::opens(Ref<UBuilding> building) {
  // Stored first, because the requests and showChoice read it. The counter is emptied and the site
  // hidden, so nothing of the previous building shows until its own answer arrives.
  currentBuilding = building;
  const auto row = building ? building->row() : nullptr;
  buildingName->setText(row ? std::string(row->F_name) : "");
  workers->setText("");
  site->object().setActive(false);
  return HeroBaseUpdate::opens(building);
}

void HeroWorking::stands() {
  constexpr int sendsHeroes = 9;
  Guide::explain(sendsHeroes);
}

void HeroWorking::showHelp() {
  HOTFIX(this);
  ::showHelp(Tarn::Ids::TipType::helpHeroWork);
}

void HeroWorking::showSite() {
  HOTFIX(this);
  constexpr int type = 10004;
  // The site keeps a building of its own for its requests and comparisons, so it must be handed
  // over before the window is shown.
  site->currentBuilding = currentBuilding;
  site->ShowWindow(type, true, {}, nullptr, false, nullptr);  // the camera is there already
}

// --- Who works here ---

// The list of heroes brings the question for the places with it.
void HeroWorking::askAgain() {
  HeroManagerPlus::requestHeroList(1);
}

// A hidden window does nothing here. An open one also asks for the workers anew, since a changed
// list may mean that somebody has come or gone.
void HeroWorking::updateRoster() {
  if (!object().activeInScene()) return;
  UpdateContent();
  requestSiteList();
}

// Other windows share the lock. When it refuses, the request follows a moment later, or a change is missed.
void HeroWorking::requestSiteList() {
  HOTFIX(this);
  if (!currentBuilding) return;
  // Drops a retry that is still waiting, so repeated calls leave at most one behind.
  cancel(&HeroWorking::requestSiteList);
  if (!mayAsk(MSG::HeroRelationBuildingReq)) return later(0.3f, &HeroWorking::requestSiteList);
  HeroRelationBuildingReq request;
  request.set_buildingid(currentBuilding->id);
  Net::send(request);
}

void HeroWorking::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  const auto list = messageEvent.as<HeroRelationBuildingRes>();
  // The player may have gone on to another building before the answer came: one for building 12 is
  // dropped while 15 is shown.
  if (instance && instance->sameBuilding(list->buildingid())) instance->UpdateHeroRelationList(list);
}

void HeroWorking::UpdateHeroRelationList(Shared<const HeroRelationBuildingRes> res) {
  HOTFIX(this, res);
  // Three workers show as "岗位 3/5".
  workers->setText(str("岗位 ", res->heroid_size(), "/", HeroWorkingSite::places));
  site->UpdateHeroRelationList(res);
}

// --- The chosen hero ---

void HeroWorking::showChoice(const HeroInfo& hero) {
  // Exactly one of the two buttons is shown, depending on whether he works in this very building.
  const bool here = worksIn(hero, currentBuilding);
  btnToWork->setActive(!here);
  btnCallback->setActive(here);
}

void HeroWorking::onClickDispatch() {
  HOTFIX(this);
  if (!curryHeroMessage) return;
  const HeroInfo& hero = *curryHeroMessage->info;
  // The id is copied because the player may be asked first, and by the time he answers another
  // hero may be chosen.
  sendToWork(hero, currentBuilding, mine([this, id = hero.id()] { requestEnterBuilding(id); }));
}

void HeroWorking::onClickLeave() {
  HOTFIX(this);
  if (!curryHeroMessage) return;
  const HeroInfo& hero = *curryHeroMessage->info;
  // callBack calls this at once or not at all, so capturing the hero by reference is enough.
  callBack(hero, [&] { requestLeaveBuilding(hero.id()); });
}

bool HeroWorking::sameBuilding(int buildingId) const {
  HOTFIX_VALUE(this, buildingId);
  return currentBuilding && currentBuilding->id == buildingId;
}

void HeroWorking::requestEnterBuilding(int cardId) {
  HOTFIX(this, cardId);
  if (currentBuilding) enterBuilding(currentBuilding->id, cardId);
}

void HeroWorking::requestLeaveBuilding(int cardId) {
  HOTFIX(this, cardId);
  if (currentBuilding) leaveBuilding(currentBuilding->id, cardId);
}

Ref<UBuilding> HeroWorking::GetCurrentBuilding() const {
  HOTFIX_VALUE(this);
  return currentBuilding;
}
