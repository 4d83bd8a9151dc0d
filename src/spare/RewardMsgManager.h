#pragma once

#include "core/orderedMap.h"
#include "engine/component.h"
#include "game/Task.names.h"

// The rewards of a task, each item once; scripts read them.
class RewardMsgManager : public Component {
 public:
  OrderedMap<int, int> rewardlist;

  void Init(const TaskInfo& data);

  static void members(Class&);
};
