// Presents for signing in and for time spent online. A day is one of the calendar here.
#include "welfare.h"

#include <algorithm>
#include <ctime>
#include <set>

#include "calendar.h"
#include "game/General.pb.h"
#include "game/Welfare.pb.h"
#include "items.h"
#include "lasting.h"
#include "tables.h"
#include "videos.h"

using namespace protocol;

namespace {

enum State { Claimed = 1, Ready, NotYet, Missed };
enum Group { Week = 11, Cumulative, Month };  // in the order of their sign types
enum Repay { None, Video, Items };
constexpr int days = 7, repairs = 3, videoModule = 81;
constexpr int boxes[] = {3, 5, 7};

const char* const boxRewards[] = {"1=5", "4=1", "1=20"};
const std::map<int, int> repairCost{{Bag::Jewel, 5}};

struct Signed {
  int64_t began = 0;  // the first of the seven days
  std::set<int> week;
  int count = 0;  // of the cumulative days
  int64_t counted = 0;
  std::set<int> opened;
  int64_t month = -1;
  int repaired = 0;
  std::set<int> ofMonth;
  int64_t greeted = 0;  // the last day on which the presents showed themselves
};
LASTS(Signed, began, week, count, counted, opened, month, repaired, ofMonth, greeted)

struct Today {
  std::tm date{};
  int64_t number, month;  // counted on

  explicit Today(int64_t millis) : number(dayOf(millis)), month(monthOf(millis)) {
    const std::time_t seconds = millis / 1000;
    localtime_r(&seconds, &date);
  }
  int daysOfMonth() const {
    std::tm last{.tm_mday = 0, .tm_mon = date.tm_mon + 1, .tm_year = date.tm_year};
    timegm(&last);
    return last.tm_mday;
  }
};

// What has run out begins anew.
Signed& signedBy(Player& player, const Today& today) {
  Signed& all = player.of<Signed>();
  const int64_t gone = today.number - all.began;
  if (gone >= days || gone < -1) all.began = today.number, all.week.clear();
  if (all.count == days && isAnother(today.number, all.counted) && all.opened.size() == std::size(boxes))
    all.count = 0, all.opened.clear();
  if (turnsTo(today.month, all.month)) all.ofMonth.clear(), all.repaired = 0;
  return all;
}

State stateOf(const std::set<int>& claimed, int day, int64_t present) {
  if (claimed.contains(day)) return Claimed;
  return day == present ? Ready : day < present ? Missed : NotYet;
}

State dayState(const Signed& all, int group, int day, const Today& today) {
  if (group == Week) return stateOf(all.week, day, today.number - all.began + 1);
  if (group == Month) return stateOf(all.ofMonth, day, today.date.tm_mday);
  if (day <= all.count) return Claimed;
  return day == all.count + 1 && isAnother(today.number, all.counted) ? Ready : NotYet;
}

State boxState(const Signed& all, int box) {
  return all.opened.contains(box) ? Claimed : all.count >= box ? Ready : NotYet;
}

// Every seventh day of a month brings twice as much.
int ratio(int group, int day) {
  return group == Month && day % days == 0 ? 2 : 1;
}

// Each group has seven, which a month gives in turn.
std::map<int, int> rewardOf(int group, int day) {
  std::map<int, int> reward;
  for (const auto& row : Tables::rows("t_sgin_base_reward"))
    if (row["f_group_id"] == group && row["f_index"] == (day - 1) % days + 1)
      reward = costOf(row["f_reward"]);
  return reward;
}

void add(google::protobuf::RepeatedPtrField<Item>& list, const std::map<int, int>& items) {
  for (const auto& [id, count] : items) {
    Item& item = *list.Add();
    item.set_itemid(id);
    item.set_num(count);
  }
}

int daysOf(int group, const Today& today) {
  return group == Month ? today.daysOfMonth() : group == Week || group == Cumulative ? days : 0;
}

void receive(Player& player, const std::map<int, int>& items, Reply& reply) {
  give(player, items, reply);
  show(reply, 1, items);
}

void describe(Player& player, int group, const Today& today, SginGroupListRes& answer) {
  const Signed& all = signedBy(player, today);
  answer.set_signgroup(group);
  for (int day = 1; day <= daysOf(group, today); ++day) {
    SignInfo& info = *answer.add_signbasereward();
    info.set_num(day);
    info.set_state(dayState(all, group, day, today));
    info.set_rewardredio(ratio(group, day));
    add(*info.mutable_reward(), rewardOf(group, day));
  }
  if (group == Cumulative) {
    answer.set_signsource(all.count);
    for (const int& box : boxes) {
      SignInfo& info = *answer.add_signsourcereward();
      info.set_num(box);
      info.set_state(boxState(all, box));
      add(*info.mutable_reward(), costOf(boxRewards[&box - boxes]));
    }
  }
  if (group != Month) return;
  answer.set_title(std::to_string(today.date.tm_mon + 1) + "月签到");
  RepairSign& repair = *answer.mutable_repairsign();
  add(*repair.mutable_cost(), repairCost);
  repair.set_numuse(all.repaired);
  repair.set_numall(repairs);
}

const bool lists = on<SginGroupListReq>([](Player& player, const SginGroupListReq& request, Reply& reply) {
  describe(player, request.signgroup(), Today(reply.server.millis()), reply.send<SginGroupListRes>());
});

// Whether some group has a day to claim.
void tellBadge(Player& player, const Today& today, Reply& reply) {
  constexpr int ofWelfare = 5, signsIn = 1;
  const Signed& all = signedBy(player, today);
  RedPointInfo& badge = *reply.push<RedPointRes>().add_infos();
  badge.set_type(ofWelfare);
  badge.set_id(signsIn);
  badge.set_show(dayState(all, Week, int(today.number - all.began) + 1, today) == Ready ||
                 (all.count < days && dayState(all, Cumulative, all.count + 1, today) == Ready) ||
                 dayState(all, Month, today.date.tm_mday, today) == Ready);
}

// Whether a missed day may be made up for; takes what that costs.
bool repays(Player& player, Signed& all, const SginBaseRewardReq& request, Reply& reply) {
  if (request.signgroup() == Week) return request.repaytype() == Video && useVideo(player, videoModule);
  if (request.repaytype() != Items || all.repaired >= repairs || !charge(player, repairCost, reply))
    return false;
  ++all.repaired;
  return true;
}

const bool claims = on<SginBaseRewardReq>([](Player& player, const SginBaseRewardReq& request, Reply& reply) {
  const Today today(reply.server.millis());
  Signed& all = signedBy(player, today);
  const int group = request.signgroup(), day = request.signnum();
  if (day < 1 || day > daysOf(group, today)) return;
  const State state = dayState(all, group, day, today);
  if (state != Ready && !(state == Missed && repays(player, all, request, reply)))
    return describe(player, group, today, reply.push<SginGroupListRes>());  // it may be another day by now
  if (group == Week) all.week.insert(day);
  if (group == Month) all.ofMonth.insert(day);
  if (group == Cumulative) all.count = day, all.counted = today.number;
  auto reward = rewardOf(group, day);
  for (auto& [item, count] : reward) count *= ratio(group, day);
  receive(player, reward, reply);
  tellBadge(player, today, reply);
});

const bool opens =
    on<SginSourceRewardReq>([](Player& player, const SginSourceRewardReq& request, Reply& reply) {
      Signed& all = signedBy(player, Today(reply.server.millis()));
      const auto* box = std::ranges::find(boxes, request.signnum());
      if (request.signgroup() != Cumulative || box == std::end(boxes) || boxState(all, *box) != Ready) return;
      all.opened.insert(*box);
      receive(player, costOf(boxRewards[box - boxes]), reply);
    });

struct Greeting {
  bool on = false;
};

// --- Time online ---

struct Online {
  int64_t day = 0, heard = 0, spent = 0;  // ms
  std::set<int> received;
};
LASTS(Online, day, spent, received)

constexpr struct {
  int seconds;
  const char* reward;
} steps[] = {
    {60, "2=200;1001=10"}, {300, "1=3;2=300"}, {900, "4=1"}, {1800, "1=8;2=800"}, {7200, "1=20;24102=2"}};

void describe(const Online& online, int index, OnlineRewardDTO& out) {
  const auto& step = steps[index - 1];
  out.set_index(index);
  out.set_score(step.seconds);
  out.set_state(online.received.contains(index)                ? Claimed
                : online.spent >= int64_t(step.seconds) * 1000 ? Ready
                                                               : NotYet);
  add(*out.mutable_reward(), costOf(step.reward));
}

const bool shows =
    on<OnlineRewardBaseShowReq>([](Player& player, const OnlineRewardBaseShowReq& request, Reply& reply) {
      stayOnline(player, reply.server.millis());
      const Online& online = player.of<Online>();
      auto& answer = reply.send<OnlineRewardBaseShowRes>();
      answer.set_activityid(request.activityid());
      answer.set_onelinetime(int(online.spent / 1000));
      for (int index = 1; index <= int(std::size(steps)); ++index)
        describe(online, index, *answer.add_reward());
    });

const bool pays =
    on<OnlineRewardReceiveReq>([](Player& player, const OnlineRewardReceiveReq& request, Reply& reply) {
      stayOnline(player, reply.server.millis());
      Online& online = player.of<Online>();
      const int index = request.index();
      if (index < 1 || index > int(std::size(steps))) return;
      auto& answer = reply.send<OnlineRewardReceiveRes>();
      answer.set_activityid(request.activityid());
      describe(online, index, *answer.mutable_reward());
      if (answer.reward().state() != Ready) return;
      online.received.insert(index);
      answer.mutable_reward()->set_state(Claimed);
      receive(player, costOf(steps[index - 1].reward), reply);
    });

}  // namespace

void tellSignGroups(Player& player, Reply& reply) {
  auto& all = reply.push<SginTypeListRes>();
  for (int type = 1; type <= 3; ++type) {
    SignTypeInfo& info = *all.add_signtypes();
    info.set_signtype(type);
    info.set_signgroup(Week + type - 1);
  }
  tellBadge(player, Today(reply.server.millis()), reply);
}

void tellPresents(Player& player, Reply& reply) {
  const Today today(reply.server.millis());
  if (reply.server.of<Greeting>().on && turnsTo(today.number, player.of<Signed>().greeted))
    describe(player, Month, today, reply.push<SginGroupListRes>());
}

void greetWithPresents(Server& server) {
  server.of<Greeting>().on = true;
}

// Clients are heard every few seconds; a longer silence was no time online.
void stayOnline(Player& player, int64_t now) {
  constexpr int64_t silence = 10'000;
  Online& online = player.of<Online>();
  if (newDay(online.day, now)) online.spent = 0, online.received.clear();
  const int64_t gap = now - std::exchange(online.heard, now);
  if (gap > 0 && gap < silence) online.spent += gap;  // a clock may have been put back
}
