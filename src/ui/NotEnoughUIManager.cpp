/*
 * Sums up items by id and hands the sums to the main screen's pop-up for missing goods. ShowUI
 * doesn't empty them, so ClearRewards has to come before an unrelated collection.
 */
#include "ui/NotEnoughUIManager.h"

#include "building/UBuilding.h"
#include "engine/hotfix.h"
#include "main/MainButtonUi.h"

MEMBERS(NotEnoughUIManager, Component, GetRewardGroup, AddRewards, ClearRewards, ShowUI)

void NotEnoughUIManager::AddRewards(int ItemId, int num) {
  HOTFIX(this, ItemId, num);
  // Amounts of one item add up: 3 and then 4 give 7.
  GetRewardGroup[ItemId] += num;
}

void NotEnoughUIManager::ClearRewards() {
  HOTFIX(this);
  GetRewardGroup.clear();
}

void NotEnoughUIManager::ShowUI(std::string pretype) {
  HOTFIX(this, pretype);
  // Without a main screen nothing opens.
  if (const Ref<MainButtonUi> main = MainButtonUi::_instance)
    main->OpenGoodsNotEnoughPopUI(GetRewardGroup, int(GetRewardGroup.size()), pretype, {},
                                  WindowType::GoodsNotEnoughPop);
}
