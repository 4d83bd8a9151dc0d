#include "activity/scoreSteps.h"

#include <algorithm>
#include <numeric>

#include "game/ActivityMsg.pb.h"
#include "net/msg.h"
#include "net/send.h"
#include "net/sendOnce.h"

void ScoreSteps::ask(int activity, const std::string& tag) {
  ScoreInfoReq request;
  request.set_activityid(activity);
  request.set_msghash(tag);
  Net::send(request);
}

bool ScoreSteps::claim(int activity, int score) {
  ScoreRewardReq request;
  request.set_activityid(activity);
  request.set_score(score);
  return Net::sendOnce(request, {MSG::ScoreRewardRes});
}

std::vector<ScoreReward> ScoreSteps::sorted(const ScoreInfoRes& info) {
  std::vector<ScoreReward> steps(info.rewards().begin(), info.rewards().end());
  std::ranges::stable_sort(steps, {}, &ScoreReward::score);
  return steps;
}

std::vector<float> ScoreSteps::ways(int score, const std::vector<ScoreReward>& steps) {
  std::vector<float> ways;
  int from = 0;
  for (const ScoreReward& step : steps) {
    const int to = step.score();
    ways.push_back(score >= to ? 1 : std::max(float(score - from) / float(to - from), 0.f));
    from = to;
  }
  return ways;
}

float ScoreSteps::filled(const std::vector<float>& ways) {
  return ways.empty() ? 0 : std::accumulate(ways.begin(), ways.end(), 0.f) / float(ways.size());
}
