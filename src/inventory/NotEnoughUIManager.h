#pragma once

#include "core/orderedMap.h"
#include "engine/component.h"

// Collects what a feature lacks for something, and opens the window in which it can be bought. It stands on
// the feature's own panel.
class NotEnoughUIManager : public Component {
 public:
  OrderedMap<int, int> GetRewardGroup;  // item to how many are missing

  void AddRewards(int ItemId, int num);
  void ClearRewards();
  void ShowUI(std::string pretype);  // who asks, see NotEnoughUI

  static void members(Class&);
};
