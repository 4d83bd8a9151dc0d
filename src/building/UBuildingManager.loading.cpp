// The buildings come: first what the map itself brings, then what its owner has.
#include "building/UBuildingManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "activity/ActivityManager.h"
#include "core/AssetsConf.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "engine/assets.h"
#include "engine/button.h"
#include "engine/drawing.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "game/Player.pb.h"
#include "main/MainButtonUi.h"
#include "map/BackGroudManager.h"
#include "map/CameraManager.h"
#include "map/LoadingData.h"
#include "map/layerFile.h"
#include "map/pace.h"
#include "net/MsgManager.h"
#include "net/send.h"
#include "production/BreedManager.h"
#include "task/Guide.h"
#include "ui/WindowManager.h"

using Tarn::UserData;

// During a season some types look festive.
int UBuildingManager::themeOf(int type) {
  const auto row = BuildingBaseData::getItemData(type);
  const bool season = ActivityManager::buildingThemStart == 1 && row &&
                      ActivityManager::operationActivityDic.contains(row->activity_id);
  return season ? row->theme : 0;
}

void UBuildingManager::startInit(bool update) {
  HOTFIX(this, update);
  OrlDebug::Log("=====> start load building");
  if (BackGroudManager::instance) BackGroudManager::instance->UpdateFrontBG();
  loading.stop();
  loading = CreateBuildings(update);
}

bool UBuildingManager::stands() {
  return instance && instance->initover && instance->town == LoadingData::shownTown();
}

Routine UBuildingManager::CreateBuildings(bool update) {
  HOTFIX_ROUTINE(this, update);
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (update && initover && town == LoadingData::shownTown()) {
    if (main) main->townStands();  // what waits is taken in with the next frame
    co_return;
  }
  initover = false;
  town = LoadingData::shownTown();
  removeAll();
  // Single frames would wait for the town's pictures if it were built without them.
  for (const char* address : {AssetsConf::terrainPath, AssetsConf::buildingIconPath, AssetsConf::fencePath,
                              AssetsConf::fishingIconPath, AssetsConf::animalPath,
                              LoadingData::snowy() ? AssetsConf::buildingWinterPath : nullptr}) {
    if (!address) continue;
    const auto pictures = co_await Assets::loadLater<Atlas>(AssetsConf::assetPath + address);
    while (pictures && prepareNext(*pictures)) co_await nextFrame();
  }
  Pace pace;
  const auto designed = loadLayer<MapBuildingInfo>("building.bytes");
  for (size_t i = 0; designed && i < designed->mapBuildings.size(); ++i) {
    const MapBuilding& plot = designed->mapBuildings[i];
    guarded([&] {
      initBuilding(plot.x, plot.y, plot.type, plot.locked, plot.id, plot.materialIndex, plot.areaLevel,
                   themeOf(plot.type));
    });
    while (pace.spent()) co_await endOfFrame();
  }
  sortPlots();
  // The server's list is kept until every building is made: an interrupted load starts over from it.
  if (const auto world = LoadingData::buildingInitData; world && town == LoadingData::nextTown()) {
    for (const BuildingInfo& info : world->infos().datas()) {
      guarded([&] { takeIn(info); });
      while (pace.spent()) co_await endOfFrame();
    }
    takeInProduction(*world);
    if (LoadingData::buildingInitData == world) LoadingData::buildingInitData = nullptr;
  }
  representAll();
  checkCanUnlock();
  initover = true;
  co_await endOfFrame();
  if (!std::exchange(reported, true))
    Tarn::CommonVariable::checkDataInitOver();
  else if (main)
    main->fadeIn(nullptr);
  if (!UserData::IsVisitor) co_return;
  BuildingInfosReq request;
  request.set_playerid(town);
  Net::send(request);
}

// What is left of the town that was shown before.
void UBuildingManager::removeAll() {
  const auto objects = buildingObjectsList;
  const Ref<UBuildingManager> self = instance;
  clear();
  instance = self;
  for (const auto& object : objects)
    if (object) object->destroy();
}

void UBuildingManager::sortPlots() {
  constexpr Vec2 village{29, 45};
  std::ranges::stable_sort(weijiesuoList, {}, [&](const Building& plot) {
    return Vec2::distance({float(plot->dx), float(plot->dy)}, village);
  });
}

void UBuildingManager::frame(float) {
  if (lifted) {
    if (CameraManager::instance) CameraManager::instance->IsUsingUI = true;
    if (panelBuilding) {
      // What is being paid for comes in any case, and newcomers stay with what they are taught.
      const bool waits = request.waits(), pays = createFlag && waits;
      panelBuilding->child(0).get<Button>()->interactable = canSettleDownFlag && !waits;
      panelBuilding->child(1).get<Button>()->interactable = !pays && !Guide::guiding;
    }
  }
  if (initover && LoadingData::buildingInitData && LoadingData::mayTakeIn(town)) checkInit();
  pointAtIdle();
}

void UBuildingManager::checkInit() {
  HOTFIX(this);
  const auto world = LoadingData::take(LoadingData::buildingInitData, town);
  if (!world) return;
  settleAfterBreak(world->infos());
  for (const BuildingInfo& info : world->infos().datas()) guarded([&] { takeIn(info); });
  takeInProduction(*world);
  representAll();
  checkCanUnlock();
  // A visit whose answer was lost with the connection may still hold the town's replies back.
  Tarn::MsgManager::KeyMsgOver = true;
}

void UBuildingManager::takeIn(const BuildingInfo& info) {
  const BuildingPro& pro = info.pro();
  Building one = building(info.id());
  if (!one && info.has_pro() && info.state() != UBuilding::Removed)
    one = initBuilding(pro.location().x(), pro.location().y(), pro.modelid(), false, info.id(), 0, 0,
                       pro.theme())
              ->get<UBuilding>();
  if (!one) return;
  if (info.has_pro() && info.state() != UBuilding::Removed) {
    move(*one, {pro.location().x(), pro.location().y()});
    if (info.state() == UBuilding::Idle) one->locked = false;
    one->updateModel(pro.modellevel(), pro.theme(), false);
  }
  if (one->isPlot()) deleteDic.insert({one->id, one->buildingType});
  one->setState(info.state(), info.has_buildingstate() ? &info.buildingstate() : nullptr, true);
  if (!one) return;  // removed
  one->SetBeHelp(info.canusehelpnum());
  mayRepresent(*one);
}

// What the player has in hand goes there when he lets it go.
void UBuildingManager::move(UBuilding& building, Cell to) {
  const bool inHand = lifted == &building;
  const Cell from = inHand ? cellBefore : Cell{building.dx, building.dy};
  if (from == to) return;
  if (const Building* there = buildingCoordList.get(from); there && *there == Building(building))
    buildingCoordList.erase(from);
  buildingCoordList[to] = building;
  if (inHand) return void(cellBefore = to);
  stand(building, to);
  building.setSortOrder(false);
}

void UBuildingManager::takeInProduction(const BuildingInitRes& world) {
  // A farm may be open while the connection is made anew.
  const auto window = MainButtonUi::opened<BreedManager>(WindowType::Breed);
  for (const BuildingHusbandryRes& farm : world.husbandry())
    if (const Building one = building(farm.buildingid())) {
      one->husbandryRes = std::make_shared<BuildingHusbandryRes>(farm);
      if (window) window->updateBreed(one->husbandryRes);
    }
  for (const BuildingFactoryRes& factory : world.factory())
    if (const Building one = building(factory.buildingid()))
      guarded([&] { one->updateMakingState(std::make_shared<BuildingFactoryRes>(factory)); });
}
