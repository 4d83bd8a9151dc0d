#include "task/Act.h"

#include <algorithm>

#include "building/UBuildingManager.h"
#include "game/Market.pb.h"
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

}  // namespace

bool isSeen(Act act, int what) {
  const Ref<UBuilding>* found = UBuildingManager::buildingforTypeDic.get(what);
  const Ref<UBuilding> place = found ? *found : nullptr;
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
    case Act::FurnitureBuilt:
      return counters(false) > 1;
    default:
      return false;
  }
}
