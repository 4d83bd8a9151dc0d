// The bar over the daily tasks: the score of the day, and rewards at its steps.
#include "task/TaskManager.h"

#include <algorithm>
#include <numeric>

#include "engine/hotfix.h"
#include "engine/image.h"
#include "game/ActivityMsg.pb.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "task/TaskBonusPoint.h"

void TaskManager::RequestScoreInfo() {
  HOTFIX(this);
  constexpr int dailyScore = 5;
  ScoreInfoReq request;
  request.set_activityid(dailyScore);
  request.set_msghash(std::to_string(object().number()));
  Net::send(MSG::ScoreInfoReq, request);
}

// Each step has an equal part of the bar, however far apart their scores are.
void TaskManager::updateScoreInfo(std::shared_ptr<const ScoreInfoRes> res) {
  HOTFIX(this, res);
  if (res->msghash() != std::to_string(object().number()) || !bonusProcNode || menutype != daily) return;
  std::vector<ScoreReward> steps(res->rewards().begin(), res->rewards().end());
  std::ranges::sort(steps, {}, &ScoreReward::score);
  bonusProcNode->setActive(true);
  for (const Ref<SceneObject>& point : bonusContent->children()) point->setActive(false);
  stepList.clear();
  int before = 0;
  for (int i = 0; i < int(steps.size()); ++i) {
    SceneObject& point =
        i < bonusContent->childCount() ? bonusContent->child(i) : copy(*reward, &*bonusContent);
    point.get<TaskBonusPoint>()->init(i, steps[size_t(i)]);
    const int to = steps[size_t(i)].score();
    stepList.push_back(
        res->scorehas() >= to ? 1 : std::max(float(res->scorehas() - before) / float(to - before), 0.f));
    before = to;
  }
  scoreProgress->fillAmount =
      stepList.empty() ? 0 : std::accumulate(stepList.begin(), stepList.end(), 0.f) / float(stepList.size());
}
