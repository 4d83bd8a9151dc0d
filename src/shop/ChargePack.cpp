#include "shop/ChargePack.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/tables/shop.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "shop/Charge.h"
#include "shop/ChargeButton.h"
#include "ui/itemCell.h"

MEMBERS(ChargePack, Component, init, onClickInfo, GroupId, title, board, packIcon, tip, redDotNode, groupId)
MEMBERS(ChargePackInfo, Component, show, onClickClose, GroupId, title, itemContent, groupId)
MEMBERS(PackCell, Component, init, RedState, titleText, tipText, itemContent, buy, redState)

namespace {

bool isFree(const ChargeJsonData& row) {
  return row.moneyGame == "免费" && (row.limitNum == 0 || row.limitNow > 0);
}

}  // namespace

void ChargePack::init(Rows rows) {
  HOTFIX(this, rows);
  dataList = rows;
  redDotNode->setActive(std::ranges::any_of(rows, [](const auto& row) { return isFree(*row); }));
  if (rows.empty()) return;
  const Row<ChargeJsonData> first = rows.front();
  groupId = first->showGroup;
  title->sprite = AssetsManager::LoadChargeRes(first->showTitle);
  board->sprite = AssetsManager::LoadChargeRes(first->showBoard);
  packIcon->sprite = AssetsManager::LoadChargeRes(first->showIcon);
  tip->setText(first->des);
}

void ChargePack::onClickInfo() {
  HOTFIX(this);
  if (Charge::instance) Charge::instance->showPackInfo(dataList);
}

bool ChargePackInfo::show(ChargePack::Rows rows) {
  HOTFIX_VALUE(this, rows);
  object().setActive(true);
  if (!rows.empty()) {
    title->setText(rows.front()->name);
    groupId = rows.front()->showGroup;
  }
  bool free = false;
  int shown = 0;
  for (const auto& row : rows) {
    SceneObject& place = cellAt(*itemContent, shown++);
    place.setActive(true);
    PackCell& cell = *place.get<PackCell>();
    cell.init(row);
    free |= cell.RedState();
  }
  endCells(*itemContent, shown);
  return free;
}

void ChargePackInfo::onClickClose() {
  HOTFIX(this);
  object().setActive(false);
}

void PackCell::init(Row<ChargeJsonData> row) {
  HOTFIX(this, row);
  titleText->setText(row->name);
  showRewards(*itemContent, *row);
  const bool limited = showLimit(*tipText, *row);
  redState = isFree(*row);
  buy->init(*row, redState, limited);
}
