#pragma once

#include <cstdint>
#include <string>

#include "core/cost.h"

// What the player has, beside what something takes.

bool holds(const ItemCounts& cost);  // all of it
std::string heldText(int held);      // "9999", "12K"
// "12/5": what the player has, red when it is too little, and what is needed.
std::string stockText(int item, int needed);

// So many items for each started stretch of `rate` seconds; without a rate for all of them together. Below 0
// when the table says nothing.
int priceOfTime(int64_t seconds, int items, int rate);
// A price as players see it: red when they have less of the item. Empty for none.
std::string priceText(int price, int item);
