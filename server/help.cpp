// Visitors help: what is being built or grows in a friend's town gets ready sooner.
#include "calendar.h"
#include "game/BuildingMsg.pb.h"
#include "guests.h"
#include "items.h"
#include "lasting.h"
#include "production.h"
#include "town.h"

using namespace protocol;

namespace {

constexpr int givenADay = 10, receivedADay = 20;
constexpr float timeSaved = 0.2f;  // of what is left
const std::map<int, int> thanks{{Bag::Coin, 10}, {Bag::Experience, 2}};

struct Helps {
  int64_t day = 0;
  int given = 0, received = 0;
};
LASTS(Helps, day, given, received)

// Every day anew, for each building too.
Helps& today(Player& player, int64_t now) {
  Helps& helps = player.of<Helps>();
  if (!newDay(helps.day, now)) return helps;
  for (auto& [id, building] : player.of<Standing>().buildings) building.helps = Standing::Building{}.helps;
  return helps = {helps.day};
}

void describe(Player& visitor, Player& host, HelpBaseRes& out, int64_t now) {
  out.set_otherid(host.id);
  out.set_helpnum(givenADay - today(visitor, now).given);
  out.set_behelpnum(receivedADay - today(host, now).received);
}

const bool counts = on<HelpBaseReq>([](Player& player, const HelpBaseReq& request, Reply& reply) {
  if (Player* host = resident(reply.server, request.otherid()))
    describe(player, *host, reply.send<HelpBaseRes>(), reply.server.millis());
});

// The building's news, for the visitor, the owner and all who are there.
void tell(Player& host, int id, const Standing::Building& building, Reply& reply) {
  if (building.state == Standing::Working) {
    auto& news = reply.push<BuildingInfosRes>();
    news.set_playerid(host.id);
    describe(id, building, reply.server.millis(), *news.add_datas());
  } else {
    tellProduction(host, id, reply);
  }
  const auto& news = *reply.pushes.back();
  reply.server.game().push(host, news);
  tellGuests(host, news, reply.server);
}

const bool helps = on<HelpBuildReq>([](Player& player, const HelpBuildReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  const int id = request.buildid();
  Player* const other = resident(reply.server, request.otherid());
  if (!other || other == &player) return;
  Player& host = *other;
  auto& buildings = host.of<Standing>().buildings;
  const auto found = buildings.find(id);
  if (found == buildings.end()) return;

  Standing::Building& building = found->second;
  const bool may = today(player, now).given < givenADay && today(host, now).received < receivedADay;
  auto& answer = reply.send<HelpBuildRes>();
  answer.set_buildid(id);
  answer.set_canusehelpnum(building.helpsLeft(now));  // a field may be sown again
  if (!may || building.helps < 1)                     // others have been quicker
    return describe(player, host, reply.push<HelpBaseRes>(), now);
  if (building.state == Standing::Working && building.end > now)
    building.end -= int64_t(float(building.end - now) * timeSaved);
  else if (!growFaster(host, id, timeSaved, now))
    return;  // it has got ready meanwhile, and needs none
  --building.helps;
  ++today(player, now).given;
  ++today(host, now).received;

  answer.set_canusehelpnum(building.helps);
  tellGuests(host, answer, reply.server);  // before anybody has a reward for it
  for (const auto& [item, count] : thanks) {
    Item& reward = *answer.add_reward();
    reward.set_itemid(item);
    reward.set_num(count);
  }
  give(player, thanks, reply);
  tell(host, id, building, reply);
  describe(player, host, reply.push<HelpBaseRes>(), now);
});

}  // namespace

void renewHelps(Player& host, int64_t now) {
  today(host, now);
}
