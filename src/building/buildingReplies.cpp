// What the server tells of single buildings.
#include <algorithm>

#include "building/UBuildingManager.h"
#include "core/CommonVariable.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/parse.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "ui/MainButtonUi.h"
#include "ui/ToastManager.h"

namespace {

enum Change { Placed = 11, Opened = 12, Moved = 13, Finished = 14, Upgraded = 15 };
constexpr int placedSound = 34, openedSound = 9, finishedSound = 31, expandedSound = 49;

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
      if (const Building one = building(push->buildingid())) one->factoryData = push;
      break;
    }
    case MSG::HelpBaseRes:
      helpNum = event.as<HelpBaseRes>()->helpnum();
      beHelpNum = event.as<HelpBaseRes>()->behelpnum();
      break;
    case MSG::HelpBuildRes: {
      const auto help = event.as<HelpBuildRes>();
      const Building one = building(help->buildid());
      if (!one) break;
      one->SetBeHelp(help->canusehelpnum());
      std::erase(helpBuilding, one);
      break;
    }
  }
}

void UBuildingManager::changed(const BuildingInfosRes& reply) {
  OrlDebug::Log(str("===============> check chg type ", reply.changetype()));
  const int change = reply.changetype();
  for (const BuildingInfo& info : reply.datas())
    guarded([&] {
      const bool makes = change == Placed || change == Moved;
      if (!makes && !building(info.id())) return;
      takeIn(info);
      const Building one = building(info.id());
      if (!one) return;  // removed
      if (change == Placed) MusicManager::play(placedSound);
      if (change == Placed) one->setSelectState(true);
      if (change == Opened) opened(*one);
      if (change == Finished) MusicManager::play(finishedSound);
      if (change == Upgraded && info.id() == Tarn::CommonVariable::InventoryBuildingId)
        MusicManager::play(expandedSound);
    });
}

void UBuildingManager::opened(UBuilding& building) {
  building.locked = false;
  if (building.isPlot()) MusicManager::play(openedSound);
  building.setSelectState(true);
}

// --- Fields from which friends can take ---

void UBuildingManager::produces(std::shared_ptr<const BuildingHusbandryRes> push) {
  enum { planted = 0, collected = 2, grown = 3 };
  const Building one = building(push->buildingid());
  if (!one) return;
  one->husbandryRes = push;
  if (Tarn::UserData::IsVisitor) return;
  const int change = push->changetype();
  if (change == collected) UpDateSteal(one->id, 0);
  if ((change == planted || change == grown) && push->synthesisdata_size() && one->isField())
    TryAddSteal(one->id, int(push->synthesisdata(0).nownum()));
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
