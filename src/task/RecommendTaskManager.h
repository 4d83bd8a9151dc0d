#pragma once

#include "ui/BaseWindow.h"

// The recommended tasks. There is no such window yet.
class RecommendTaskManager : public BaseWindow {
 public:
  static Ref<RecommendTaskManager> instance;
  int canRewardNum = 0;  // rewards that the player can still take today
};
inline Ref<RecommendTaskManager> RecommendTaskManager::instance;
