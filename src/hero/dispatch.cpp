/*
 * Decides whether a hero may move and sends the requests for it. sendToWork and callBack check his
 * state and the shared lock, then call the given function, which usually ends in enterBuilding or
 * leaveBuilding. Those two send without checking.
 */
#include "hero/dispatch.h"

#include <unordered_map>

#include "building/UBuildingManager.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "game/heroMsg.pb.h"
#include "net/awaited.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "toast/ask.h"

namespace {

// Sending and calling back lock each other, until the server has had time to answer.
bool mayMove() {
  return mayAsk(MSG::HeroLeaveBuildingReq) && mayAsk(MSG::HeroEnterBuildingReq);
}

// Until the next list tells where he is.
void move(int hero, const google::protobuf::Message& request) {
  // Static, so that the entries outlive the call, and one for each hero, so that moves of
  // different heroes are kept apart.
  static std::unordered_map<int, Net::Awaited> moves;
  moves[hero].send(request, {MSG::HeroInfosRes});
}

}  // namespace

void sendToWork(const HeroInfo& hero, const Ref<UBuilding>& building, std::function<void()> send) {
  // The lock is asked last, so a click that leads nowhere does not hold up the next one.
  if (!building || worksIn(hero, building) || !mayMove()) return;
  if (hero.buildingid() <= 0) return send();
  askPlayer("该角色正在其他建筑工作，要派遣吗", send, "角色工作中");
}

// Calls `send` before it returns or not at all; callers rely on this when they capture by
// reference.
void callBack(const HeroInfo& hero, std::function<void()> send) {
  if (hero.buildingid() > 0 && mayMove()) send();
}

void enterBuilding(int building, int hero) {
  HeroEnterBuildingReq request;
  request.set_buildingid(building);
  request.set_heroid(hero);
  move(hero, request);
}

void leaveBuilding(int building, int hero) {
  HeroLeaveBuildingReq request;
  request.set_buildingid(building);
  request.set_heroid(hero);
  move(hero, request);
}

void requestHeroDismiss(Shared<const HeroInfo> info) {
  HOTFIX(info);
  // The building comes from the hero himself, not from an open window.
  callBack(*info, [info] { leaveBuilding(info->buildingid(), info->id()); });
}

bool worksIn(const HeroInfo& hero, const Ref<UBuilding>& building) {
  // A resting hero has 0 or less here and works in no building.
  return building && hero.buildingid() > 0 && hero.buildingid() == building->id;
}

std::string workplaceOf(const HeroInfo& hero) {
  const Ref<UBuilding> building = UBuildingManager::building(hero.buildingid());
  const auto row = building ? building->row() : nullptr;
  return row ? std::string(row->F_name) : "";
}
