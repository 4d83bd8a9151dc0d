// What the server tells of single buildings.
#include <algorithm>

#include "building/UBuildingManager.h"
#include "building/objtext.h"
#include "core/CommonVariable.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/parse.h"
#include "core/tables/general.h"
#include "core/tables/production.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "game/Item.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/logText.h"
#include "production/PlantManager.h"
#include "task/Achievement.h"
#include "task/Guide.h"
#include "ui/BaseWindow.h"
#include "ui/MainButtonUi.h"
#include "ui/ToastManager.h"
#include "ui/tell.h"

using Building = Ref<UBuilding>;
using Type = BuildingType;

namespace {

enum Change { Placed = 11, Opened = 12, Moved = 13, Finished = 14, Upgraded = 15 };
constexpr int placedSound = 34, openedSound = 9, finishedSound = 31, expandedSound = 49;
constexpr int experience = 9;  // counts as an item

// From over the building to where it is counted.
void fly(const Ref<SceneObject>& from, int item, int count) {
  if (ToastManager::Instance) ToastManager::Instance->createGetItem(from, item, count);
}

// A window of production, if it is open.
Ref<SceneObject> openWindow(int type) {
  const auto window = MainButtonUi::Window.find(type);
  const bool open =
      window != MainButtonUi::Window.end() && window->second && window->second->object().active();
  return open ? Ref<SceneObject>(window->second->object()) : nullptr;
}

// The three that the player opens with a guide beside him.
bool isGuided(int type) {
  return type == Type::kuaidizhan || type == Type::gaotie || type == Type::gangkou;
}

void ShowFlyItem(const ItemFlyShowRes& reply) {
  for (const ItemFlyShowInfo& info : reply.items()) {
    const Building from = UBuildingManager::building(info.buildingid());
    const auto kind = from ? from->row() : nullptr;
    if (!kind) continue;
    using Code = Tarn::CommonVariable::BUILDING_CODE;
    const int window = kind->F_code_type == Code::FACTORY    ? WindowType::Factory
                       : kind->F_code_type == Code::BREEDING ? WindowType::Breed
                                                             : WindowType::NONE;
    for (const Item& item : info.items())
      if (from->isField())
        fly(from->object(), item.itemid(), item.num());
      else if (const auto open = openWindow(window))
        tell(open, "ShowFlyItem", item.itemid(), item.num(), info.synindex());
  }
}

}  // namespace

void UBuildingManager::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(this, msg, event);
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
      if (const auto window = openWindow(WindowType::Factory)) tell(window, "updateFactory", push);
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
      if (main && main->FriendVisitWnd) tell(main->FriendVisitWnd, "UpdateHelpNum", helpNum);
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
  OrlDebug::Log("===============> check chg type " + logText(reply));
  const int change = reply.changetype();
  for (const BuildingInfo& info : reply.datas())
    guarded([&] {
      if (change == Placed || change == Moved) return placed(info, change == Placed);
      const Building one = building(info.id());
      if (!one) return;
      if (one->isPlot()) deleteDic.insert({one->id, one->buildingType});
      if (change == Finished) MusicManager::play(finishedSound);
      if (change == Finished && one->timerText && Guide::pointsAt(*one->timerText->btnOverTip) &&
          (Guide::isAt(1, 13) || Guide::isAt(2, 7)))
        Guide::instance->finishStep();
      one->SetBeHelp(info.canusehelpnum());
      one->setState(info.state(), info.has_buildingstate() ? &info.buildingstate() : nullptr, false);
      if (!one) return;  // removed
      if (info.has_pro()) one->updateModel(info.pro().modellevel(), info.pro().theme(), change == Upgraded);
      if (change == Opened) opened(*one);
      if (change == Finished) one->ShowEffects(one->effectState = EffectState::End, true);
      mayRepresent(*one);
      if (change == Upgraded && one->id == Tarn::CommonVariable::InventoryBuildingId) {
        MusicManager::play(expandedSound);
        if (ToastManager::Instance)
          ToastManager::Instance->showAchievement(Achievement::Expand, "expanIcon", "", nullptr);
      }
    });
}

// What the player has just put down.
void UBuildingManager::placed(const BuildingInfo& info, bool isNew) {
  updateCreateCurrentInfo(info);
  if (!isNew) return;
  MusicManager::play(placedSound);
  if (const Building one = building(info.id())) {
    mayRepresent(*one);
    one->setSelectState(true);
  }
  if (Guide::isAt(1, 11)) Guide::instance->finishStep();
}

void UBuildingManager::opened(UBuilding& building) {
  building.locked = false;
  const int type = building.buildingType;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (building.isPlot()) {
    building.ShowEffects(building.effectState = EffectState::Doing, true);
    MusicManager::play(openedSound);
  }
  if (isGuided(type)) building.ShowEffects(building.effectState = EffectState::End, true);
  if (main && type == Type::gaotie) main->CheckRedDotTrain(true);
  building.setSelectState(true);
  currentBuilding = building.object();
  if ((type == Type::kuaidizhan && Guide::isAt(3, 3)) || (type == Type::gaotie && Guide::isAt(7, 2)) ||
      (type == Type::gangkou && Guide::isAt(15, 2)))
    Guide::instance->onStepOver(false, false, 99);
  if (main) main->CloseWindowUI(WindowType::UnlockWindow);
}

void UBuildingManager::collected(std::shared_ptr<const BuildingSynthesisCollectRes> result) {
  if (openWindow(WindowType::Factory) && Guide::isAt(1, 18)) Guide::instance->finishStep();
  if (const auto window = openWindow(WindowType::Breed)) tell(window, "showItemGet", result);
  const Building from = building(result->buildingid());
  const auto recipe = SynthesisJsonData::getSynthesisData(result->synthesisid());
  if (!from || from->buildingType != Type::shuichang || !recipe) return;
  fly(*from->producttip, recipe->F_item_id, recipe->F_number);
  fly(*from->producttip, experience, recipe->F_exp);
}

// --- Fields from which friends can take ---

void UBuildingManager::produces(std::shared_ptr<const BuildingHusbandryRes> push) {
  enum { planted = 0, collected = 2, grown = 3 };
  const Building one = building(push->buildingid());
  if (!one) return;
  one->husbandryRes = push;
  if (const auto window = openWindow(WindowType::Breed)) tell(window, "updateBreed", push);
  if (Tarn::UserData::IsVisitor) return;
  const int change = push->changetype();
  if (change == collected) UpDateSteal(one->id, 0);
  if ((change == planted || change == grown) && push->synthesisdata_size() && one->isField()) {
    const int crops = int(push->synthesisdata(0).nownum());
    UpDateSteal(one->id, crops);
    TryAddSteal(one->id, crops);
  }
  if (change == planted && Guide::isAt(1, 4) && PlantManager::cropList.size() > 5)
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
