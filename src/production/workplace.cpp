#include "production/workplace.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "building/buildingLevel.h"
#include "core/tables/production.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/InventoryManager.h"

// --- Its places ---

Places placesOf(const UBuilding& building) {
  const auto level = levelOf(building);
  if (!level) return {};
  Places places;
  places.most = topCapacity(*level);
  places.now = level->F_upgrade_cost.empty() ? places.most : level->F_capacity;
  ItemCounts cost;
  readCostWithoutFailures(level->F_upgrade_cost, cost);
  if (!cost.empty()) std::tie(places.unit, places.price) = *cost.begin();
  return places;
}

bool speedUp(Net::Awaited& asked, int building, int place, bool video, bool vouchers, int item) {
  enum { currency = 0, watched = 1, voucher = 2 };
  BuildingAccelerateReq request;
  request.set_id(building);
  request.set_index(place);
  request.set_repaytype(video ? watched : vouchers ? voucher : currency);
  request.set_repayoption(item);
  return asked.send(request);
}

void speedUpForVideo(int building, int place) {
  Net::Awaited once;
  speedUp(once, building, place, true, false, 0);
}

// --- What is made ---

int productOf(int recipe) {
  const auto row = SynthesisJsonData::getSynthesisData(recipe);
  return row ? int(row->F_item_id) : -1;
}

ItemCounts materialsOf(std::span<const Order> orders) {
  ItemCounts materials;
  for (const Order& order : orders)
    if (const auto row = SynthesisJsonData::getSynthesisData(order.recipe))
      for (const auto& [item, count] : row->Cost()) materials[item] += count;
  return materials;
}

void takeMaterials(const ItemCounts& cost) {
  for (const auto& [item, count] : cost)
    if (double* held = InventoryManager::itemDic.get(item)) *held = std::max(0.0, *held - count);
}

std::string savedTimeText(const SynthesisData& job) {
  const auto recipe = SynthesisJsonData::getSynthesisData(job.synthesisid());
  const int64_t takes = job.endtime() / 1000 - job.starttime() / 1000;
  if (!recipe || takes >= recipe->F_time - 1) return "";
  return job.starttime() >= job.endtime() ? "生产立即完成"
                                          : str("生产时间减少", recipe->F_time - takes, "秒");
}
