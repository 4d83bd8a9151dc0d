#pragma once

#include "core/orderedMap.h"
#include "engine/object.h"

// An icon that shows the rewards behind it while it is held.
class BonusnodeUIManager : public Component {
 public:
  OrderedMap<int, int> GetRewardGroup;  // items and how many
  float Offest = 190;                   // how far above the icon they stand

  void AddRewards(int ItemId, int num);
  void ClearRewards();
  void ShowUI(Ref<SceneObject> pos);
  void CloseUI();

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void hidden() override;
  static void members(Class&);
};
