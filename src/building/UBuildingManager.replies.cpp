// What the server tells of single buildings.
#include "building/UBuildingManager.h"

#include <algorithm>

#include "building/objtext.h"
#include "building/workshops.h"
#include "core/CommonVariable.h"
#include "core/MusicManager.h"
#include "core/UserData.h"
#include "core/ids.h"
#include "core/parse.h"
#include "core/tables/general.h"
#include "core/tables/production.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "game/Item.pb.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "production/BreedManager.h"
#include "production/FactoryManager.h"
#include "production/PlantManager.h"
#include "social/FriendVistorList.h"
#include "task/Achievement.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"

using Building = Ref<UBuilding>;
using Type = BuildingType;

namespace {

enum Change { Placed = 11, Opened = 12, Moved = 13, Finished = 14, Upgraded = 15 };

// From over the building to where it is counted.
void fly(const Ref<SceneObject>& from, int item, int count) {
  if (ToastManager::Instance) ToastManager::Instance->createGetItem(from, item, count);
}

// The three that the player opens with a guide beside him.
bool isGuided(int type) {
  return type == Type::kuaidizhan || type == Type::gaotie || type == Type::gangkou;
}

}  // namespace

void UBuildingManager::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(this, msg, event);
  if (initover) checkInit();  // a list that still waits is older than this
  switch (msg) {
    case MSG::BuildingInfosRes:
      changed(*event.as<BuildingInfosRes>());
      break;
    case MSG::BuildingHusbandryRes:
      produces(event.as<BuildingHusbandryRes>());
      break;
    case MSG::BuildingFactoryRes: {
      const auto push = event.as<BuildingFactoryRes>();
      if (const Building one = building(push->buildingid())) one->updateMakingState(push);
      if (const auto window = MainButtonUi::opened<FactoryManager>(WindowType::Factory))
        window->updateFactory(push);
      break;
    }
    case MSG::BuildingSynthesisCollectRes:
      collected(event.as<BuildingSynthesisCollectRes>());
      break;
    case MSG::ItemFlyShowRes:
      ShowFlyItem(*event.as<ItemFlyShowRes>());
      break;
    case MSG::HelpBaseRes: {
      const auto help = event.as<HelpBaseRes>();
      helpNum = help->helpnum();
      beHelpNum = help->behelpnum();
      const Ref<MainButtonUi> main = MainButtonUi::_instance;
      if (main && main->FriendVisitWnd) main->FriendVisitWnd->get<FriendVistorList>()->UpdateHelpNum(helpNum);
      break;
    }
    case MSG::HelpBuildRes: {
      const auto help = event.as<HelpBuildRes>();
      const Building one = building(help->buildid());
      if (!one) break;
      one->SetBeHelp(help->canusehelpnum());
      std::erase(helpBuilding, one);
      for (const Item& item : help->reward()) fly(one->object(), item.itemid(), item.num());
      break;
    }
  }
}

void UBuildingManager::changed(const BuildingInfosRes& reply) {
  // News of a town that the player has left meanwhile; he sees it when he is back.
  if (reply.playerid() && reply.playerid() != town) return;
  const int change = reply.changetype();
  for (const BuildingInfo& info : reply.datas())
    guarded([&] {
      if (Tarn::UserData::IsVisitor) return takeIn(info);  // the friend may have built, moved or removed it
      if (change == Placed || change == Moved) return placed(info, change == Placed);
      const Building one = building(info.id());
      if (!one) return;
      if (one->isPlot()) deleteDic.insert({one->id, one->buildingType});
      if (change == Finished) MusicManager::play(Sound::buildDone);
      one->SetBeHelp(info.canusehelpnum());
      one->setState(info.state(), info.has_buildingstate() ? &info.buildingstate() : nullptr, false);
      if (!one) return;  // removed
      if (info.has_pro()) one->updateModel(info.pro().modellevel(), info.pro().theme(), change == Upgraded);
      if (change == Opened) opened(*one);
      if (change == Finished) {
        one->ShowEffects(one->effectState = EffectState::End, true);
        Guide::did(Act::Inaugurated, one->buildingType);
      }
      mayRepresent(*one);
      if (change == Upgraded && one->id == Tarn::CommonVariable::InventoryBuildingId) {
        MusicManager::play(Sound::expand);
        if (ToastManager::Instance)
          ToastManager::Instance->showAchievement(Achievement::Expand, "expanIcon", "", nullptr);
      }
    });
}

// What the player has just put down.
void UBuildingManager::placed(const BuildingInfo& info, bool isNew) {
  currentInfo = std::make_shared<BuildingInfo>(info);
  updateCreateCurrentInfo();
  if (!isNew) return;
  MusicManager::play(Sound::buildConfirm);
  if (const Building one = building(info.id())) {
    mayRepresent(*one);
    one->setSelectState(true);
    Guide::did(Act::Placed, one->buildingType);
  }
}

void UBuildingManager::opened(UBuilding& building) {
  building.locked = false;
  const int type = building.buildingType;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (building.isPlot()) {
    building.ShowEffects(building.effectState = EffectState::Doing, true);
    MusicManager::play(Sound::unlockLand);
  }
  if (isGuided(type)) building.ShowEffects(building.effectState = EffectState::End, true);
  if (main && type == Type::gaotie) main->CheckRedDotTrain(true);
  building.setSelectState(true);
  currentBuilding = building.object();
  Guide::did(Act::Repaired, type);
}

void UBuildingManager::collected(Shared<const BuildingSynthesisCollectRes> result) {
  // The player may have closed them meanwhile, and come back.
  if (FactoryManager::instance) FactoryManager::instance->collected(*result);
  if (BreedManager::instance) BreedManager::instance->collected(*result);
  const auto farm = MainButtonUi::opened<BreedManager>(WindowType::Breed);
  const Building from = building(result->buildingid());
  if (farm && farm->operaBuilding == from && farm->knowsPens())
    farm->showItemGet(result);
  else if (from && (from->buildingType == Type::shuichang || isFarm(from->buildingType)))
    ShowCollectFlyItem(result, from);
}

// --- What flies to where it is counted ---

void UBuildingManager::ShowCollectFlyItem(Shared<const BuildingSynthesisCollectRes> result, Building from) {
  HOTFIX(this, result, from);
  const auto recipe = SynthesisJsonData::getSynthesisData(result->synthesisid());
  if (!recipe) return;
  fly(*from->producttip, recipe->F_item_id, recipe->F_number);
  fly(*from->producttip, ItemId::experience, recipe->F_exp);
}

void UBuildingManager::ShowFlyItem(const ItemFlyShowRes& reply) {
  HOTFIX(this, reply);
  const auto factory = MainButtonUi::opened<FactoryManager>(WindowType::Factory);
  const auto farm = MainButtonUi::opened<BreedManager>(WindowType::Breed);
  for (const ItemFlyShowInfo& info : reply.items()) {
    const Building from = building(info.buildingid());
    if (!from) continue;
    for (const Item& item : info.items())
      if (factory && factory->operaBuilding == from)
        factory->ShowFlyItem(item.itemid(), item.num(), info.synindex());
      else if (farm && farm->operaBuilding == from)
        farm->ShowFlyItem(item.itemid(), item.num(), info.synindex());
      else
        fly(from->object(), item.itemid(), item.num());
  }
}

void UBuildingManager::checkAreaUnlock(std::function<void()> callback) {
  HOTFIX(this, callback);
  if (callback) callback();
}

// --- Fields from which friends can take ---

void UBuildingManager::produces(Shared<const BuildingHusbandryRes> push) {
  enum { planted = 0, collected = 2, grown = 3 };
  const Building one = building(push->buildingid());
  if (!one) return;
  one->husbandryRes = push;
  if (const auto window = MainButtonUi::opened<BreedManager>(WindowType::Breed)) window->updateBreed(push);
  if (Tarn::UserData::IsVisitor) return;
  const int change = push->changetype();
  if (change == collected) UpDateSteal(one->id, 0);
  if ((change == planted || change == grown) && push->synthesisdata_size() && one->isField()) {
    const int crops = int(push->synthesisdata(0).nownum());
    UpDateSteal(one->id, crops);
    TryAddSteal(one->id, crops);
  }
  if (change == planted && PlantManager::allSown() && Guide::awaits(Act::Sowed))
    Guide::instance->finishStep();
}

void UBuildingManager::TryAddSteal(int id, int crops) {
  HOTFIX(this, id, crops);
  if (crops >= GetMinCropNum()) canBeSteal[id] = crops;
}

void UBuildingManager::UpDateSteal(int id, int crops) {
  HOTFIX(this, id, crops);
  if (!canBeSteal.contains(id)) return;
  if (crops < GetMinCropNum())
    canBeSteal.erase(id);
  else
    canBeSteal[id] = crops;
}

int UBuildingManager::GetMinCropNum() {
  HOTFIX_VALUE(this);
  constexpr int row = 1001;
  if (minCropNum < 1)
    if (const auto least = ConfigJsonData::getItemData(row))
      minCropNum = wholeNumber(std::string(least->f_option)).value_or(-1);
  return minCropNum;
}
