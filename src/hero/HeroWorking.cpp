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
#include "hero/heroCellNode.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "task/Guide.h"

MEMBERS(HeroWorking, HeroBaseUpdate, instance, currentBuilding, close, showHelp, showSite, requestSiteList,
        UpdateHeroRelationList, onClickDispatch, onClickLeave, buildingName, workers, btnToWork, btnCallback,
        site, ShowWindow, onDataRes, DefaultSelection)

using Tarn::MsgManager;

Ref<HeroWorking> HeroWorking::instance;

void HeroWorking::created() {
  instance = this;
  MsgManager::AddListener(MSG::HeroRelationBuildingRes, &onDataRes);
}

void HeroWorking::destroyed() {
  MsgManager::RemoveListener(MSG::HeroRelationBuildingRes, &onDataRes);
}

// --- Opening and closing ---

void HeroWorking::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                             bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  currentBuilding = building;
  const auto row = building ? building->row() : nullptr;
  buildingName->setText(row ? std::string(row->F_name) : "");
  workers->setText("");
  site->object().setActive(false);
  const Action opened = [] {
    constexpr int sendsHeroes = 9;
    if (!Guide::guidelist.contains(sendsHeroes) && MainButtonUi::_instance)
      MainButtonUi::_instance->invokeTriggerGuide(sendsHeroes);
  };
  HeroBaseUpdate::ShowWindow(type, needEffect, building, opened, FromMainUI, mine([this] {
                               UpdateContent();  // as it was known last
                               HeroManagerPlus::requestHeroList(1);
                             }));
}

void HeroWorking::close() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindow(WindowType::HeroWorkingSite, nullptr);
}

void HeroWorking::showHelp() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->showHelp(Tarn::Ids::TipType::helpHeroWork);
}

void HeroWorking::showSite() {
  HOTFIX(this);
  constexpr int type = 10004;
  site->ShowWindow(type, true, currentBuilding, nullptr, false, nullptr);
}

// --- Who works here ---

void HeroWorking::updateRoster() {
  if (!object().activeInScene()) return;
  UpdateContent();
  requestSiteList();
}

// Other windows ask, too. What changes right after must not be missed, so it asks again.
void HeroWorking::requestSiteList() {
  HOTFIX(this);
  if (!currentBuilding) return;
  cancel(&HeroWorking::requestSiteList);
  if (!mayAsk(MSG::HeroRelationBuildingReq)) return later(0.3f, &HeroWorking::requestSiteList);
  HeroRelationBuildingReq request;
  request.set_buildingid(currentBuilding->id);
  Net::send(MSG::HeroRelationBuildingReq, request);
}

void HeroWorking::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  const auto list = messageEvent.as<HeroRelationBuildingRes>();
  const bool wanted =
      instance && instance->currentBuilding && instance->currentBuilding->id == list->buildingid();
  if (wanted) instance->UpdateHeroRelationList(list);
}

void HeroWorking::UpdateHeroRelationList(std::shared_ptr<const HeroRelationBuildingRes> res) {
  HOTFIX(this, res);
  workers->setText(str("岗位 ", res->heroid_size(), "/", HeroWorkingSite::places));
  site->UpdateHeroRelationList(res);
}

// --- The chosen hero ---

void HeroWorking::DefaultSelection(Ref<heroCellNode> CellCard) {
  HOTFIX(this, CellCard);
  HeroBaseUpdate::DefaultSelection(CellCard);
  const bool here = worksIn(*curryHeroMessage->info, currentBuilding);
  btnToWork->setActive(!here);
  btnCallback->setActive(here);
}

void HeroWorking::onClickDispatch() {
  HOTFIX(this);
  if (curryHeroMessage) requestEnterBuilding(*curryHeroMessage->info, currentBuilding);
}

void HeroWorking::onClickLeave() {
  HOTFIX(this);
  if (curryHeroMessage) requestLeaveBuilding(*curryHeroMessage->info);
}
