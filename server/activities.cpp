// Activities: all of the table are open, month by month.
#include "activities.h"

#include <algorithm>
#include <map>

#include "buffs.h"
#include "calendar.h"
#include "game.h"
#include "game/ActivityMsg.pb.h"
#include "mail.h"
#include "nodes.h"
#include "notices.h"
#include "passes.h"
#include "scores.h"
#include "tables.h"
#include "welfare.h"

using namespace protocol;

namespace {

enum State { Unlisted = 0, Announced = 2, Running = 3 };
constexpr int lastType = 5;  // the models up to here are types of their own, but for the market

// Activities that stand otherwise for a while.
struct Exceptions {
  struct One {
    int state = Running;
    int64_t until = 0;
  };
  std::map<int, One> activities;
};

const bool lists = on<ActivityInfosReq>([](Player& player, const ActivityInfosReq& request, Reply& reply) {
  auto& list = reply.send<ActivityInfosRes>();
  list.set_msghash(request.msghash());
  const auto& wanted = request.activityid();
  const int64_t now = reply.server.millis();
  const Opening month = openingOf(now), day{beginOf(dayOf(now)), endOfDay(now)};
  const auto& exceptions = reply.server.of<Exceptions>().activities;
  for (const auto& row : Tables::rows("t_activity")) {
    const int id = row["id"], model = row.value("f_model_id", 0);
    if (!wanted.empty() && std::ranges::find(wanted, id) == wanted.end()) continue;
    constexpr int market = 4, timeOnline = 201;
    const Opening& opening =
        id == timeOnline ? day : month;  // it tells all time zones when the day ends here
    const auto found = exceptions.find(id);
    constexpr int early = 1000;  // the client counts in whole seconds
    const bool apart = found != exceptions.end() && found->second.until > now + early;
    const int state = apart ? found->second.state : Running;
    if (state == Unlisted) continue;
    ActivityInfo& info = *list.add_infos();
    info.set_activityid(id);
    info.set_name(row.value("f_name", ""));
    info.set_opentime(state == Announced ? found->second.until : opening.from);
    info.set_endtime(apart && state != Announced ? found->second.until : opening.to);
    info.set_activitystate(state);
    info.set_uiid(pageOf(id));
    info.set_activitytype(id == levelPass ? 4 : model <= lastType && model != market ? model : 0);
  }
  if (!wanted.empty()) return;
  // Who asks for all has just arrived, or something has turned while he was here.
  tellSignGroups(player, reply);
  tellAnnualPass(player, reply);
  tellNoticeBadge(player, reply);
  tellMailBadge(player, reply);
  tellScores(player, reply);
  tellBuffs(player, reply);
});

}  // namespace

void setActivity(Server& server, int id, int state, int seconds) {
  server.of<Exceptions>().activities[id] = {state, server.millis() + int64_t(seconds) * 1000};
}

Opening openingOf(int64_t now, int ahead) {
  constexpr int64_t month = int64_t(30) * 24 * 60 * 60 * 1000;
  const int64_t from = (now / month + ahead) * month;
  return {from, from + month};
}

bool isOver(int64_t begun, int64_t now) {
  const Opening present = openingOf(now);
  return begun < present.from || begun > present.to;
}

std::string nameOfActivity(int id) {
  const auto& row = Tables::row("t_activity", id);
  return row.is_null() ? nameOfNode(id) : row.value("f_name", "");
}
