/*
 * Works out what a town can produce and turns that into priced requests for goods. wishes takes
 * the result of productsOf, keeps the traded goods that aren't too dear, shuffles them and has
 * wishFor price each one it picks. The randomness comes from the generator that the caller passes
 * in. Apart from that, usable and capacityOf answer questions about a single building, from the
 * player's town and the level table.
 */
#include "orders.h"

#include <algorithm>

#include "items.h"
#include "player.h"
#include "tables.h"

using nlohmann::json;

Wish wishFor(int item, int count) {
  const json& recipe = Tables::row("t_synthesis", item);  // the goods have the numbers of their recipes
  // Half as much again as the selling price, rounded down at the end: 3 pieces at 7 coins make 63
  // / 2 = 31.
  return {item, count, sellingPrice(item) * count * 3 / 2, count * recipe.value("F_exp", 1)};
}

std::set<int> productsOf(Player& player) {
  // Coins count as at hand from the start; otherwise a recipe that costs coins could never
  // qualify.
  std::set<int> standing, products{Bag::Coin};
  for (const auto& [id, one] : player.of<Standing>().buildings)
    if (one.state == Standing::Idle) standing.insert(one.type);
  const int level = player.of<Profile>().level;
  const auto canBeMade = [&](const json& recipe) {
    if (!recipe.value("F_show_or_not", 0) || recipe["F_unlocking"] > level) return false;
    return standing.contains(recipe["F_building"]) &&
           std::ranges::all_of(costOf(recipe["F_cost"]),
                               [&](const auto& part) { return products.contains(part.first); });
  };
  // A recipe may stand in the table before the one that makes its ingredient, so the table is gone
  // through until a round adds nothing. The set only grows, so this ends.
  for (size_t before = 0; before != products.size();) {
    before = products.size();
    for (const json& recipe : Tables::rows("t_synthesis"))
      if (canBeMade(recipe)) products.insert(recipe["F_item_id"].get<int>());
  }
  return products;
}

std::vector<Wish> wishes(Player& player, size_t count, std::mt19937& chance, int worth) {
  constexpr std::string_view traded[] = {"作物", "畜产", "加工品"};
  std::vector<int> goods;
  for (const int id : productsOf(player)) {
    const json& item = Tables::row("t_item", id);
    if (item.is_null() || !std::ranges::count(traded, item.value("F_group", ""))) continue;
    if (sellingPrice(id) <= worth) goods.push_back(id);
  }
  std::ranges::shuffle(goods, chance);
  goods.resize(std::min(count, goods.size()));
  std::vector<Wish> wanted;
  for (const int item : goods) {
    const int number = std::uniform_int_distribution(2, 6)(chance);
    // With a worth of 100 and a price of 30, a draw of 5 is cut to 3. The lower bound of 1 avoids
    // a division by zero for goods without a price.
    wanted.push_back(wishFor(item, std::min(number, worth / std::max(sellingPrice(item), 1))));
  }
  return wanted;
}

const Standing::Building* usable(Player& player, int id, int type) {
  const auto& town = player.of<Standing>().buildings;
  const auto found = town.find(id);
  const bool stands = found != town.end() && found->second.type == type;
  return stands && found->second.state == Standing::Idle ? &found->second : nullptr;
}

int capacityOf(const Standing::Building& building) {
  // The table counts buildings by type and a trailing 01: type 12 is looked up as 1201. Without a
  // matching row the capacity is 1.
  for (const json& row : Tables::rows("t_building_level"))
    if (row["F_building_id"] == building.type * 100 + 1 && row["F_lv"] == building.level)
      return row["F_capacity"];
  return 1;
}
