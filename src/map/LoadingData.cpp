#include "map/LoadingData.h"

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "game/Friend.pb.h"
#include "game/General.pb.h"
#include "game/Player.pb.h"
#include "game/Weather.pb.h"
#include "main/MainButtonUi.h"
#include "map/wayTypes.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"

Ref<LoadingData> LoadingData::instance;

MEMBERS(LoadingData, Component, instance, weathId, initListener, clearListener, SendReadyToAccessMessage,
        Clear, onDataRes, TerrainRes, RoadRes, terrainAlterData, roadData, pavementData, buildingInitData)

namespace {

constexpr MSG::Id world[] = {MSG::SceneTexturesRes, MSG::SceneWayRes, MSG::BuildingInitRes, MSG::WeatherRes};

// What comes before the layer has taken the last batch adds to it.
template <class M>
void add(std::shared_ptr<const M>& waiting, const M& more) {
  const auto all = waiting ? std::make_shared<M>(*waiting) : std::make_shared<M>();
  all->MergeFrom(more);
  waiting = all;
}

}  // namespace

void LoadingData::started() {
  instance = this;
}

void LoadingData::destroyed() {
  clearListener();
}

void LoadingData::initListener() {
  HOTFIX();
  Tarn::MsgManager::listen(world, &onDataRes);
}

void LoadingData::clearListener() {
  HOTFIX();
  Tarn::MsgManager::unlisten(world, &onDataRes);
}

void LoadingData::SendReadyToAccessMessage(int loginType) {
  HOTFIX(loginType);
  if (!mayAsk(MSG::LoginWorldReq)) return;
  missing = {std::begin(world), std::end(world)};
  if (MainButtonUi::_instance) MainButtonUi::_instance->updateMapOver = false;
  LoginWorldReq request;
  request.set_logintype(loginType);
  Net::send(request);
  OrlDebug::Log("Send Read To Access Message");
  askForWeather();
}

// Until it is known nothing falls from the sky.
void LoadingData::askForWeather() {
  weathId = -1;
  Net::send(WeatherReq());
}

// The world would bring the own town, so the rest of it waits until the player comes home.
void LoadingData::askAgain() {
  nextTown() == Tarn::UserData::UserId() ? SendReadyToAccessMessage(1) : askForTown(nextTown());
}

void LoadingData::askForTown(int playerId) {
  VisitPlayerReq request;
  request.set_playerid(playerId);
  Net::send(request);
}

void LoadingData::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  switch (msg) {
    case MSG::BuildingInitRes:
      buildingInitData = event.as<BuildingInitRes>();
      break;
    case MSG::SceneTexturesRes:
      TerrainRes(*event.as<SceneTexturesRes>());
      break;
    case MSG::SceneWayRes:
      RoadRes(*event.as<SceneWayRes>());
      break;
    case MSG::WeatherRes:
      weathId = event.as<WeatherRes>()->id();
      AssetsManager::snowy = snowy();
      break;
  }
  // Later replies of the same kind, such as those to the player's edits, find their place taken.
  if (missing.erase(msg) && missing.empty() && MainButtonUi::_instance)
    MainButtonUi::_instance->onNetDataReady();
}

void LoadingData::TerrainRes(const SceneTexturesRes& reply) {
  HOTFIX(reply);
  add(terrainAlterData, reply);
}

// Nothing at all lies where the way is 0: both layers have to know.
void LoadingData::RoadRes(const SceneWayRes& reply) {
  HOTFIX(reply);
  SceneWayRes roads, pavements;
  for (const SceneWay& way : reply.datas()) {
    const int kind = wayKind(way.way());
    const bool cleared = way.way() == 0 && kind == noWay;
    if (cleared || kind == roadWay) *roads.add_datas() = way;
    if (cleared || kind == pavementWay) *pavements.add_datas() = way;
  }
  if (roads.datas_size()) add(roadData, roads);
  if (pavements.datas_size()) add(pavementData, pavements);
}

OrderedMap<Cell, int> LoadingData::waysIn(const SceneWayRes& told) {
  OrderedMap<Cell, int> ways;
  for (const SceneWay& one : told.datas()) ways[{one.x(), one.y()}] = one.way();
  return ways;
}

bool LoadingData::snowy() {
  return weathId == WeatherConfig::Weath::winter || weathId == WeatherConfig::Weath::snow;
}

int LoadingData::shownTown() {
  const auto& visited = Tarn::UserData::TargetFriend;
  return Tarn::UserData::IsVisitor && visited ? visited->playerid() : Tarn::UserData::UserId();
}

int LoadingData::nextTown() {
  return comingTown ? comingTown : shownTown();
}

bool LoadingData::mayTakeIn(int town) {
  const bool over = !MainButtonUi::_instance || MainButtonUi::_instance->updateMapOver;
  return Tarn::CommonVariable::initOver() && over && town == nextTown();
}

void LoadingData::forgetTown() {
  terrainAlterData = nullptr;
  roadData = pavementData = nullptr;
  buildingInitData = nullptr;
}

void LoadingData::Clear() {
  HOTFIX();
  forgetTown();
  comingTown = 0;
  missing.clear();
}
