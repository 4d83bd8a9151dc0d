// The machine of a factory, the queue behind it and the shelf, as the server tells them.
#include <algorithm>

#include "building/UBuilding.h"
#include "building/buildingLevel.h"
#include "core/cost.h"
#include "core/tables/building.h"
#include "engine/hotfix.h"
#include "engine/tween.h"
#include "game/BuildingMsg.pb.h"
#include "market/InventoryManager.h"
#include "net/NetManager.h"
#include "production/FactoryManager.h"
#include "production/FactoryOverItem.h"
#include "production/FactorySwitch.h"
#include "production/Machine.h"
#include "ui/itemCell.h"

using Slot = FactoryItemManagerPlus;

namespace {

int productOf(int recipe) {
  const auto row = SynthesisJsonData::getSynthesisData(recipe);
  return row ? int(row->F_item_id) : -1;
}

}  // namespace

// --- Its places ---

void FactoryManager::checkLevelInfo() {
  HOTFIX(this);
  if (!operaBuilding) return;
  maxcount = nowcount = 0;
  const auto level = levelOf(*operaBuilding);
  if (!level) return;
  maxcount = topCapacity(*level);
  nowcount = level->F_upgrade_cost.empty() ? maxcount : level->F_capacity;
  ItemCounts cost;
  readCostWithoutFailures(level->F_upgrade_cost, cost);
  if (!cost.empty()) std::tie(upgradeUnit, upgradePrice) = *cost.begin();
}

// Each place of the queue stands on the belt: first its shadow, then its crate.
Slot& FactoryManager::slot(int index) {
  if (index == 0) return *factorySwitch->machineObject->get<Machine>();
  while (int(slots.size()) < index) {
    SceneObject& holder = cellAt(*makingContent, int(slots.size()));
    slots.push_back(holder.child(1).get<Slot>());
  }
  return *slots[size_t(index) - 1];
}

// What is free, the next place with its price, and nothing of those that come later.
void FactoryManager::arrangeSlots(int occupied) {
  recheckLevelInfo = false;
  checkLevelInfo();
  const int shown = std::min(nowcount + 1, maxcount);
  for (int i = 0; i < shown; ++i) {
    Slot& place = slot(i);
    place.UpdatePlate();
    if (i > 0) makingContent->child(i - 1).setActive(true);
    if (i == nowcount) {
      place.init(-1, Slot::Locked);
      place.updateUnlockdata(upgradeUnit, upgradePrice);
    } else if (i >= occupied) {
      place.init(-1, Slot::Empty);
    }
  }
  endCells(*makingContent, std::max(shown - 1, 0));
}

bool FactoryManager::checkFull() {
  HOTFIX_VALUE(this);
  for (int i = 0; i < nowcount; ++i)
    if (slot(i).statusValue == Slot::Empty) return false;
  return true;
}

// --- What the server tells ---

void FactoryManager::updateFactory(std::shared_ptr<const BuildingFactoryRes> data) {
  HOTFIX(this, data);
  if (!operaBuilding || operaBuilding->id != data->buildingid()) return;
  currentData = data;
  draw(*data);
}

// What has come while the window was on its way.
void FactoryManager::updateFactory() {
  HOTFIX(this);
  if (!operaBuilding) return;
  if (const auto& told = operaBuilding->factoryData; told && told != currentData)
    updateFactory(told);
  else if (recheckLevelInfo)
    redraw();
}

void FactoryManager::redraw() {
  draw(currentData ? *currentData : BuildingFactoryRes());
}

void FactoryManager::draw(const BuildingFactoryRes& data) {
  for (int i = 0; i < OverContent->childCount(); ++i) {
    FactoryOverItem& product = *onShelf(i);
    const bool there = i < data.finishlist_size() && !std::ranges::count(getIndexList, i);
    if (there) {
      product.init(data.finishlist(i));
      product.initState(i);
    }
    if (there && !product.object().active()) popIn(product.object(), 0);
    product.object().setActive(there);
  }
  if (data.waitlist_size() && !autoNext) timeCheck = false;
  int occupied = 0;
  if (data.has_synthesisdata())
    updateFactoryItem(productOf(data.synthesisdata().synthesisid()), occupied++, Slot::Making,
                      &data.synthesisdata());
  for (const int recipe : data.waitlist())
    updateFactoryItem(productOf(recipe), occupied++, Slot::Waiting, nullptr);
  updateItemInfo();
  timeCheck = autoNext = false;
  arrangeSlots(occupied);
}

void FactoryManager::updateFactoryItem(int itemId, int index, int state, const SynthesisData* job) {
  Slot& place = slot(index);
  place.init(itemId, state);
  if (!job) return place.initState(state, -1, -1);
  place.initState(state, job->starttime() / 1000, job->endtime() / 1000);
  if (state == Slot::Making && (timeCheck || autoNext)) tellSavedTime(place, *job);
}

// Buffs and helpers may have made it shorter than the recipe says.
void FactoryManager::tellSavedTime(Slot& machine, const SynthesisData& job) {
  const auto recipe = SynthesisJsonData::getSynthesisData(job.synthesisid());
  const int64_t takes = job.endtime() / 1000 - job.starttime() / 1000;
  if (!recipe || takes >= recipe->F_time - 1) return;
  if (Net::Connection::now() - 1 >= job.endtime() / 1000) return;
  machine.addTipCall(job.starttime() >= job.endtime() ? "生产立即完成"
                                                      : str("生产时间减少", recipe->F_time - takes, "秒"));
}

// --- What the player has just started ---

bool FactoryManager::addNewWork(int synthesisId) {
  HOTFIX_VALUE(this, synthesisId);
  int index = 0;
  while (index < nowcount && slot(index).statusValue != Slot::Empty) ++index;
  const auto recipe = SynthesisJsonData::getSynthesisData(synthesisId);
  if (index >= nowcount || !recipe) return false;
  for (const auto& [item, count] : recipe->Cost())
    if (double* held = InventoryManager::itemDic.get(item)) *held = std::max(0.0, *held - count);

  const int64_t now = Net::Connection::now();
  SynthesisData job;
  job.set_synthesisid(synthesisId);
  job.set_starttime(now * 1000);
  job.set_endtime((now + recipe->F_time) * 1000 + 1);
  updateFactoryItem(recipe->F_item_id, index, index == 0 ? Slot::Making : Slot::Waiting, &job);
  return true;
}
