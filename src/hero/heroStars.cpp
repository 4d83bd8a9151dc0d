#include "hero/heroStars.h"

#include "core/tables/hero.h"
#include "engine/object.h"

void showStars(const SceneObject& row, int count) {
  for (int i = 0; i < row.childCount(); ++i) row.child(i).setActive(i < count);
}

ItemCounts starCost(int model, int star) {
  ItemCounts cost;
  const auto row = HeroStarJsonData::star(model, star);
  if (row && HeroStarJsonData::star(model, star + 1) && !row->F_star_upgrade_cost.absent())
    readCostWithoutFailures(row->F_star_upgrade_cost, cost);
  return cost;
}
