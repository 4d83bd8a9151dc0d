#include "shop/ItemPack.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/parse.h"
#include "core/tables/shop.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "shop/ChargeButton.h"

MEMBERS(ItemPack, Component, init, board, title, packIcon, itemContent, tipText, buy)

void ItemPack::init(std::vector<Row<ChargeJsonData>> rows) {
  HOTFIX(this, rows);
  if (rows.empty()) return;
  const Row<ChargeJsonData> row =
      *std::ranges::min_element(rows, {}, [](const auto& one) { return int(one->showPoint); });
  board->sprite = AssetsManager::LoadChargeRes(row->showBoard);
  title->sprite = AssetsManager::LoadChargeRes(row->showTitle);
  packIcon->sprite = AssetsManager::LoadChargeRes(row->showIcon);
  showRewards(*itemContent, *row);
  const bool limited = showLimit(*tipText, *row);
  const bool free = row->moneyGame == "免费" || decimalNumber(row->moneyGame).value_or(1) <= 0;
  buy->init(*row, free, limited);
}
