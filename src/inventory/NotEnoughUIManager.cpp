#include "inventory/NotEnoughUIManager.h"

#include "building/UBuilding.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "inventory/NotEnoughUI.h"
#include "main/MainButtonUi.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/WindowManager.h"

MEMBERS(NotEnoughUIManager, Component, GetRewardGroup, AddRewards, ClearRewards, ShowUI)

void NotEnoughUIManager::AddRewards(int ItemId, int num) {
  HOTFIX(this, ItemId, num);
  GetRewardGroup[ItemId] += num;
}

void NotEnoughUIManager::ClearRewards() {
  HOTFIX(this);
  GetRewardGroup.clear();
}

// The player hears of what can't be bought, and is offered the rest.
void NotEnoughUIManager::ShowUI(std::string pretype) {
  HOTFIX(this, pretype);
  Guide::refused();
  OrderedMap<int, int> offered;
  for (const auto& [item, count] : GetRewardGroup) {
    const auto row = ItemJsonData::getItemData(item);
    if (NotEnoughUI::priceOf(item) > 0)
      offered[item] = count;
    else if (row)
      ToastManager::tip(str(row->F_name, "不足"));
  }
  if (const Ref<MainButtonUi> main = MainButtonUi::_instance; main && !offered.empty())
    main->OpenGoodsNotEnoughPopUI(offered, int(offered.size()), pretype, {}, WindowType::GoodsNotEnoughPop);
}
