#include "hero/dispatch.h"

#include "building/UBuildingManager.h"
#include "core/cooldown.h"
#include "game/heroMsg.pb.h"
#include "net/send.h"
#include "toast/ToastManager.h"

namespace {

// Both wait for each other: who has just been sent can't be called back before the server has answered.
bool mayAsk() {
  return mayAsk(MSG::HeroLeaveBuildingReq) && mayAsk(MSG::HeroEnterBuildingReq);
}

}  // namespace

void requestEnterBuilding(const HeroInfo& hero, const Ref<UBuilding>& building) {
  if (!building || worksIn(hero, building) || !mayAsk()) return;
  HeroEnterBuildingReq request;
  request.set_buildingid(building->id);
  request.set_heroid(hero.id());
  const auto send = [request] { Net::send(MSG::HeroEnterBuildingReq, request); };
  if (hero.buildingid() <= 0) return send();
  ToastManager::GetInstance()->showMsgBox(MessageBox::OK_OR_CANCEL, "角色工作中",
                                          "该角色正在其他建筑工作，要派遣吗", send, nullptr, "", false);
}

void requestLeaveBuilding(const HeroInfo& hero) {
  if (hero.buildingid() <= 0 || !mayAsk()) return;
  HeroLeaveBuildingReq request;
  request.set_buildingid(hero.buildingid());
  request.set_heroid(hero.id());
  Net::send(MSG::HeroLeaveBuildingReq, request);
}

bool worksIn(const HeroInfo& hero, const Ref<UBuilding>& building) {
  return building && hero.buildingid() > 0 && hero.buildingid() == building->id;
}

std::string workplaceOf(const HeroInfo& hero) {
  const Ref<UBuilding> building = UBuildingManager::building(hero.buildingid());
  const auto row = building ? building->row() : nullptr;
  return row ? std::string(row->F_name) : "";
}
