#include "inventory/stock.h"

#include <algorithm>

#include "core/CommonVariable.h"
#include "core/coloured.h"
#include "inventory/InventoryManager.h"

using Tarn::CommonVariable;

bool holds(const ItemCounts& cost) {
  return std::ranges::all_of(
      cost, [](const auto& one) { return InventoryManager::inquireAmount(one.first) >= one.second; });
}

std::string heldText(int held) {
  return held < 10000 ? str(held) : str(held / 1000, "K");
}

std::string stockText(int item, int needed) {
  const int held = InventoryManager::inquireAmount(item);
  const char* color = held >= needed ? CommonVariable::fontcolor_green : CommonVariable::fontcolor_red;
  return coloured(color, held) + str("/", needed);
}

int priceOfTime(int64_t seconds, int items, int rate) {
  if (items < 0 || rate < 0) return -1;
  const int64_t stretch = rate > 0 ? rate : std::max<int64_t>(seconds, 1);
  return int(std::min<int64_t>((seconds + stretch - 1) / stretch * items, INT32_MAX));
}

std::string priceText(int price, int item) {
  if (price < 0) return "";
  if (InventoryManager::inquireAmount(item) >= price) return str(price);
  return coloured(CommonVariable::fontcolor_red, price);
}
