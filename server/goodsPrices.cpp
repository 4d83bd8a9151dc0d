/*
 * Works out which counter sells an item and what it costs at a given time. The current price isn't
 * stored: priceOf derives it from the usual price, hourly news computed from the hour itself, and
 * the sales in a GoodsSold that the caller keeps. Sales weigh on the price only once noteSale has
 * entered them there. The recipe table leads from an item to its building, and the building to its
 * group; group 0 means that no counter sells it.
 */
#include "goodsPrices.h"

#include <algorithm>
#include <cmath>

#include "items.h"
#include "tables.h"

using nlohmann::json;

namespace {

// In milliseconds, like the times passed in.
constexpr int64_t anHour = 3'600'000;
constexpr int felt = 30;                     // hours after which news is forgotten
// After 30 hours less than a hundredth is left, so forgetting the rest hardly moves a price.
constexpr double stays = 0.85;               // of it, from hour to hour
constexpr double lowest = 0.5, highest = 2;  // times the usual price

// Which counters sell what is made in a building.
const std::map<int, int> groupOfMaker{
    {201, 2}, {105, 3},                                                              // crops, feed
    {202, 4}, {203, 4}, {204, 4}, {205, 4}, {206, 4}, {207, 4}, {208, 4}, {107, 4},  // what needs cooling
    {101, 5}, {102, 5}, {106, 5}, {113, 5}, {117, 5},                                // baked and fried
    {109, 6}, {118, 6},                                                              // drinks
    {103, 7}, {104, 7},                                                              // clothes
    {108, 8}, {110, 8}, {111, 8}, {114, 8}, {115, 8}, {116, 8}};                     // all that keeps

const json* recipeOf(int item) {
  // Built at the first call and kept, with pointers into the table's rows, which therefore have to
  // stay where they are. If an item has several rows, the last one counts.
  static const auto recipes = [] {
    std::map<int, const json*> all;
    for (const json& row : Tables::rows("t_synthesis")) all[row["F_item_id"]] = &row;
    return all;
  }();
  const auto found = recipes.find(item);
  return found == recipes.end() ? nullptr : found->second;
}

// What the hour brings for some goods, from -1 to 1. It is the same whenever somebody asks.
double news(int subject, int64_t hour) {
  uint64_t mixed = uint64_t(hour) * 0x9E3779B97F4A7C15u + uint64_t(subject) * 0xD1B54A32D192ED03u;
  mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9u;
  mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EBu;
  // The upper 53 bits fit a double exactly. Scaled they run from 0 to just below 2, and less 1
  // from -1 to just below 1.
  return double((mixed ^ mixed >> 31) >> 11) * 0x1p-52 - 1;
}

int soldIn(const GoodsSold& sold, int64_t hour, int item) {
  const auto goods = sold.find(hour);
  if (goods == sold.end()) return 0;
  const auto found = goods->second.find(item);
  return found == goods->second.end() ? 0 : found->second;
}

}  // namespace

std::set<int> goodsGroups() {
  std::set<int> groups;
  for (const auto& [maker, group] : groupOfMaker) groups.insert(group);
  return groups;
}

std::vector<int> goodsOf(int group) {
  std::vector<int> goods;
  for (const json& row : Tables::rows("t_synthesis"))
    if (goodsGroup(row["F_item_id"]) == group) goods.push_back(row["F_item_id"]);
  return goods;
}

int goodsGroup(int item) {
  const json* recipe = recipeOf(item);
  // An item without a recipe looks for building 0, which isn't in the map.
  const auto found = groupOfMaker.find(recipe ? recipe->value("F_building", 0) : 0);
  return found == groupOfMaker.end() || usualPrice(item) <= 0 ? 0 : found->second;
}

int unlockLevel(int item) {
  const json* recipe = recipeOf(item);
  return recipe ? recipe->value("F_unlocking", 0) : 0;
}

void noteSale(GoodsSold& sold, int item, int64_t time, int count) {
  sold[time / anHour][item] += count;
  // Keeps 60 hours, twice what priceOf looks back on. A sale in hour 500 drops everything before
  // hour 440.
  sold.erase(sold.begin(), sold.lower_bound(time / anHour - 2 * felt));
}

double hundredths(double number) {
  return std::round(number * 100) / 100;
}

double usualPrice(int item) {
  constexpr double jadeForACoin = 0.1;
  // A selling price of 25 gives 2.5, and with it bounds of 1.25 and 5.
  return hundredths(sellingPrice(item) * jadeForACoin);
}
double lowestPrice(int item) {
  return hundredths(usualPrice(item) * lowest);
}
double highestPrice(int item) {
  return hundredths(usualPrice(item) * highest);
}

double priceOf(const GoodsSold& sold, int item, int64_t time) {
  constexpr double own = 0.2, shared = 0.1, spoils = 0.004;  // parts of the price
  const int group = goodsGroup(item);
  double change = 0;
  // Runs from the oldest hour to the current one, so that older news and sales fade once more at
  // each step. Ten sold this hour take 0.04 off the change, about 4% off the price before
  // clamping; an hour later 0.034 of it is left.
  for (int64_t hour = time / anHour - felt; hour <= time / anHour; ++hour)
    change = change * stays + own * news(item, hour) + shared * news(group, hour) -
             spoils * soldIn(sold, hour, item);
  return hundredths(usualPrice(item) * std::clamp(std::exp(change), lowest, highest));
}
