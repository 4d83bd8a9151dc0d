// The player's heroes. The server owns the list; whatever changes, the client asks for all of it again.
#include "hero/HeroManagerPlus.h"

#include <algorithm>

#include "badges/RedDotDataMgr.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroEmploy.h"
#include "hero/HeroWorking.h"
#include "hero/heroStars.h"
#include "main/MainMenuManager.h"
#include "market/stock.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"

using Tarn::MsgManager;

namespace {

constexpr MSG::Id heard[] = {MSG::HeroInfosRes, MSG::HeroInfoUpdataRes,    MSG::HeroInfoDeleteRes,
                             MSG::HeroExpRes,   MSG::HeroEnterBuildingRes, MSG::HeroLeaveBuildingRes};
constexpr int changed = -1;  // why the list is asked for: the server has said so

bool canRise(const HeroInfo& hero) {
  const ItemCounts cost = starCost(hero.modelid(), hero.star());
  return !cost.empty() && holds(cost);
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
  // The last of several changes must not be missed.
  if (type != changed && !mayAsk(lock + type)) return;
  OrlDebug::Log(str("=================request hero list ", type));
  Net::send(MSG::HeroInfosReq, HeroInfosReq());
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
    case MSG::HeroInfoUpdataRes:
      requestHeroList(changed);
      if (instance) instance->starUpNode->setActive(false);
      return;
    case MSG::HeroInfoDeleteRes:
      return requestHeroList(changed);
    case MSG::HeroExpRes:
      return requestHeroList(changed);
    case MSG::HeroEnterBuildingRes:
      return requestHeroList(changed);
    case MSG::HeroLeaveBuildingRes:
      return requestHeroList(changed);
  }
}

void HeroManagerPlus::updateInfos(List heroInfosRes) {
  HOTFIX(heroInfosRes);
  // Those whom the player has had before are no news for the draw window.
  if (heroInfosRes && heroInfos.empty())
    for (const HeroInfo& hero : heroInfosRes->heros()) HeroEmploy::SaveHero(str("hero", hero.modelid()));
  heroInfos.clear();
  heroFavors.clear();
  if (!heroInfosRes) return;
  OrlDebug::Log(str("===============update hero infos", heroInfosRes->heros_size()));
  // They live as long as the reply.
  for (const HeroInfo& hero : heroInfosRes->heros()) heroInfos[hero.id()] = {heroInfosRes, &hero};
  for (const HeroFavor& favor : heroInfosRes->favors()) heroFavors[favor.modelid()] = {heroInfosRes, &favor};
}

void HeroManagerPlus::updateRedDot(List Res) {
  HOTFIX(Res);
  if (Res) lastRes = Res;
  RedDotDataMgr::Main_Hero_isRead = !lastRes || std::ranges::none_of(lastRes->heros(), canRise);
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainHero);
}

void HeroManagerPlus::Clear() {
  HOTFIX();
  haslist.clear();
  heroInfos.clear();
  heroFavors.clear();
  lastRes = nullptr;
}
