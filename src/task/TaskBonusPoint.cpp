#include "task/TaskBonusPoint.h"

#include "core/AssetsManager.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "task/Guide.h"

MEMBERS(TaskBonusPoint, Component, init, itemId, itemNum, itemIcon, button, select, shadow, completed)

void TaskBonusPoint::init(int index, const ScoreReward& score) {
  HOTFIX(this, index, score);
  enum { ahead = 0, ready = 1, claimed = 2 };
  object().setActive(true);
  for (const Item& item : score.rewards()) {
    itemId = item.itemid();
    itemNum->setText(std::to_string(item.num()));
    itemIcon->sprite = AssetsManager::LoadItemIcon(itemId);
  }
  shadow->setActive(score.state() == ahead);
  select->setActive(score.state() == ready);
  completed->setActive(score.state() == claimed);
  button->click.clear();
  if (score.state() == ready) button->click.add(mine([this, step = score.score()] { claim(step); }));
}

void TaskBonusPoint::claim(int score) {
  constexpr int dailyScore = 5, dailyGuide = 6, claims = 9, whole = 99;
  ScoreRewardReq request;
  request.set_activityid(dailyScore);
  request.set_score(score);
  Net::send(MSG::ScoreRewardReq, request);
  Guide::did(Act::ClaimedScore);
}
