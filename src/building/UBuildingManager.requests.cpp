// What the player asks the server to do with the building in hand, and what becomes of it.
#include "building/UBuildingManager.h"

#include <algorithm>

#include "building/UBuildingCell.h"
#include "building/UBuildingWindow.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "core/tables/map.h"
#include "engine/hotfix.h"
#include "engine/press.h"
#include "game/BuildingMsg.pb.h"
#include "net/msg.h"
#include "task/Guide.h"

using Type = BuildingType;

namespace {

protocol::BuildingLocation locationOf(const UBuilding& building) {
  protocol::BuildingLocation location;
  location.set_x(building.dx);
  location.set_y(building.dy);
  location.set_direction(1);
  return location;
}

}  // namespace

void UBuildingManager::settleDownBuilding() {
  HOTFIX(this);
  if (!lifted || !canSettleDownFlag || request.waits()) return;
  const UBuilding& one = *lifted;
  if (oType == optionType::move && cellBefore == Cell{one.dx, one.dy}) return OnExitBuildingEditMode();
  one.picture().tint = Tint::Plain;
  SendBuildingAlterMessage(oType);
}

void UBuildingManager::SendBuildingAlterMessage(int action) {
  HOTFIX(this, action);
  const UBuilding& one = *lifted;
  if (action == optionType::move) {
    BuildingMoveReq moves;
    moves.set_id(one.id);
    *moves.mutable_location() = locationOf(one);
    if (request.send(moves)) asked = Asked::Place;
    return;
  }
  OrlDebug::Log(str("=====================> on building down:", one.buildingType));
  BuildingCreateReq creates;
  creates.set_modelid(one.buildingType);
  *creates.mutable_location() = locationOf(one);
  if (!request.send(creates)) return;
  asked = Asked::Place;
  Guide::asked(Act::Placed, one.buildingType);
}

bool UBuildingManager::canDelete(int type) {
  const int* keeps = MenuIconJsonData::buildingDeletable.get(str("building_base_", type));
  return keeps && *keeps == 0;
}

void UBuildingManager::onClickDelete() {
  HOTFIX(this);
  if (!lifted || createFlag || !canDelete(lifted->buildingType)) return;
  if (!mayAsk(MSG::BuildingSellReq)) return;
  BuildingSellReq sells;
  sells.set_id(lifted->id);
  if (request.send(sells)) asked = Asked::Sale;
}

// --- The server's answer ---

// The player may have given up or taken something else in hand meanwhile; then it is news like any other.
void UBuildingManager::updateCreateCurrentInfo() {
  HOTFIX(this);
  const auto told = std::exchange(currentInfo, nullptr);
  if (!told) return;
  const BuildingInfo& info = *told;
  const bool awaited =
      lifted && asked == Asked::Place &&
      (createFlag ? !building(info.id()) && info.pro().modelid() == currentType : info.id() == lifted->id);
  if (!awaited) return takeIn(info);
  const bool isNew = std::exchange(createFlag, false);
  const Building one = letGo();
  const BuildingLocation& place = info.pro().location();
  stand(*one, isNew ? Cell{place.x(), place.y()} : cellBefore);  // the player may have dragged it on
  if (isNew) {
    one->id = info.id();
    enter(*one);
  }
  takeIn(info);
  OnExitBuildingEditMode();
  if (!one) return;
  land(*one);
  checkCanUnlock();
  if (isNew && one->isField() && !Guide::guiding) later(0, &UBuildingManager::CreatGengDi);
}

// Fields are laid in rows: another one follows as long as the player may have it and can pay.
void UBuildingManager::CreatGengDi() {
  HOTFIX(this);
  const Ref<UBuildingCell> entry = std::exchange(menuCell, nullptr);
  const Ref<UBuildingWindow> menu = UBuildingWindow::instance;
  if (!entry || !menu || lifted) return;
  if (panelBuilding) meansAnew(*panelBuilding);  // whoever taps on means the field before
  menu->updateBuildingTypeData();
  std::string missing;
  if (menu->buildingTypeNum[Type::gengdi] < UBuildingCell::checkBuildLocked(Type::gengdi) &&
      menu->checkGoldEnough(Type::gengdi, missing))
    entry->onClickCell();
}

// The connection was lost before the answer came: the list of all buildings tells what has become of the
// request.
void UBuildingManager::settleAfterBreak(const BuildingInfosRes& told) {
  if (!lifted || asked == Asked::Nothing) return;
  const Building one = lifted;
  const auto stands = [&](const BuildingInfo& info) {
    return info.id() == one->id && info.state() != UBuilding::Removed;
  };
  const auto isPlaced = [&](const BuildingInfo& info) {
    const BuildingPro& pro = info.pro();
    if (createFlag) return pro.modelid() == currentType && !building(info.id());
    return stands(info) && pro.location().x() == one->dx && pro.location().y() == one->dy;
  };
  if (asked == Asked::Place) {
    if (std::ranges::any_of(told.datas(), isPlaced)) OnExitBuildingEditMode();
    return;
  }
  const bool sold = std::ranges::none_of(told.datas(), stands);
  OnExitBuildingEditMode();
  if (sold) removeBuilding(*one);
}
