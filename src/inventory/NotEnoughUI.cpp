#include "inventory/NotEnoughUI.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "building/UBuildingUnlockWnd.h"
#include "core/Loom.h"
#include "core/cost.h"
#include "core/ids.h"
#include "core/tables/item.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "logistics/Express.h"
#include "logistics/FillTip.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/news.h"
#include "production/BreedManager.h"
#include "production/FactoryManager.h"
#include "task/Guide.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

MEMBERS(NotEnoughUI, PopUpWindow, PreType, Infos, RewardShow, BuyBtnClick, CloseUI, HideCell, MoneyData,
        priceOf, initListener, clearListener, UpdatePreUI, bg, cells, MoneyNumText, Buy, onDataRes)

void NotEnoughUI::created() {
  initListener();
}

// A guide would point past it.
bool NotEnoughUI::opens(Ref<UBuilding>) {
  return !Guide::guiding;
}

void NotEnoughUI::RewardShow(Items RewardGroup, int Count, std::string pretype) {
  HOTFIX(this, RewardGroup, Count, pretype);
  constexpr float cell = 180, margins = 140;
  PreType = pretype;
  Infos = std::move(RewardGroup);
  Buy->interactable = true;
  bg->setSize({std::max(float(Count), 3.f) * cell + margins, bg->size().y});
  int shown = 0;
  for (const auto& [item, count] : Infos) showItem(cellAt(*cells, shown++), item, str("x", count));
  endCells(*cells, shown);
  countUp(MoneyNumText->object(), double(MoneyData()));
}

int NotEnoughUI::priceOf(int item) {
  ItemCounts price;
  if (const auto row = ItemJsonData::getItemData(item)) readCostUntilFailure(row->value, price);
  const int* each = price.get(ItemId::cloudCoin);
  return each ? *each : 0;
}

int64_t NotEnoughUI::MoneyData() {
  HOTFIX_VALUE(this);
  int64_t total = 0;
  for (const auto& [item, count] : Infos) total += int64_t(priceOf(item)) * count;
  return total;
}

void NotEnoughUI::BuyBtnClick() {
  HOTFIX(this);
  if (purchase.waits() || !Net::mayBegin()) return;
  CloseUI();
  bought = Infos;
  BuyItemsReq request;
  for (const auto& [item, count] : Infos) {
    BuyItemInfo& info = *request.add_items();
    info.set_itemid(item);
    info.set_num(count);
  }
  purchase.send(request, {MSG::BuyItemsRes});
}

void NotEnoughUI::CloseUI() {
  HOTFIX(this);
  HideCell();
  Buy->interactable = false;
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindowUI(WindowType::GoodsNotEnoughPop);
}

void NotEnoughUI::HideCell() {
  HOTFIX(this);
  endCells(*cells, 0);
}

// --- After the purchase ---

void NotEnoughUI::initListener() {
  HOTFIX();
  clearListener();
  Tarn::MsgManager::AddListener(MSG::BuyItemsRes, &onDataRes);
}

void NotEnoughUI::clearListener() {
  HOTFIX();
  Tarn::MsgManager::RemoveListener(MSG::BuyItemsRes, &onDataRes);
}

void NotEnoughUI::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  if (msg != MSG::BuyItemsRes) return;
  Loom::QueueOnMainThread([] {
    const auto open = MainButtonUi::opened<NotEnoughUI>(WindowType::GoodsNotEnoughPop);
    if (open && open->asksForTheSame()) open->CloseUI();
    UpdatePreUI();
  });
}

// The player was too quick for a slow line. What else he lacks is still missing.
bool NotEnoughUI::asksForTheSame() const {
  return std::ranges::any_of(Infos, [&](const auto& one) { return bought.contains(one.first); });
}

void NotEnoughUI::UpdatePreUI() {
  HOTFIX();
  if (PreType == "Inv" && InventoryManager::instance) InventoryManager::instance->UpdateDateShow();
  if (PreType == "FillTip" && FillTip::instance) FillTip::instance->UpdateShowUI();
  if (PreType == "Express" && Express::instance) Express::instance->requestListUpdate(nullptr);
  if (PreType == "Unlock" && UBuildingUnlockWnd::instance)
    UBuildingUnlockWnd::instance->NotEnoughAgainUIShow();
  if (PreType == "Breed" && BreedManager::instance) BreedManager::instance->UpdateFeedContant();
  if (PreType == "Factory" && FactoryManager::instance) FactoryManager::instance->updateItemInfo();
}
