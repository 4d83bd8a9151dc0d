#pragma once

#include <set>

#include "tests/support/town.h"

// What stands where, as the server and as the game have it.
using Places = std::set<std::tuple<int, int, int, int>>;
inline Places drawn() {
  Places all;
  for (const auto& [id, one] : UBuildingManager::buildingDic)
    if (!one->isPlot()) all.insert({id, one->buildingType, one->dx, one->dy});
  return all;
}
inline Places owned(Player& owner) {
  Places all;
  for (const auto& [id, one] : owner.of<Standing>().buildings) all.insert({id, one.type, one.x, one.y});
  return all;
}
