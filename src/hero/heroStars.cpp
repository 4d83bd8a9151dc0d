/*
 * Reads star costs and sale prices from the star table and draws stars and costs into rows of
 * cells. Both prices come back empty when the table has no row for the hero's model and star.
 */
#include "hero/heroStars.h"

#include "core/CommonVariable.h"
#include "core/coloured.h"
#include "core/tables/hero.h"
#include "game/heroMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "ui/itemCell.h"

void showStars(const SceneObject& row, int count) {
  for (int i = 0; i < row.childCount(); ++i) row.child(i).setActive(i < count);
}

// The cost stands in the row of the present star but counts only if there is a row for star + 1 as
// well.
ItemCounts starCost(int model, int star) {
  ItemCounts cost;
  const auto row = HeroStarJsonData::star(model, star);
  if (row && HeroStarJsonData::star(model, star + 1) && !row->F_star_upgrade_cost.absent())
    readCostWithoutFailures(row->F_star_upgrade_cost, cost);
  return cost;
}

ItemCounts salePrice(const HeroInfo& hero) {
  ItemCounts price;
  if (const auto row = HeroStarJsonData::star(hero.modelid(), hero.star()))
    readCostWithoutFailures(row->F_hero_sell, price);
  return price;
}

void showStarCost(SceneObject& row, const ItemCounts& cost) {
  int count = 0;
  for (const auto& [item, needed] : cost) {
    const int held = InventoryManager::inquireAmount(item);
    // With 3 held and 5 needed the cell reads 3/5, and only the 3 is red.
    const std::string has = held < needed ? coloured(Tarn::CommonVariable::fontcolor_red, held) : str(held);
    showItem(cellAt(row, count++), item, str(has, "/", needed));
  }
  endCells(row, count);
}
