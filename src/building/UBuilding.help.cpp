// Visitors help with what is being built and with what grows.
#include "building/UBuilding.h"

#include <algorithm>

#include "building/UBuildingManager.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "main/UserInfo.h"
#include "net/send.h"
#include "production/CropManager.h"

namespace {

// Whether help is left: with the visitor, with the town, and for the building.
bool canBeHelped(const UBuilding& building) {
  const Ref<UBuildingManager> manager = UBuildingManager::instance;
  // All three must be above 0. In the own town canUseHelpNum is -1, so nothing there can be
  // helped.
  return manager && manager->beHelpNum > 0 && manager->helpNum > 0 && building.canUseHelpNum > 0;
}

}  // namespace

// This takes in the number and enters the building among those that can be helped. It leaves both
// signs hidden; upDateBeHelp shows them.
void UBuilding::SetBeHelp(int number) {
  HOTFIX(this, number);
  helpGengDi->setActive(false);
  helpBuilding->setActive(false);
  // It must be set before the checks below, which read it through canBeHelped. The number is
  // ignored in the own town.
  canUseHelpNum = Tarn::UserData::IsVisitor ? number : -1;
  auto& offered = UBuildingManager::helpBuilding;
  // A building is entered once, however often its number comes.
  if (!std::ranges::count(offered, Ref(this)) && (CheckHelpBuilding() || CheckHelpGengDi()))
    offered.push_back(this);
}

bool UBuilding::CheckHelpBuilding() {
  HOTFIX_VALUE(this);
  // Fields are left out here, because their help depends on the crop and not on the state.
  return canBeHelped(*this) && !isField() && state == Working;
}

bool UBuilding::CheckHelpGengDi() {
  HOTFIX_VALUE(this);
  return canBeHelped(*this) && isField() && crop && !crop->canHarvest;
}

void UBuilding::upDateBeHelp() {
  HOTFIX(this);
  // At most one of the two signs shows, since one check wants a field and the other refuses it.
  helpGengDi->setActive(CheckHelpGengDi());
  helpBuilding->setActive(CheckHelpBuilding());
}

void UBuilding::RequestHelpBuild() {
  HOTFIX(this);
  constexpr int key = 4350000;
  // The id is part of the key, so each building has its own limit. The checks are made anew, as
  // help may have run out since the sign came up.
  if (!mayAsk(key + id) || !(CheckHelpBuilding() || CheckHelpGengDi())) return;
  HelpBuildReq request;
  request.set_otherid(UserInfo::instance ? UserInfo::instance->NowPlayerId : -1);
  request.set_buildid(id);
  request.set_buildindex(1);
  Net::send(request);
}
