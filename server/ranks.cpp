// The rankings of activities: all players who have enough points, and the mayors of many other towns, who
// gather theirs day by day.
#include "ranks.h"

#include <algorithm>
#include <set>

#include "activities.h"
#include "game/ActivityMsg.pb.h"
#include "lasting.h"
#include "mail.h"
#include "player.h"
#include "tables.h"
#include "town.h"

using namespace protocol;

namespace {

// The points needed to be listed at all, and the length of the list.
constexpr int least = 20, shown = 50;

struct Tally {
  std::map<int64_t, int> points;  // by the opening's beginning
  // Openings that have been dealt with, whether or not they brought a reward.
  std::set<int64_t> paid;
  // Looks without adding an entry, so asking for an opening leaves the tally unchanged.
  int of(int64_t opening) const {
    const auto found = points.find(opening);
    return found == points.end() ? 0 : found->second;
  }
};
LASTS(Tally, points, paid)
struct Ranked {
  std::map<int, Tally> activities;
};
LASTS(Ranked, activities)
struct Competition {
  // Everyone who has ever gained points in any activity. ranking() sorts out those with too few in
  // the opening it is asked for.
  std::set<int> players;
};
LASTS(Competition, players)

struct Band {
  int from, to;
  std::map<int, int> reward;
};
// Both ends count. The bands follow each other without gaps up to rank 50, the length of the list,
// so each listed rank has a reward.
const Band bands[] = {{1, 3, {{1, 80}, {2, 8000}, {8201, 3}}},
                      {4, 10, {{1, 30}, {2, 3000}, {8012, 3}}},
                      {11, 20, {{1, 15}, {2, 1500}}},
                      {21, 50, {{1, 5}, {2, 500}}}};

struct Competitor {
  PlayerMsg player;
  int points = 0;
};

// The other mayors are always the same, and of different zeal. `part` is how much of the opening has passed.
std::vector<Competitor> otherTowns(float part) {
  constexpr int first = 9101, most = 620, next = 88;  // each has so many hundredths of the one before
  std::vector<Competitor> towns;
  // Falls from town to town: 620, 545.6, about 480. Half way through the opening these give 310,
  // 270 and 240 points, rounded down to tens.
  float zeal = most;
  const auto& names = Tables::rows("t_name");
  for (size_t i = 0; i < names.size(); ++i) {
    const int number = int(i);
    // The second name comes from seven rows further on, starting over at the end of the table.
    const auto &name = names[i], &other = names[(i + 7) % names.size()];
    Competitor& town = towns.emplace_back();
    town.player.set_playerid(first + number);
    town.player.set_name(name.value("FirstName", "") + other.value("SecondName", ""));
    town.player.set_level(34 - number + number * 7 % 5);
    town.player.set_head(1 + number * 3 % 10);
    town.points = int(zeal * part) / 10 * 10;
    zeal *= next / 100.f;
  }
  return towns;
}

int pointsOf(Player& player, int activity, int64_t opening) {
  const auto& activities = player.of<Ranked>().activities;
  const auto tally = activities.find(activity);
  return tally == activities.end() ? 0 : tally->second.of(opening);
}

std::vector<Competitor> ranking(Server& server, int activity, int64_t opening, float part) {
  std::vector<Competitor> all = otherTowns(part);
  for (const int id : server.of<Competition>().players) {
    Player& player = server.player(id);
    Competitor& one = all.emplace_back();
    describe(player, one.player);
    one.points = pointsOf(player, activity, opening);
  }
  // Dropped before the sorting and cutting, so the list can be shorter than 50.
  std::erase_if(all, [](const Competitor& one) { return one.points < least; });
  // Being stable, it keeps the order of equals: other towns come before players, and players are
  // in the order of their ids.
  std::ranges::stable_sort(all, std::greater(), &Competitor::points);
  if (all.size() > shown) all.resize(shown);
  return all;
}

const Band* bandOf(int rank) {
  const auto band =
      std::ranges::find_if(bands, [rank](const Band& b) { return rank >= b.from && rank <= b.to; });
  return band == std::end(bands) ? nullptr : band;
}

void describe(const Band& band, ScoreRankReward& out) {
  out.set_rankmin(band.from);
  out.set_rankmax(band.to);
  for (const auto& [id, number] : band.reward) {
    Item& item = *out.add_rewards();
    item.set_itemid(id);
    item.set_num(number);
  }
}

void reward(Player& player, int activity, int64_t opening, Reply& reply) {
  constexpr int64_t aWeek = int64_t(7) * 86400000;
  // A part of 1, because the opening is over and the other towns have all their points.
  const auto all = ranking(reply.server, activity, opening, 1);
  const auto own =
      std::ranges::find(all, player.id, [](const Competitor& one) { return one.player.playerid(); });
  // Means something just if the player was found. With fewer than 20 points, or behind the
  // fiftieth, there is no band and no letter.
  const int rank = int(own - all.begin()) + 1;
  const Band* band = own == all.end() ? nullptr : bandOf(rank);
  if (!band) return;
  sendLetter(player,
             {.title = nameOfActivity(activity),
              .text = "活动结束啦，你获得了第" + std::to_string(rank) + "名。这是你的奖励，请收好！",
              .rewards = band->reward,
              .expires = reply.server.millis() + aWeek},
             reply);
}

const bool ranks = on<ScoreRankReq>([](Player& player, const ScoreRankReq& request, Reply& reply) {
  auto& answer = reply.send<ScoreRankRes>();
  tellRanking(player, request.activityid(), answer, reply.server);
  answer.set_msghash(request.msghash());
});

const bool promises = on<ScoreRankRewardReq>([](Player&, const ScoreRankRewardReq& request, Reply& reply) {
  auto& answer = reply.send<ScoreRankRewardRes>();
  answer.set_activityid(request.activityid());
  answer.set_msghash(request.msghash());
  // The same for each activity; the id is just sent back.
  for (const Band& band : bands) describe(band, *answer.add_rewards());
});

}  // namespace

void addToRanking(Player& player, int activity, int points, Server& server) {
  // Points are kept under the opening in which they were gained. With a new opening they start
  // from 0, while the old ones stay for rewardRanks().
  player.of<Ranked>().activities[activity].points[openingOf(server.millis()).from] += points;
  server.of<Competition>().players.insert(player.id);
}

void tellRanking(Player& player, int activity, ScoreRankRes& out, Server& server) {
  const int64_t now = server.millis();
  const Opening opening = openingOf(now);
  // Half way through the opening this is 0.5, so the other towns' points grow along with the
  // players'.
  const float part = float(now - opening.from) / float(opening.to - opening.from);
  out.set_activityid(activity);
  out.set_rankmaxnum(shown);
  out.set_rankneedminscore(least);
  out.set_ownscore(pointsOf(player, activity, opening.from));
  for (const Competitor& one : ranking(server, activity, opening.from, part)) {
    ScoreRankInfo& info = *out.add_infos();
    *info.mutable_player() = one.player;
    // The list is sorted, so its size after adding is the rank.
    info.set_rank(out.infos_size());
    info.set_num(one.points);
  }
  for (const Band& band : bands) describe(band, *out.add_rewards());
}

// Comes with each keep-alive, so past openings are settled once the player is there again. The
// running one fails the first test and is not marked as paid. For a past one the insertion
// succeeds just once, which keeps a second letter from being sent.
void rewardRanks(Player& player, Reply& reply) {
  const int64_t current = openingOf(reply.server.millis()).from;
  for (auto& [activity, tally] : player.of<Ranked>().activities)
    for (const auto& [opening, points] : tally.points)
      if (opening < current && tally.paid.insert(opening).second) reward(player, activity, opening, reply);
}
