// The bars on which players collect points, with a reward at each step.
#include "scores.h"

#include <set>

#include "activities.h"
#include "calendar.h"
#include "game/ActivityMsg.pb.h"
#include "game/General.pb.h"
#include "items.h"
#include "lasting.h"
#include "mail.h"

using namespace protocol;

namespace {

struct Bar {
  bool daily;                               // begins anew every day; else with each festival
  std::map<int, std::map<int, int>> steps;  // score to its reward
  bool paysItself = false;                  // nobody has to claim
};
std::map<int, Bar>& bars() {
  static std::map<int, Bar> all{
      {1, {false, {{10, {{2, 500}}}, {30, {{8012, 2}, {1, 5}}}, {60, {{1, 20}, {8201, 1}}}}}},
      {5, {true, {{20, {{2, 200}}}, {40, {{5001, 2}}}, {60, {{1, 5}}}, {80, {{5003, 2}}}, {100, {{1, 10}}}}}},
  };
  return all;
}

struct Score {
  int points = 0;
  std::set<int> claimed;
  int64_t day = -1;  // on which they began
};
LASTS(Score, points, claimed, day)
struct Scores {
  std::map<int, Score> of;  // by activity
};
LASTS(Scores, of)

enum State { Ahead = 0, Ready = 1, Claimed = 2 };

State stateOf(const Score& score, int step) {
  return score.claimed.contains(step) ? Claimed : score.points >= step ? Ready : Ahead;
}

std::map<int, int> unclaimed(const Score& score, const Bar& bar) {
  std::map<int, int> rewards;
  for (const auto& [step, reward] : bar.steps)
    if (stateOf(score, step) == Ready)
      for (const auto& [item, count] : reward) rewards[item] += count;
  return rewards;
}

Score& scoreOf(Player& player, int activity, const Reply& reply) {
  constexpr int64_t unknown = 0, aDay = 86400000;  // unknown in older towns
  Score& score = player.of<Scores>().of[activity];
  const Bar& bar = bars().at(activity);
  const int64_t now = reply.server.millis(), day = bar.daily ? dayOf(now) : openingOf(now).from / aDay;
  if (score.day == unknown) score.day = day;
  if (bar.daily ? !isAnother(day, score.day) : !isOver(score.day * aDay, now)) return score;
  if (!bar.daily) keepForLetter(player, activity, unclaimed(score, bar));
  return score = {0, {}, day};
}

void tellBadge(Player& player, int activity, Reply& reply) {
  constexpr int ofScores = 6;
  const Score& score = scoreOf(player, activity, reply);
  RedPointInfo& badge = *reply.push<RedPointRes>().add_infos();
  badge.set_type(ofScores);
  badge.set_id(activity);
  for (const auto& [step, reward] : bars().at(activity).steps)
    if (stateOf(score, step) == Ready) badge.set_show(true);
}

const bool shows = on<ScoreInfoReq>([](Player& player, const ScoreInfoReq& request, Reply& reply) {
  const auto bar = bars().find(request.activityid());
  if (bar == bars().end()) return;
  const Score& score = scoreOf(player, bar->first, reply);
  auto& answer = reply.send<ScoreInfoRes>();
  answer.set_activityid(bar->first);
  answer.set_msghash(request.msghash());
  answer.set_scorehas(score.points);
  for (const auto& [step, reward] : bar->second.steps) {
    ScoreReward& out = *answer.add_rewards();
    out.set_score(step);
    out.set_state(stateOf(score, step));
    for (const auto& [id, number] : reward) {
      Item& item = *out.add_rewards();
      item.set_itemid(id);
      item.set_num(number);
    }
  }
});

const bool pays = on<ScoreRewardReq>([](Player& player, const ScoreRewardReq& request, Reply& reply) {
  const auto bar = bars().find(request.activityid());
  if (bar == bars().end() || !bar->second.steps.contains(request.score())) return;
  Score& score = scoreOf(player, bar->first, reply);
  const bool ready = stateOf(score, request.score()) == Ready;
  if (ready) score.claimed.insert(request.score());
  auto& answer = reply.send<ScoreRewardRes>();
  answer.set_activityid(bar->first);
  answer.set_score(request.score());
  answer.set_state(stateOf(score, request.score()));
  answer.set_msghash(request.msghash());
  if (!ready) return;
  const std::map<int, int>& reward = bar->second.steps.at(request.score());
  give(player, reward, reply);
  show(reply, 1, reward);
  tellBadge(player, bar->first, reply);
});

}  // namespace

void tellScores(Player& player, Reply& reply) {
  for (const auto& [activity, bar] : bars())
    if (!bar.paysItself) tellBadge(player, activity, reply);
}

void addScore(Player& player, int activity, int points, Reply& reply) {
  Score& score = scoreOf(player, activity, reply);
  score.points += points;
  const Bar& bar = bars().at(activity);
  for (const auto& [step, reward] : bar.steps) {
    if (!bar.paysItself || stateOf(score, step) != Ready) continue;
    score.claimed.insert(step);
    give(player, reward, reply);
    show(reply, 1, reward);
  }
  tellBadge(player, activity, reply);
}

bool addBar(int activity, std::map<int, std::map<int, int>> steps) {
  return bars().emplace(activity, Bar{true, std::move(steps), true}).second;
}
