/*
 * Adds up a task's rewards by item, starting afresh with each Init: 10 and 20 of one item become
 * 30.
 */
#include "spare/RewardMsgManager.h"

#include "engine/hotfix.h"
#include "game/Task.pb.h"
#include "net/messageValue.h"

MEMBERS(RewardMsgManager, Component, rewardlist, Init)

void RewardMsgManager::Init(const TaskInfo& data) {
  HOTFIX(this, data);
  constexpr int activity = 14;  // counted elsewhere
  rewardlist.clear();
  for (const auto& reward : data.rewards())
    if (reward.itemid() != activity) rewardlist[reward.itemid()] += int(reward.num());
}
