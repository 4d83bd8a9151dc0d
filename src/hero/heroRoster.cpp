// The player's heroes. The server owns the list; whatever changes, the client asks for all of it again.
#include <algorithm>

#include "core/LoadExcelData.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "engine/hotfix.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroEmploy.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroWorking.h"
#include "hero/heroStars.h"
#include "market/stock.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/logText.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "ui/MainMenuManager.h"
#include "ui/RedDotDataMgr.h"

using Tarn::MsgManager;

namespace {

// One table serves both adding and removing, so clearListener takes back exactly what initListener
// has registered.
constexpr MSG::Id heard[] = {MSG::HeroInfosRes, MSG::HeroInfoUpdataRes,    MSG::HeroInfoDeleteRes,
                             MSG::HeroExpRes,   MSG::HeroEnterBuildingRes, MSG::HeroLeaveBuildingRes};
constexpr int changed = -1;  // why the list is asked for: the server has said so

// An empty cost means that there is no further star to pay for, so it is ruled out before the
// store is asked.
bool canRise(const HeroInfo& hero) {
  const ItemCounts cost = starCost(hero.modelid(), hero.star());
  return !cost.empty() && holds(cost);
}

}  // namespace

void HeroManagerPlus::initListener() {
  HOTFIX();
  for (const MSG::Id id : heard) MsgManager::AddListener(id, &onDataRes);
}

void HeroManagerPlus::clearListener() {
  HOTFIX();
  for (const MSG::Id id : heard) MsgManager::RemoveListener(id, &onDataRes);
}

// The type is added to the lock base, so each reason for asking has a lock of its own: type 2 uses
// 5110002. When AddLockMessageDic refuses that key, nothing is sent. The type `changed` skips the
// lock but still needs the main menu and the unlock level.
void HeroManagerPlus::requestHeroList(int type) {
  HOTFIX(type);
  constexpr int lock = 5110000;
  if (!MainMenuManager::instance || Tarn::UserData::PlayerLevel() < MainMenuManager::HeroUnlockLevel())
    return;
  // The last of several changes must not be missed.
  if (type != changed && !LoadExcelData::AddLockMessageDic(lock + type)) return;
  OrlDebug::Log(str("=================request hero list ", type));
  Net::send(MSG::HeroInfosReq, HeroInfosReq());
}

// Only HeroInfosRes brings data that is stored. The other five replies are logged and lead to a
// new request, whose answer comes back through the first case.
void HeroManagerPlus::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  switch (msg) {
    case MSG::HeroInfosRes: {
      const auto list = messageEvent.as<HeroInfosRes>();
      OrlDebug::Log("=================> on get hero list res " + logText(*list));
      // The maps are replaced before the windows are told, so whoever reads heroInfos while
      // redrawing finds the new list.
      updateInfos(list);
      updateRedDot(list);
      if (HeroWorking::instance) HeroWorking::instance->updateRoster();
      if (instance) instance->refresh();
      return;
    }
    case MSG::HeroInfoUpdataRes:
      OrlDebug::Log("=================> on get hero info update res " +
                    logText(*messageEvent.as<HeroInfoUpdataRes>()));
      requestHeroList(changed);
      // Hidden at once, without waiting for the list that has just been asked for.
      if (instance) instance->starUpNode->setActive(false);
      return;
    case MSG::HeroInfoDeleteRes:
      OrlDebug::Log("=================> on get hero info update res " +
                    logText(*messageEvent.as<HeroInfoDeleteRes>()));
      return requestHeroList(changed);
    case MSG::HeroExpRes:
      OrlDebug::Log("=================> on get hero exp update res " +
                    logText(*messageEvent.as<HeroExpRes>()));
      return requestHeroList(changed);
    case MSG::HeroEnterBuildingRes:
      OrlDebug::Log("=================> on get hero enter room res " +
                    logText(*messageEvent.as<HeroEnterBuildingRes>()));
      return requestHeroList(changed);
    case MSG::HeroLeaveBuildingRes:
      OrlDebug::Log("=================> on get hero left res " +
                    logText(*messageEvent.as<HeroLeaveBuildingRes>()));
      return requestHeroList(changed);
  }
}

// Replaces both maps; a null list just empties them. An empty heroInfos marks the first list since
// Clear, so it has to be tested before the maps are emptied.
void HeroManagerPlus::updateInfos(List heroInfosRes) {
  HOTFIX(heroInfosRes);
  // Those whom the player has had before are no news for the draw window.
  if (heroInfosRes && heroInfos.empty())
    for (const HeroInfo& hero : heroInfosRes->heros()) HeroEmploy::SaveHero(str("hero", hero.modelid()));
  // Emptied, not merged, so that heroes missing from the new list disappear.
  heroInfos.clear();
  heroFavors.clear();
  if (!heroInfosRes) return;
  OrlDebug::Log(str("===============update hero infos", heroInfosRes->heros_size()));
  // They live as long as the reply.
  for (const HeroInfo& hero : heroInfosRes->heros()) heroInfos[hero.id()] = {heroInfosRes, &hero};
  // The key is the model, not the hero's id, so two heroes of one model share the entry.
  for (const HeroFavor& favor : heroInfosRes->favors()) heroFavors[favor.modelid()] = {heroInfosRes, &favor};
}

// A null Res means that only the store has changed: the last list is then judged again by what the
// player holds now. InventoryManager::refreshOthers calls it that way.
void HeroManagerPlus::updateRedDot(List Res) {
  HOTFIX(Res);
  if (Res) lastRes = Res;
  // The flag says "read", so it is the reverse of "something can be done": one hero who can rise
  // makes it false, and without a list it is true.
  RedDotDataMgr::Main_Hero_isRead = !lastRes || std::ranges::none_of(lastRes->heros(), canRise);
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainHero);
}

// The next list counts as the first again, and its heroes are passed to HeroEmploy. lastRes has to
// go too, or a change in the store would still be judged by the former list.
void HeroManagerPlus::Clear() {
  HOTFIX();
  haslist.clear();
  heroInfos.clear();
  heroFavors.clear();
  lastRes = nullptr;
}
