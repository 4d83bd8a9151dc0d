#include "minigame/fishing/FishingRodManager.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/tables/production.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"
#include "minigame/fishing/FishingWindow.h"
#include "task/TaskJump.h"
#include "ui/itemCell.h"

MEMBERS(RodItem, Component, icon, board, nameText, Init, Select, ItemData, secTag, itemData)
MEMBERS(FishingRodManager, Component, Show, Hide, OnSelect, UpdateRod, OnClickUse, OnClickToGet,
        rodItemPrefab, rodContent, rareBoards, rareTags, rodInfoIcon, rareIcon, rodNameText, desc, from,
        usingTag, locked, btnUse, btnUsing, btnToGet, currentId, currentRod, cmpJumpVal)

namespace {

bool owned(const ItemJsonData& rod) {
  return InventoryManager::itemDic.contains(rod.id);
}

}  // namespace

void RodItem::Init(Row<ItemJsonData> itemData) {
  HOTFIX(this, itemData);
  this->itemData = itemData;
  secTag->setActive(false);
  object().setActive(true);
}

void RodItem::Select(bool tag) {
  HOTFIX(this, tag);
  secTag->setActive(tag);
}

Row<ItemJsonData> RodItem::ItemData() const {
  HOTFIX_VALUE(this);
  return itemData;
}

void FishingRodManager::Show(const OrderedMap<int, Row<ItemJsonData>>& rodDataList, int currentId) {
  HOTFIX(this, rodDataList, currentId);
  this->currentId = currentId;
  currentRod = nullptr;
  cmpJumpVal = -1;
  object().setActive(true);
  std::vector<Row<ItemJsonData>> rods;
  for (const auto& [id, row] : rodDataList) rods.push_back(row);
  std::ranges::stable_sort(rods, {}, [](const auto& rod) {
    return owned(*rod) ? std::pair(0, rod->quality) : std::pair(1, rod->id);
  });
  int shown = 0;
  for (const auto& row : rods) {
    SceneObject& cell = cellAt(*rodContent, shown, *rodItemPrefab);
    ++shown;
    const Ref<RodItem> rod = cell.get<RodItem>();
    rod->icon->sprite = AssetsManager::LoadFishingIcon(row->F_picture);
    rod->nameText->setText(row->F_name);
    const size_t frame = owned(*row) ? size_t(row->quality) : 0;
    if (frame < rareBoards.size()) rod->board->sprite = rareBoards[frame];
    rod->Init(row);
    Button& board = *rod->board->get<Button>();
    board.click.clear();
    board.click.add(mine([this, rod] { select(rod); }));
  }
  endCells(*rodContent, shown);
  if (!rods.empty() && owned(*rods[0])) select(rodContent->child(0).get<RodItem>());
}

void FishingRodManager::Hide() {
  HOTFIX(this);
  object().setActive(false);
}

void FishingRodManager::select(Ref<RodItem> rod) {
  if (currentRod) currentRod->Select(false);
  currentRod = rod;
  rod->Select(true);
  OnSelect();
}

void FishingRodManager::OnSelect() {
  HOTFIX(this);
  if (!currentRod) {
    for (const Ref<Text>& text : {Ref<Text>(rodNameText), Ref<Text>(desc), Ref<Text>(from)})
      text->setText("");
    return rareIcon->object().setActive(false);
  }
  const ItemJsonData& rod = *currentRod->ItemData();
  const bool has = owned(rod), used = rod.id == currentId;
  const size_t tag = size_t(rod.quality - 1);
  rodInfoIcon->sprite = currentRod->icon->sprite;
  rodNameText->setText(currentRod->nameText->text());
  desc->setText(rod.F_describe);
  from->setText(rod.F_access_description);
  rareIcon->object().setActive(tag < rareTags.size());
  if (tag < rareTags.size()) rareIcon->sprite = rareTags[tag];

  const auto recipe = has ? nullptr : SynthesisJsonData::getItemData(rod.id);
  cmpJumpVal = !recipe ? -1 : recipe->F_building > 0 ? recipe->F_building : recipe->F_jump;
  usingTag->setActive(used);
  btnUsing->setActive(used);
  btnUse->setActive(has && !used);
  btnToGet->setActive(!has && cmpJumpVal > 0);
  locked->setActive(!has && cmpJumpVal <= 0);
}

void FishingRodManager::UpdateRod(int rodId) {
  HOTFIX(this, rodId);
  currentId = rodId;
  OnSelect();
}

void FishingRodManager::OnClickUse() {
  HOTFIX(this);
  if (currentRod && owned(*currentRod->ItemData()) && FishingWindow::instance)
    FishingWindow::instance->RequestUseRod(currentRod->ItemData()->id);
}

void FishingRodManager::OnClickToGet() {
  HOTFIX(this);
  constexpr int handbook = 2001;
  const Ref<FishingWindow> window = FishingWindow::instance;
  if (!window) return;
  if (cmpJumpVal != handbook) return window->OnClickClose([to = cmpJumpVal] { TaskJump::OnClickSkip(to); });
  Hide();
  window->OnClickHandBook(true);
}
