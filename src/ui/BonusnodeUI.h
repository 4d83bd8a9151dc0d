#pragma once

#include "core/orderedMap.h"
#include "ui/PopUpWindow.h"

// A list of rewards, which stands over an icon while it is held.
class BonusnodeUI : public PopUpWindow {
 public:
  void RewardShow(OrderedMap<int, int> RewardGroup);  // items and how many
  void ResetPos(Ref<SceneObject> pos, float Offset);  // so far above it

  static void members(Class&);

 private:
  Bound<SceneObject> board, cells;
};
