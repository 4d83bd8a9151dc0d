#pragma once

#include <limits>
#include <map>
#include <random>
#include <set>

#include "game.h"
#include "lasting.h"
#include "town.h"

namespace protocol {
class Item;
}

// What somebody wants of the player, and what it is worth to him.
struct Wish {
  int item = 0, count = 0, coins = 0, experience = 0;
};
LASTS(Wish, item, count, coins, experience)
Wish wishFor(int item, int count);
// What can be made in the town by now, down to what it is made of. What only trains bring isn't among it, or
// they would wait for each other.
std::set<int> productsOf(Player& player);
// So many different ones of these goods, none of which would be sold for more coins than that.
std::vector<Wish> wishes(Player& player, size_t count, std::mt19937& chance,
                         int worth = std::numeric_limits<int>::max());

// The player's building of that number, if it is of the type and can be used.
const Standing::Building* usable(Player& player, int id, int type);
// What a building of this level has room for: orders, slots, goods.
int capacityOf(const Standing::Building& building);

template <class List>
void listItems(const std::map<int, int>& items, List& out) {
  for (const auto& [id, count] : items) {
    auto& item = *out.Add();
    item.set_itemid(id);
    item.set_num(count);
  }
}
