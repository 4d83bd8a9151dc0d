// The machine of a factory, the queue behind it and the shelf, as the server tells them.
#include "production/FactoryManager.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "engine/hotfix.h"
#include "engine/tween.h"
#include "game/BuildingMsg.pb.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "production/FactoryOverItem.h"
#include "production/FactorySwitch.h"
#include "production/Machine.h"
#include "production/workplace.h"
#include "ui/itemCell.h"

using Slot = FactoryItemManagerPlus;

// --- Its places ---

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
    place.UpdatePlate(operaBuilding);
    if (i > 0) {
      makingContent->child(i - 1).setActive(true);
      makingContent->child(i - 1).child(0).setActive(i != nowcount);  // what can't be used yet has no shadow
    }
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

void FactoryManager::updateFactory(Shared<const BuildingFactoryRes> data) {
  HOTFIX(this, data);
  if (!operaBuilding || operaBuilding->id != data->buildingid()) return;
  const int things = data->has_synthesisdata() + data->waitlist_size() + data->finishlist_size();
  const size_t gone = std::min(size_t(told(things)), leaving.size());
  leaving.erase(leaving.begin(), leaving.begin() + gone);
  const int64_t end = data->has_synthesisdata() ? data->synthesisdata().endtime() : 0;
  const auto answered = [&](const auto& paid) {
    return paid.first.first == buildingId && paid.first.second != end;
  };
  std::erase_if(hurried, answered);
  currentData = data;
  seen = operaBuilding->factoryData;
  draw();
}

// What has come while the window was on its way.
void FactoryManager::updateFactory() {
  HOTFIX(this);
  if (!operaBuilding) return;
  if (const auto& told = operaBuilding->factoryData; told && (!currentData || told != seen))
    updateFactory(told);
  else if (recheckLevelInfo)
    draw();
}

// As it will be when the server has heard everything.
void FactoryManager::draw() {
  const BuildingFactoryRes& data = currentData ? *currentData : BuildingFactoryRes::default_instance();
  drawShelf();
  finishNum = data.finishlist_size();
  if (data.waitlist_size() && !autoNext) timeCheck = false;
  int occupied = 0;
  if (data.has_synthesisdata())
    updateFactoryItem(productOf(data.synthesisdata().synthesisid()), occupied++, Slot::Making,
                      &data.synthesisdata());
  for (const int recipe : data.waitlist())
    updateFactoryItem(productOf(recipe), occupied++, Slot::Waiting, nullptr);
  for (const Order& order : orders) drawOrder(order, occupied++);
  updateItemInfo();
  timeCheck = autoNext = false;
  arrangeSlots(occupied);
}

void FactoryManager::updateFactoryItem(const BuildingFactoryItem& info, int index) {
  HOTFIX(this, info, index);
  FactoryOverItem* product = onShelf(index);
  if (!product) return;
  product->init(info);
  product->initState(index);
  if (!product->object().active()) popIn(product->object(), 0);
  product->object().setActive(true);
}

void FactoryManager::updateFactoryItem(int itemId, int index, int state, const SynthesisData* synthesisData) {
  HOTFIX(this, itemId, index, state, synthesisData);
  Slot& place = slot(index);
  place.init(itemId, state);
  if (!synthesisData) return place.initState(state, -1, -1);
  place.initState(state, synthesisData->starttime() / 1000, synthesisData->endtime() / 1000);
  if (state == Slot::Making && (timeCheck || autoNext)) tellSavedTime(place, *synthesisData);
}

void FactoryManager::tellSavedTime(Slot& machine, const SynthesisData& job) {
  const std::string text = savedTimeText(job);
  if (!text.empty() && Net::Connection::now() - 1 < job.endtime() / 1000) machine.addTipCall(text);
}

// --- What the player has just started ---

bool FactoryManager::addNewWork(int synthesisId) {
  HOTFIX_VALUE(this, synthesisId);
  int index = 0;
  while (index < nowcount && slot(index).statusValue != Slot::Empty) ++index;
  const auto recipe = SynthesisJsonData::getSynthesisData(synthesisId);
  if (index >= nowcount || !recipe) return false;
  takeMaterials(recipe->Cost());
  drawOrder({synthesisId, Net::Connection::now()}, index);
  return true;
}

void FactoryManager::drawOrder(const Order& order, int index) {
  const auto recipe = SynthesisJsonData::getSynthesisData(order.recipe);
  SynthesisData job;
  job.set_synthesisid(order.recipe);
  job.set_starttime(order.since * 1000);
  job.set_endtime((order.since + recipe->F_time) * 1000 + 1);
  updateFactoryItem(recipe->F_item_id, index, index == 0 ? Slot::Making : Slot::Waiting, &job);
}
