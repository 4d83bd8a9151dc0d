/*
 * Fills the cells that MonthlyCardManager lists. The bonus cell gets an item id and a number from
 * the server's reply; the two buff cells get a row id, read everything else from the monthly
 * card's table and switch themselves off if the row is missing.
 */
#include "activity/MonthlyCardItems.h"

#include "core/AssetsManager.h"
#include "core/tables/item.h"
#include "core/tables/shop.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"

MEMBERS(MCBonusItem, Component, itemId, itemNum, Init, numText, icon)
MEMBERS(MCBuffItem, Component, itemId, Init, icon, valueText)
MEMBERS(MCRBuffItem, Component, itemId, Init, icon, board, numText, titleText, typeTags, titleSps)

namespace {

Sprite iconOf(const MonthlyCardJsonData& row) {
  return AssetsManager::LoadSprite(MCBuffItem::iconPath + std::string(row.F_icon) + ".png");
}

}  // namespace

void MCBonusItem::Init(int itemId, int itemNum) {
  HOTFIX(this, itemId, itemNum);
  constexpr int firstFish = 6001, lastFish = 6999;
  this->itemId = itemId;
  this->itemNum = itemNum;
  const auto row = ItemJsonData::getItemData(itemId);
  // The picture from the row needs both an id from 6001 to 6999 and an existing row; otherwise the
  // icon is loaded by id.
  const bool fish = row && itemId >= firstFish && itemId <= lastFish;
  icon->sprite = fish ? AssetsManager::LoadFishingIcon(row->F_picture) : AssetsManager::LoadItemIcon(itemId);
  numText->setText(str("x", itemNum));
}

void MCBuffItem::Init(int dataId) {
  HOTFIX(this, dataId);
  const auto row = MonthlyCardJsonData::getItemData(dataId);
  if (!row) return object().setActive(false);
  itemId = row->F_buff_id;
  valueText->setText(row->F_display_value);
  icon->sprite = iconOf(*row);
}

void MCRBuffItem::Init(int dataId) {
  HOTFIX(this, dataId);
  constexpr const char* outlines[] = {"#eea313", "#56a226", "#dc691a"};  // by the kind of board
  const auto row = MonthlyCardJsonData::getItemData(dataId);
  if (!row) return object().setActive(false);
  itemId = dataId;
  numText->setText(row->F_display_value);
  titleText->setText(row->F_name);
  icon->sprite = iconOf(*row);
  for (size_t i = 0; i < typeTags.size(); ++i) typeTags[i]->setActive(row->F_type_tag == int(i) + 1);
  // Board types count from 1: type 2 gives kind 1. Type 0 wraps round to the greatest size_t, so
  // both checks below turn it down.
  const size_t kind = size_t(row->F_board_type) - 1;
  if (kind < titleSps.size()) board->sprite = titleSps[kind];
  if (kind < std::size(outlines)) Color::parse(outlines[kind], titleText->outline);
}
