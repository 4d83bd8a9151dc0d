#include "market/stock.h"

#include <algorithm>

#include "core/CommonVariable.h"
#include "core/coloured.h"
#include "market/InventoryManager.h"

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
