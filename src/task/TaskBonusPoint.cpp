/*
 * Shows one step of the daily score's bar with its reward and mark, and sends the claim when a
 * ready step is tapped. A tap reaches claim with the score kept from init, so init has to run
 * again once the state has changed.
 */
#include "task/TaskBonusPoint.h"

#include "activity/scoreSteps.h"
#include "core/AssetsManager.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "net/messageValue.h"
#include "task/Guide.h"

MEMBERS(TaskBonusPoint, Component, init, itemId, itemNum, itemIcon, button, select, shadow, completed)

void TaskBonusPoint::init(int index, const ScoreReward& score) {
  HOTFIX(this, index, score);
  object().setActive(true);
  for (const Item& item : score.rewards()) {
    itemId = item.itemid();
    itemNum->setText(std::to_string(item.num()));
    itemIcon->sprite = AssetsManager::LoadItemIcon(itemId);
  }
  shadow->setActive(score.state() == ScoreSteps::Ahead);
  select->setActive(score.state() == ScoreSteps::Ready);
  completed->setActive(score.state() == ScoreSteps::Claimed);
  // Calls of init would otherwise pile up handlers, and a step already claimed would keep its old
  // one.
  button->click.clear();
  if (score.state() == ScoreSteps::Ready)
    button->click.add(mine([this, step = score.score()] { claim(step); }));
}

void TaskBonusPoint::claim(int score) {
  constexpr int dailyScore = 5;
  if (ScoreSteps::claim(dailyScore, score)) Guide::did(Act::ClaimedScore);
}
