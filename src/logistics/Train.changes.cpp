// What is seen when one of the station's lines has changed: goods drop into carriages, doors close, trains
// leave and come back.
#include "logistics/Train.h"

#include <algorithm>

#include "core/CommonVariable.h"
#include "engine/hotfix.h"
#include "game/Exchange.pb.h"
#include "logistics/TrainBody.h"
#include "logistics/TrainMap.h"
#include "logistics/TrainPort.h"
#include "task/Guide.h"

void Train::changed(Line line) {
  line->state() == TrainState::Back ? arrive(line) : settle(line);
  const size_t place = size_t(line->id() - 1);
  if (place < lastInfos.size()) lastInfos[place] = line;
  updateRedDot(nullptr);
}

// The first carriage of the line for which the server has been asked tells what has become of it.
void Train::settle(Line line) {
  std::erase_if(operBodyList, [](const Ref<TrainBody>& one) { return !one || !one->asked.waits(); });
  const auto asked =
      std::ranges::find(operBodyList, line->id(), [](const auto& one) { return one->getTrainId(); });
  if (asked == operBodyList.end()) return refresh(line);
  const Ref<TrainBody> wagon = *asked;
  operBodyList.erase(asked);
  wagon->asked.answered();
  const int place = wagon->getIndex() - 1;
  const bool known = place < line->items_size(), full = known && line->items(place).isfull();
  const bool loaded = line->state() == TrainState::Away || full;
  const bool unloaded = line->state() == TrainState::Loading || (wagon->isFull() && known && !full);
  const bool waited = wagon->state == TrainState::Loading;
  if (waited ? !loaded || line->state() == TrainState::Unloading : !unloaded) return refresh(line);
  waited ? load(wagon, line) : unload(wagon, line);
}

void Train::refresh(Line line) {
  if (TrainPort* panel = panelOf(line->id())) panel->release();
  updateTrainPort(line);
  if (const Ref<TrainMap> map = TrainMap::GetInstance()) map->UpdateTrainBody(line);
}

// --- Loading, and the way out ---

void Train::load(Ref<TrainBody> wagon, Line line) {
  constexpr float settles = 1.35f;  // seconds for the last one to land and the door to close
  constexpr int most = 30;          // that are worth watching
  const int goods = std::clamp(int(wagon->getItem()->num()), 1, most);
  wagon->SetItemInteract(false);
  wagon->itemnum = goods;
  later(itemDelay * float(goods - 1) + settles, [=, this] {
    const Ref<TrainMap> map = TrainMap::GetInstance();
    if (!map) return;
    line->state() == TrainState::Away ? map->leave(line, trainOutTime, trainOutCur)
                                      : map->UpdateTrainBody(line);
  });
  const auto landed = mine([=, this] {
    if (wagon->itemnum == 0) wagon->CloseDoor(true, mine([=, this] { depart(line); }));
  });
  for (int i = 0; i < goods; ++i)
    wagon->CreateItem(itemDelay * float(i), i + 1 < goods ? TrainBody::Action() : landed);
  wagon->showGoods(false);
  Guide::did(Act::WagonFilled);
}

void Train::depart(Line line) {
  TrainPort* panel = panelOf(line->id());
  if (line->state() != TrainState::Away || !panel) return;
  Guide::did(Act::TrainLeaves);
  panel->pullOut(panel->GetOutStation(), mine([=, this] {
                   updateTrainPort(line);
                   Guide::did(Act::TrainLeft);
                 }));
}

// --- Unloading, and the next train ---

void Train::unload(Ref<TrainBody> wagon, Line line) {
  if (const Ref<TrainMap> map = TrainMap::GetInstance()) map->UpdateTrainBody(line);
  wagon->CloseDoor(false, mine([=, this] { replace(line); }));
}

void Train::replace(Line line) {
  constexpr float seconds = 2;
  TrainPort* panel = panelOf(line->id());
  if (line->state() != TrainState::Loading || !panel) return;
  panel->pullOut(panel->GetIntStation(), mine([=, this] {
                   updateTrainPort(line);
                   Guide::did(Act::TrainReplaced);
                   panel->pullIn(panel->GetIntStation(), seconds, false);
                 }));
}

// It comes back from where it has gone to.
void Train::arrive(Line line) {
  constexpr float seconds = 1.8f;
  TrainPort* panel = panelOf(line->id());
  if (panel) {
    updateTrainPort(line);
    Guide::did(Act::TrainArrived);
    panel->pullIn(panel->GetOutStation(), seconds, true);
  }
  if (const Ref<TrainMap> map = TrainMap::GetInstance()) map->arrive(line);
}
