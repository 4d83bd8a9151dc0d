#include "shop/ChargeItem.h"

#include "core/AssetsManager.h"
#include "core/tables/shop.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "shop/ChargeButton.h"
#include "ui/itemCell.h"

MEMBERS(ChargeItem, Component, init, itemContent, layout)
MEMBERS(ChargeItemCell, Component, init, icon, nameText, numText, buy)

void ChargeItem::init(std::vector<Row<ChargeJsonData>> rows) {
  HOTFIX(this, rows);
  layout->columns = int(rows.size() + 1) / 2;
  const Vec2 cell = layout->cell + layout->spacing;
  object().setSize({float(layout->columns) * cell.x - layout->spacing.x, object().size().y});
  int shown = 0;
  for (const auto& row : rows) {
    SceneObject& place = cellAt(*itemContent, shown++);
    place.setActive(true);
    place.get<ChargeItemCell>()->init(row);
  }
  endCells(*itemContent, shown);
}

void ChargeItemCell::init(Row<ChargeJsonData> row) {
  HOTFIX(this, row);
  icon->sprite = AssetsManager::LoadChargeRes(row->showIcon);
  nameText->setText(row->name);
  const ItemCounts& reward = row->Reward();
  numText->setText(reward.empty() ? "" : str("x", reward.begin()->second));
  buy->init(*row, row->moneyYuan <= 0, false);
}
