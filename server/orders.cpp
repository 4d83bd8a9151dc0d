#include "orders.h"

#include <algorithm>

#include "items.h"
#include "player.h"
#include "tables.h"

using nlohmann::json;

Wish wishFor(int item, int count) {
  const json& recipe = Tables::row("t_synthesis", item);  // the goods have the numbers of their recipes
  const int price = costOf(Tables::row("t_item", item)["F_sell"])[Bag::Coin];
  return {item, count, price * count * 3 / 2, count * recipe.value("F_exp", 1)};
}

std::vector<Wish> wishes(Player& player, size_t count, std::mt19937& chance) {
  constexpr std::string_view traded[] = {"作物", "畜产", "加工品"};
  std::vector<const json*> recipes;
  for (const json& recipe : Tables::rows("t_synthesis")) {
    const json& item = Tables::row("t_item", recipe["F_item_id"]);
    const bool sold = !item.is_null() && std::ranges::count(traded, item.value("F_group", ""));
    if (sold && recipe.value("F_unlocking", 0) <= player.of<Profile>().level) recipes.push_back(&recipe);
  }
  std::ranges::shuffle(recipes, chance);
  recipes.resize(std::min(count, recipes.size()));
  std::vector<Wish> wanted;
  for (const json* recipe : recipes)
    wanted.push_back(wishFor((*recipe)["F_item_id"], std::uniform_int_distribution(2, 6)(chance)));
  return wanted;
}

const Standing::Building* usable(Player& player, int id, int type) {
  const auto& town = player.of<Standing>().buildings;
  const auto found = town.find(id);
  const bool stands = found != town.end() && found->second.type == type;
  return stands && found->second.state == Standing::Idle ? &found->second : nullptr;
}

int capacityOf(const Standing::Building& building) {
  for (const json& row : Tables::rows("t_building_level"))
    if (row["F_building_id"] == building.type * 100 + 1 && row["F_lv"] == building.level)
      return row["F_capacity"];
  return 1;
}
