// The player's heroes. The server owns the list; whatever changes, the client asks for all of it again.
#include "hero/HeroManagerPlus.h"

#include <algorithm>

#include "badges/RedDotDataMgr.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroEmploy.h"
#include "hero/HeroLevelUp.h"
#include "hero/HeroRoadManager.h"
#include "hero/HeroWorking.h"
#include "hero/heroStars.h"
#include "inventory/stock.h"
#include "main/MainMenuManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "toast/ToastManager.h"

using Tarn::MsgManager;

namespace {

constexpr MSG::Id heard[] = {MSG::HeroInfosRes, MSG::HeroInfoUpdataRes,    MSG::HeroInfoDeleteRes,
                             MSG::HeroExpRes,   MSG::HeroEnterBuildingRes, MSG::HeroLeaveBuildingRes};
constexpr int changed = -1;  // why the list is asked for: the server has said so

bool canRise(const HeroInfo& hero) {
  const ItemCounts cost = starCost(hero.modelid(), hero.star());
  return !cost.empty() && holds(cost);
}

// A hero who has a star more than in the last list.
const HeroInfo* whoRose(const HeroInfoUpdataRes& changed) {
  if (HeroManagerPlus::lastRes)
    for (const HeroInfo& hero : changed.heros())
      for (const HeroInfo& known : HeroManagerPlus::lastRes->heros())
        if (known.id() == hero.id() && known.star() < hero.star()) return &hero;
  return nullptr;
}

}  // namespace

void HeroManagerPlus::initListener() {
  HOTFIX();
  MsgManager::listen(heard, &onDataRes);
}

void HeroManagerPlus::clearListener() {
  HOTFIX();
  MsgManager::unlisten(heard, &onDataRes);
}

void HeroManagerPlus::requestHeroList(int type) {
  HOTFIX(type);
  constexpr int lock = 5110000;
  if (!MainMenuManager::instance || Tarn::UserData::PlayerLevel() < MainMenuManager::HeroUnlockLevel())
    return;
  // A change has no lock: the last of several must not be missed.
  if (type != changed && !mayAsk(lock + type)) return;
  OrlDebug::Log(str("=================request hero list ", type));
  Net::send(HeroInfosReq());
}

void HeroManagerPlus::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  switch (msg) {
    case MSG::HeroInfosRes: {
      const auto list = messageEvent.as<HeroInfosRes>();
      updateInfos(list);
      updateRedDot(list);
      if (HeroWorking::instance) HeroWorking::instance->updateRoster();
      if (instance) instance->refresh();
      return;
    }
    case MSG::HeroInfoUpdataRes: {
      const auto heroes = messageEvent.as<HeroInfoUpdataRes>();
      if (const HeroInfo* hero = whoRose(*heroes)) {
        rising.answered();
        if (instance) instance->celebrate(*hero);
      }
      updateLastRes(heroes);
      if (lastRes) updateInfos(lastRes);  // the next star has another price
      if (instance) instance->refresh();
      return requestHeroList(changed);
    }
    case MSG::HeroExpRes:
      if (instance) instance->LevelUpNode->taken();
      return requestHeroList(changed);
    case MSG::HeroInfoDeleteRes:
    case MSG::HeroEnterBuildingRes:
    case MSG::HeroLeaveBuildingRes:
      return requestHeroList(changed);
  }
}

void HeroManagerPlus::updateInfos(List heroInfosRes) {
  HOTFIX(heroInfosRes);
  // Those whom the player had when he came are no news for the draw window.
  if (heroInfosRes && !lastRes)
    for (const HeroInfo& hero : heroInfosRes->heros()) HeroEmploy::SaveHero(str("hero", hero.modelid()));
  heroInfos.clear();
  heroFavors.clear();
  heroModels.clear();
  if (!heroInfosRes) return;
  OrlDebug::Log(str("===============update hero infos", heroInfosRes->heros_size()));
  // The heroes live as long as the reply that holds them.
  for (const HeroInfo& hero : heroInfosRes->heros()) {
    heroInfos[hero.id()] = {heroInfosRes, &hero};
    heroModels[hero.modelid()] = true;
  }
  for (const HeroFavor& favor : heroInfosRes->favors()) heroFavors[favor.modelid()] = {heroInfosRes, &favor};
  if (HeroRoadManager::instance) HeroRoadManager::instance->gather();
}

void HeroManagerPlus::updateRedDot(List Res) {
  HOTFIX(Res);
  if (Res) lastRes = Res;
  RedDotDataMgr::Main_Hero_isRead = !lastRes || std::ranges::none_of(lastRes->heros(), canRise);
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainHero);
}

// Patches the last list, so that the badge needn't wait for the new one.
void HeroManagerPlus::updateLastRes(Shared<const HeroInfoUpdataRes> Res) {
  HOTFIX(Res);
  if (lastRes) {
    const auto list = std::make_shared<HeroInfosRes>(*lastRes);
    for (HeroInfo& known : *list->mutable_heros())
      for (const HeroInfo& hero : Res->heros())
        if (hero.id() == known.id()) known = hero;
    lastRes = list;
  }
  updateRedDot(nullptr);
}

Shared<const HeroFavor> HeroManagerPlus::favorOf(int model) {
  if (const auto* known = heroFavors.get(model)) return *known;
  const auto stranger = std::make_shared<HeroFavor>();
  stranger->set_modelid(model);
  stranger->set_level(1);
  return stranger;
}

void HeroManagerPlus::requestStar(const HeroInfo& hero) {
  const ItemCounts cost = starCost(hero.modelid(), hero.star());
  if (cost.empty()) return;
  if (!holds(cost)) return ToastManager::tip(Tip::itemsMissing);
  HeroStarUpgradeReq request;
  request.set_id(hero.id());
  rising.send(request);
}

void HeroManagerPlus::Clear() {
  HOTFIX();
  haslist.clear();
  heroInfos.clear();
  heroFavors.clear();
  heroModels.clear();
  lastRes = nullptr;
}
