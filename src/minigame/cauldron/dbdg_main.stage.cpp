// What is cooked in a stage: two dishes out of the table, and a side row whose food only fills the board.
#include "minigame/cauldron/dbdg_main.h"

#include <algorithm>
#include <optional>
#include <tuple>

#include "core/AssetsManager.h"
#include "core/chance.h"
#include "core/parse.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"

namespace {

using Rows = std::vector<Row<SmallGameNortheastCauldronJsonData>>;

constexpr size_t places = 4;  // for the ingredients of a dish

float weightOf(const SmallGameNortheastCauldronJsonData& row, int stage) {
  return float(row.f_generate_weight) + float(row.f_generate_weight_coefficient) * float(stage);
}

// Out of the list, so that no dish comes twice; none when it is empty.
Row<SmallGameNortheastCauldronJsonData> draw(Rows& rows, int stage) {
  float total = 0;
  for (const auto& row : rows) total += weightOf(*row, stage);
  // The weights lie end to end and the number falls into one of them. With weights 1, 3 and 6 and
  // a draw of 3, taking off 1 leaves 2 and taking off 3 leaves -1, so the second row is drawn.
  float at = chance(0.f, total);
  for (size_t i = 0; i < rows.size(); ++i) {
    at -= weightOf(*rows[i], stage);
    // The last row is taken even if the rest is not below zero, as when the draw hits the total or
    // rounding leaves a little over.
    if (at >= 0 && i + 1 < rows.size()) continue;
    const auto drawn = rows[i];
    rows.erase(rows.begin() + ptrdiff_t(i));
    return drawn;
  }
  return {};
}

// An item and how many of it; none for what can't be read.
std::optional<std::pair<int, int>> readIngredient(const std::string& text) {
  const auto parts = split(text, '=');
  // Only one '=' between two numbers from 1 up will do: "12=3" is three of item 12, while "12=0"
  // gives none.
  const auto item = wholeNumber(parts[0]), count = wholeNumber(parts.size() == 2 ? parts[1] : "");
  if (!item || !count || *item < 1 || *count < 1) return std::nullopt;
  return std::pair(*item, *count);
}

}  // namespace

bool dbdg_main::initFood() {
  HOTFIX_VALUE(this);
  clearFlights();
  itemNumDic.clear();
  flyTargets.clear();
  celltype.clear();
  totalFull = nowFull = step = 0;
  foodFullRate.assign(2, 0);
  foodId.assign(2, -1);

  Rows dishes, sides;
  // Rows without a positive weight stay out, as draw() needs. A weight of 10 with a coefficient of
  // -2 still counts as 2 in stage 4 and is gone from stage 5 on.
  for (const auto& [id, row] : SmallGameNortheastCauldronJsonData::dataDic)
    if (weightOf(*row, stageNum) > 0) (row->f_group == 1 ? dishes : sides).push_back(row);
  for (const int id : {0, 1}) {
    const auto [cost, target, num, now] = dish(id);
    // Both dishes are reset even if no row is left for them; the -1 places keep canCook from ever
    // cooking such a dish.
    target.assign(places, -1);
    num.assign(places, 0);
    now.assign(places, 0);
    const auto row = draw(dishes, stageNum);
    food[size_t(id)]->parent()->setActive(bool(row));
    if (row) showDish(id, *row);
  }
  // Asked before the side row adds its food, which alone can't be cooked and must not make the
  // stage playable.
  const bool cooks = !celltype.empty();
  if (const auto side = draw(sides, stageNum)) addFood(*side);

  showFull(0);
  showCosts();
  stepNum->setText(str(step));
  return cooks;
}

void dbdg_main::showDish(int id, const SmallGameNortheastCauldronJsonData& row) {
  const auto show = [](SceneObject& picture, int item) {
    const Sprite icon = AssetsManager::LoadItemIcon(item);
    if (icon) picture.get<Image>()->sprite = icon;
  };
  const auto [cost, target, num, now] = dish(id);
  const auto ingredients = split(std::string(row.F_cost), ';');
  // Places without a readable ingredient are hidden and keep their -1. A fifth ingredient is
  // ignored, here and in addFood.
  for (size_t i = 0; i < places; ++i) {
    const auto read = i < ingredients.size() ? readIngredient(ingredients[i]) : std::nullopt;
    cost[i]->setActive(bool(read));
    if (!read) continue;
    std::tie(target[i], num[i]) = *read;
    show(cost[i]->child(0), target[i]);
    // A food used by both dishes gets both places, so its pieces fly to each.
    flyTargets[target[i]].push_back(cost[i]);
  }
  show(food[size_t(id)]->child(0), row.f_synthesis_id);
  foodId[size_t(id)] = row.f_synthesis_id;
  foodFullRate[size_t(id)] = row.f_satiety;
  foodrate[size_t(id)]->setText(str(row.f_satiety));
  addFood(row);
}

void dbdg_main::addFood(const SmallGameNortheastCauldronJsonData& row) {
  const auto ingredients = split(std::string(row.F_cost), ';');
  for (size_t i = 0; i < std::min(ingredients.size(), places); ++i)
    if (const auto read = readIngredient(ingredients[i])) addOnce(celltype, read->first);
  // The rows add up. A satiety of 30 with a coefficient of 5 asks for 45 in stage 3.
  totalFull += row.f_satiety + stageNum * int(row.f_satiety_coefficient);
  // Later stages give fewer steps, down to the row's minimum: 20 steps with a coefficient of 0.5
  // and a minimum of 15 make 17 in stage 6 and 15 in stage 20.
  const float steps = float(row.f_steps) - float(row.f_steps_coefficient) * float(stageNum);
  step += int(std::max(steps, float(row.f_steps_min)));
}
