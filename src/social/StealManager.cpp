#include "social/StealManager.h"

#include <iterator>

#include "badges/RedDotDataMgr.h"
#include "building/UBuildingManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/chance.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "game/Farm.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "social/StealMap.h"
#include "social/StealRewardCell.h"
#include "ui/WindowManager.h"
#include "ui/fillCells.h"

MEMBERS(StealManager, BaseWindow, instance, beStealItem, initListener, clearListener, RequestFarmRandom,
        UpdateInstantiateSteal, Clear, TrySteal, RequestStralDo, RequestFarmDrive, UpdateSteal, Close,
        content, stealCell, nothing, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<StealManager> StealManager::instance;
std::vector<Shared<const Item>> StealManager::beStealItem;

namespace {

constexpr MSG::Id heard[] = {MSG::FarmRandomStealBaseRes, MSG::FarmRandomStealDoRes,
                             MSG::FarmRandomStealDriveRes};

void showThief(bool here) {
  RedDotDataMgr::Main_Steal_isRead = !here;
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainSteal);
}

}  // namespace

void StealManager::created() {
  instance = this;
}

void StealManager::destroyed() {
  clearListener();
}

void StealManager::initListener() {
  HOTFIX();
  MsgManager::listen(heard, &onDataRes);
}

void StealManager::clearListener() {
  HOTFIX();
  MsgManager::unlisten(heard, &onDataRes);
}

// An attempt whose answer got lost with the connection must not be the last one.
void StealManager::Clear() {
  HOTFIX();
  beStealItem.clear();
  MainMenuManager::nextStealTime = MainMenuManager::runTime = 0;
  MainMenuManager::StealOver = true;
}

void StealManager::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  switch (msg) {
    case MSG::FarmRandomStealBaseRes: {
      const auto visit = messageEvent.as<FarmRandomStealBaseRes>();
      return UpdateInstantiateSteal(visit);
    }
    case MSG::FarmRandomStealDoRes:
      MainMenuManager::StealOver = true;
      return;
    case MSG::FarmRandomStealDriveRes: {
      const auto driven = messageEvent.as<FarmRandomStealDriveRes>();
      if (const auto map = StealMap::GetInstance(); map && driven->has_reward())
        map->dropReward(driven->reward());
      return;
    }
  }
}

void StealManager::UpdateInstantiateSteal(Shared<const FarmRandomStealBaseRes> visit) {
  HOTFIX(visit);
  constexpr int thiefIsHere = 1;
  if (MainButtonUi::_instance) MainButtonUi::_instance->UpdateWindow(WindowType::steal);
  beStealItem.clear();
  MainMenuManager::StealOver = true;  // the answer to his last attempt may be lost
  const bool here = visit->state() == thiefIsHere;
  if (here) {
    for (const Item& item : visit->reward()) beStealItem.push_back(std::make_shared<Item>(item));
    MainMenuManager::nextStealTime = visit->nextstealtime() / 1000;
    MainMenuManager::runTime = visit->runtime() / 1000;
  }
  if (const auto map = StealMap::GetInstance()) here ? map->InItStealNPC(visit->buildingid()) : map->leave();
  showThief(here);
}

// --- Requests ---

void StealManager::RequestFarmRandom() {
  HOTFIX();
  constexpr int lock = 14010000;
  if (mayAsk(lock)) Net::send(FarmRandomStealBaseReq());
}

// The main screen calls this in every second in which something may be taken. While the player visits
// somebody, his own fields are not there to choose from.
void StealManager::TrySteal() {
  HOTFIX(this);
  if (Tarn::UserData::IsVisitor) return;
  const auto& fields = UBuildingManager::canBeSteal;
  static int64_t missed = 0;  // the time for which the log says that there was nothing
  if (fields.empty()) {
    if (std::exchange(missed, MainMenuManager::nextStealTime) != MainMenuManager::nextStealTime)
      OrlDebug::LogError("you dont find this building");
    return;
  }
  RequestStralDo(std::next(fields.begin(), chance<int>(0, int(fields.size()) - 1))->first);
}

void StealManager::RequestStralDo(int buildingId) {
  HOTFIX(this, buildingId);
  constexpr int lock = 14030000;
  constexpr float halfAMinute = 100;
  if (!mayAsk(lock, halfAMinute)) return;
  MainMenuManager::StealOver = false;
  OrlDebug::Log(str("=================try to steal ", buildingId));
  FarmRandomStealDoReq request;
  request.set_buildingid(buildingId);
  if (!Net::send(request)) MainMenuManager::StealOver = true;
}

void StealManager::RequestFarmDrive() {
  HOTFIX(this);
  constexpr int lock = 14050000;
  if (mayAsk(lock)) driving.send(FarmRandomStealDriveReq(), {MSG::FarmRandomStealDriveRes});
}

// --- The window ---

bool StealManager::opens(Ref<UBuilding>) {
  UpdateSteal();
  return true;
}

void StealManager::UpdateSteal() {
  HOTFIX(this);
  fillCells(
      *content, beStealItem,
      [](SceneObject& row, const auto& item) { row.get<StealRewardCell>()->Init(item); }, &*stealCell);
  nothing->setActive(beStealItem.empty());
}

bool StealManager::closes() {
  content->destroyChildren();
  return true;
}

void StealManager::Close() {
  HOTFIX(this);
  close();
}
