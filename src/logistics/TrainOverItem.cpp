#include "logistics/TrainOverItem.h"

#include "core/UserData.h"
#include "core/tables/item.h"
#include "engine/pointer.h"
#include "game/Exchange.pb.h"
#include "logistics/Train.h"
#include "logistics/TrainBody.h"
#include "map/UTouchManager.h"
#include "market/InventoryManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"

MEMBERS(TrainOverItem, Component, body, chooseThis)

void TrainOverItem::OnPointerClick(const PointerEvent&) {
  chooseThis = true;
}
void TrainOverItem::OnPointerDown(const PointerEvent&) {
  if (Train::instance) Train::instance->bagMax = false;
  chooseThis = true;
}
void TrainOverItem::OnPointerEnter(const PointerEvent&) {
  chooseThis = true;
}
void TrainOverItem::OnPointerExit(const PointerEvent&) {
  chooseThis = false;
}

void TrainOverItem::frame(float) {
  if (!chooseThis || !Train::instance || Train::instance->bagMax || !touched()) return;
  const bool unloading = body->state == TrainState::Unloading || body->state == TrainState::Back;
  if (!unloading || !body->isFull() || !body->pressable()) return;
  if (!ItemJsonData::getItemData(body->getItem()->itemid())) return;
  fits() ? collect() : Train::instance->blockCollecting();
}

bool TrainOverItem::touched() const {
  const auto& touches = Input::touches();
  return !touches.empty() && touches[0].phase != TouchPhase::Ended &&
         touches[0].phase != TouchPhase::Canceled &&
         Tarn::UTouchManager::CheckGUIRaycastCollectObjects(touches[0].at, object());
}

bool TrainOverItem::fits() const {
  const TrainItem& item = *body->getItem();
  if (Guide::guiding || ItemJsonData::getItemData(item.itemid())->occupation_warehouse != 1) return true;
  return InventoryManager::nowtotalnum + item.num() <=
         Tarn::UserData::itemBagNum + Tarn::UserData::itemBagNumTemp;
}

// It is not fetched again before the server has answered.
void TrainOverItem::collect() {
  if (!body->requestExchangeItem()) return;
  body->SetItemInteract(false);
  body->showGetItem();
  body->hideGoods();
}
