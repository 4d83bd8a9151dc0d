#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <vector>

// What the market sells, and for how much jade. Prices change with every hour, all goods of a group a little
// together, and return to what is usual. Whoever sells much of one thing spoils its price for a while.

std::set<int> goodsGroups();
std::vector<int> goodsOf(int group);
int goodsGroup(int item);  // 0 for what isn't sold
int unlockLevel(int item);

using GoodsSold = std::map<int64_t, std::map<int, int>>;  // units by hour and item
void noteSale(GoodsSold& sold, int item, int64_t time, int count);

double usualPrice(int item);
double lowestPrice(int item);
double highestPrice(int item);
double priceOf(const GoodsSold& sold, int item, int64_t time);  // ms since 1970

double hundredths(double number);  // rounded to them
