/*
 * Fills one cell of the fish handbook from the item table and the inventory. Init looks everything
 * up once and keeps it, so the getters answer with what was true then, until the next Init. Select
 * only switches the mark, which Init turns off, so a cell has to be selected after it is filled.
 */
#include "minigame/fishing/FishItem.h"

#include "core/AssetsManager.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"

MEMBERS(FishItem, Component, fishIcon, fishName, Init, Select, FishNum, Desc, Unlocked, Rare, board,
        rareBoards, secTag, fishNum, rare, desc, unlocked)

void FishItem::Init(int id, bool unlocked) {
  HOTFIX(this, id, unlocked);
  constexpr double most = 9999;
  const auto row = ItemJsonData::getItemData(id);
  if (!row) return object().setActive(false);
  const double* held = InventoryManager::itemDic.get(id);
  // A fish that isn't held counts as 0, and 12000 show as 9999.
  fishNum = int(std::min(held ? *held : 0, most));
  rare = row->quality;
  this->unlocked = unlocked;
  desc = unlocked ? std::string(row->F_describe) : "未解锁";
  fishName->setText(unlocked ? std::string(row->F_name) : "");
  fishIcon->sprite = AssetsManager::LoadFishingIcon(row->F_picture);
  fishIcon->object().setActive(bool(fishIcon->sprite));
  fishIcon->tint = unlocked ? Tint::Plain : Tint::Silhouette;
  fishIcon->color = unlocked ? Color{} : Color{0, 0, 0, 0.5f};
  // A quality without a frame of its own leaves the board as it was.
  const size_t frame = unlocked ? size_t(rare) : 0;
  if (frame < rareBoards.size()) board->sprite = rareBoards[frame];
  secTag->setActive(false);
}

void FishItem::Select(bool sec) {
  HOTFIX(this, sec);
  secTag->setActive(sec);
}

int FishItem::FishNum() const {
  HOTFIX_VALUE(this);
  return fishNum;
}

std::string FishItem::Desc() const {
  HOTFIX_VALUE(this);
  return desc;
}

bool FishItem::Unlocked() const {
  HOTFIX_VALUE(this);
  return unlocked;
}

int FishItem::Rare() const {
  HOTFIX_VALUE(this);
  return rare;
}
