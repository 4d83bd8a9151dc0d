#pragma once

#include <vector>

#include "engine/class.h"
#include "game/Market.names.h"

// A good of the market, and whether its price rises (0 or more) or falls.
struct priceChange {
  int itemId = 0;
  float price = 0;

  static void members(Class&);
};

// The goods of a group, in the order in which players can make them.
std::vector<priceChange> goodsOf(const MarketGroup& group);
