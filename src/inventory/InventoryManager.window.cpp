// The warehouse: everything that the player holds, in tabs, and how much room there is. A tap on a thing
// opens what can be done with it.
#include "inventory/InventoryManager.h"

#include <algorithm>

#include "building/UBuildingManager.h"
#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "core/coloured.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/item.h"
#include "core/tables/production.h"
#include "core/tip.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/scene.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "inventory/ExchangeItem.h"
#include "inventory/ItemPackUse.h"
#include "inventory/ItemUse.h"
#include "inventory/SellBoard.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/Help.h"
#include "ui/itemCell.h"

using Tarn::CommonVariable;
using Tarn::UserData;

namespace {

// The tabs: all, crops, products, and everything else.
bool belongs(int type, int tab) {
  return tab == 0 || type == tab || (tab > 2 && type > 2);
}

// The guide teaches selling with wheat, which soon grows again, or else with the first thing that can be
// sold.
int toSellFirst(const std::vector<int>& items) {
  constexpr int wheat = 1001;
  const auto sells = [](int item) {
    const auto row = ItemJsonData::getItemData(item);
    return row && !row->F_sell.empty();
  };
  if (std::ranges::count(items, wheat)) return wheat;
  const auto first = std::ranges::find_if(items, sells);
  return first == items.end() ? 0 : *first;
}

}  // namespace

void InventoryManager::created() {
  instance = this;
}

// Most cells are made before the window can be seen.
bool InventoryManager::opens(Ref<UBuilding>) {
  changeSort(0);
  return true;
}

// The counts may have changed on the way to the warehouse.
void InventoryManager::appears() {
  closePanels();
  hideUpgrade();
  showInventory();
  checkPriceInfo();
}

void InventoryManager::stands() {
  GetGoldNode();
}

bool InventoryManager::closes() {
  onClose();
  return true;
}

void InventoryManager::GetGoldNode() {
  HOTFIX(this);
  if (MainMenuManager::instance) MainMenuManager::instance->lendCurrency(object());
}

void InventoryManager::onClose() {
  HOTFIX(this);
  if (MainMenuManager::instance) MainMenuManager::instance->returnCurrency(object());
}

void InventoryManager::closePanels() {
  for (const Ref<ItemPanel>& panel : {Ref<ItemPanel>(sellBoard), Ref<ItemPanel>(exchangeBoard),
                                      Ref<ItemPanel>(itemUseBoard), Ref<ItemPanel>(itemPackUseBoard)})
    panel->Close();
}

// --- What there is ---

void InventoryManager::changeSort(int sort) {
  HOTFIX(this, sort);
  constexpr Color chosen{0.8f, 0.165f, 0.098f}, others{0.569f, 0.133f, 0.09f};
  for (int tab = 0; tab < int(btn.size()); ++tab) {
    btn[size_t(tab)]->child(0).setActive(tab == sort);
    btn[size_t(tab)]->child(1).get<Text>()->color = tab == sort ? chosen : others;
  }
  sortIndex = sort;
  showInventory();
  if (ScrollView* list = content->inParents<ScrollView>()) list->toStart();
}

void InventoryManager::Resort() {
  HOTFIX(this);
  if (!object().active()) return;
  sellBoard->Close();
  showInventory();
}

void InventoryManager::updateNum() {
  HOTFIX(this);
  if (object().active()) showInventory();
}

void InventoryManager::showInventory() {
  HOTFIX(this);
  if (const Ref<UBuilding> house = UBuildingManager::building(CommonVariable::InventoryBuildingId))
    house->manager = object();
  listed.clear();
  for (const auto& [id, held] : itemDic)
    if (const auto row = ItemJsonData::getItemData(id);
        row && row->F_need_show == 1 && held > 0 && belongs(row->F_type, sortIndex))
      listed.push_back(id);
  cells = 0;
  showCells();
  object().findDeep("nothing")->setActive(listed.empty());
  showRoom();
  showRecycled();
  if (!sellBoard->object().active()) sellOperateId = priceType = -1;
}

void InventoryManager::frame(float) {
  if (cells < int(listed.size())) showCells();
}

// Cells that were made once are used again. New ones come a few at a time, so that no frame waits for them.
void InventoryManager::showCells() {
  constexpr int atOnce = 32;
  const int ready = std::min(std::max(cells, content->childCount()) + atOnce, int(listed.size()));
  for (; cells < ready; ++cells) showCell(cellAt(*content, cells), listed[size_t(cells)]);
  endCells(*content, cells);
}

void InventoryManager::showCell(SceneObject& cell, int item) {
  const int count = inquireAmount(item);
  showItem(cell, item, str("x", count));
  cell.setTag(item == toSellFirst(listed) ? "GUIDE_inventory_1_item" : "");
  Button& button = *cell.get<Button>();
  button.click.clear();
  // A second tap on the panel's button may fall through to what lies behind.
  button.click.add(mine([=, this] {
    if (tapped()) onItemClick(item, count);
  }));
}

// "55/60(+10)": what a privilege adds stands behind the whole.
void InventoryManager::showRoom() {
  const int added = UserData::itemBagNumTemp, room = UserData::itemBagNum + added;
  const std::string used = coloured(nowtotalnum < room ? "#c08e5f" : "#f13920", nowtotalnum, "/");
  itemNum->setText(used + (added ? coloured("#49CD0F", room, "(+", added, ")") : str(room)));
  roomBar->fillAmount = room > 0 ? std::clamp(float(nowtotalnum) / float(room), 0.f, 1.f) : 1;
}

// Vouchers for what was recycled, of which so many make cloud coins.
void InventoryManager::showRecycled() {
  const auto recipe = SynthesisJsonData::getItemData(ItemId::cloudCoin);
  const int* cost = recipe ? recipe->Cost().get(ItemId::recycling) : nullptr;
  const int needed = cost ? *cost : 0, held = inquireAmount(ItemId::recycling);
  recycleProgress->fillAmount = needed > 0 ? std::clamp(float(held) / float(needed), 0.f, 1.f) : 0;
  recycleText->setText(needed > 0 ? coloured("#f13920", " ", held) + str(" /", needed) : "");
}

std::string InventoryManager::getItemNameByID(int id) {
  HOTFIX_VALUE(id);
  const auto row = ItemJsonData::getItemData(id);
  return row ? std::string(row->F_name) : "";
}

// --- What can be done with it ---

void InventoryManager::onItemClick(int itemId, int itemNum) {
  HOTFIX(this, itemId, itemNum);
  enum { piece = 1001, coupon = 1002, box = 2003, choice = 2004 };
  const auto row = ItemJsonData::getItemData(itemId);
  if (!row) return;
  Guide::did(Act::ItemChosen);
  switch (row->F_type) {
    case piece:
      return exchangeBoard->Show(itemId);
    case coupon:
    case box:
      return itemUseBoard->Show(itemId);
    case choice:
      return itemPackUseBoard->Show(itemId);
  }
  if (row->F_sell.empty()) return ToastManager::tip(Tip::notForSale);
  sellBoard->show(itemId, itemNum);
  sellOperateId = itemId;
}

void InventoryManager::checkSellStatus() {
  HOTFIX(this);
  if (sellBoard->object().active() && sellBoard->itemId == sellOperateId) sellBoard->onSellItemOut();
  if (object().active()) return showInventory();
  sellOperateId = priceType = -1;
}

void InventoryManager::onClickHelp() {
  HOTFIX(this);
  showHelp(CommonVariable::TipType::helpInventory);
}

void InventoryManager::onClickClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->closeInventory();
}
