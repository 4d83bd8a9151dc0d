#include "task/Act.h"

#include <algorithm>

#include "building/UBuildingManager.h"
#include "game/Market.pb.h"
#include "logistics/Train.h"
#include "logistics/TrainBody.h"
#include "main/MainButtonUi.h"
#include "market/MarketScene.h"
#include "net/NetManager.h"
#include "production/PlantManager.h"
#include "ui/BaseWindow.h"

namespace {

// In the market's hall: all, or those that sell something.
long counters(bool selling) {
  return std::ranges::count_if(MarketScene::Furnitures(), [=](const auto& entry) {
    const Ref<MarketFurniture>& piece = entry.second;
    if (!piece || piece->furnitureType != MarketFurniture::Counter) return false;
    return !selling || (piece->Info() && piece->Info()->sellitemid() > 0);
  });
}

Ref<UBuilding> standing(int type) {
  const Ref<UBuilding>* found = UBuildingManager::buildingforTypeDic.get(type);
  return found ? *found : nullptr;
}

}  // namespace

bool isSeen(Act act, int what) {
  const Ref<UBuilding> place = standing(what);
  switch (act) {
    case Act::Opened:
      return bool(MainButtonUi::opened<BaseWindow>(what));
    case Act::Closed:
      return !MainButtonUi::opened<BaseWindow>(what);
    case Act::Placed:
      return bool(place);
    case Act::Completed:
      return place && (place->state != UBuilding::Working || Net::Connection::now() >= place->endTime);
    case Act::Inaugurated:
      return place && place->state == UBuilding::Idle;
    case Act::Started:
      return place && place->making;
    case Act::Ready:
      return place && place->producttip->active();
    case Act::Repaired:
      return place && !place->isShut();
    case Act::Sowed:
      return PlantManager::allSown();
    case Act::Harvested:
      return PlantManager::cropList.empty();
    case Act::ShelfFilled:
      return counters(true) > 0;
    case Act::TrainBack:
      return Train::firstState() == TrainState::Unloading || Train::firstState() == TrainState::Back;
    case Act::FurnitureBuilt:
      return counters(false) > 1;
    default:
      return false;
  }
}

bool isDoneByTime(Act act) {
  return act == Act::Completed || act == Act::Ready || act == Act::Sowed || act == Act::TrainArrived ||
         act == Act::TrainBack;
}

bool comesByItself(Act act, int what) {
  const Ref<UBuilding> place = standing(what);
  switch (act) {
    case Act::Completed:
      return place && place->state == UBuilding::Working && Net::Connection::now() < place->endTime;
    case Act::Ready:
      return place && place->making;
    case Act::TrainBack:
      return Train::firstState() == TrainState::Away;
    default:
      return false;
  }
}
