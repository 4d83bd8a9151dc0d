// The bar over the daily tasks: the score of the day, and rewards at its steps.
#include "task/TaskManager.h"

#include "activity/scoreSteps.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "game/ActivityMsg.pb.h"
#include "net/messageValue.h"
#include "task/TaskBonusPoint.h"
#include "ui/itemCell.h"

// This object's number goes out as text with the request. updateScoreInfo compares msghash with
// the same number, so the two must keep being built alike.
void TaskManager::RequestScoreInfo() {
  HOTFIX(this);
  constexpr int dailyScore = 5;
  ScoreSteps::ask(dailyScore, std::to_string(object().number()));
}

void TaskManager::updateScoreInfo(Shared<const ScoreInfoRes> res) {
  HOTFIX(this, res);
  // By the time a reply comes, the player may have changed the tab; without this test the bar
  // would appear over the wrong list.
  if (res->msghash() != std::to_string(object().number()) || !bonusProcNode || menutype != daily) return;
  const std::vector<ScoreReward> steps = ScoreSteps::sorted(*res);
  bonusProcNode->setActive(true);
  for (int i = 0; i < int(steps.size()); ++i)
    cellAt(*bonusContent, i, *reward).get<TaskBonusPoint>()->init(i, steps[size_t(i)]);
  // Ends the row after the steps just filled, so cells of a longer earlier reply don't remain.
  endCells(*bonusContent, int(steps.size()));
  stepList = ScoreSteps::ways(res->scorehas(), steps);
  scoreProgress->fillAmount = ScoreSteps::filled(stepList);
}
