#include "logistics/TrainOverItem.h"

#include "core/UserData.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"
#include "game/Exchange.pb.h"
#include "inventory/InventoryManager.h"
#include "logistics/Train.h"
#include "logistics/TrainBody.h"
#include "map/UTouchManager.h"
#include "task/Guide.h"

MEMBERS(TrainOverItem, Component, body, chooseThis, OnPointerClick, OnPointerDown, OnPointerEnter,
        OnPointerExit, touched, fits, collect)

void TrainOverItem::OnPointerClick(const PointerEvent& event) {
  HOTFIX(this, event);
  chooseThis = true;
}
void TrainOverItem::OnPointerDown(const PointerEvent& event) {
  HOTFIX(this, event);
  if (Train::instance) Train::instance->bagMax = false;
  chooseThis = true;
}
void TrainOverItem::OnPointerEnter(const PointerEvent& event) {
  HOTFIX(this, event);
  chooseThis = true;
}
void TrainOverItem::OnPointerExit(const PointerEvent& event) {
  HOTFIX(this, event);
  chooseThis = false;
}

void TrainOverItem::frame(float) {
  if (!chooseThis || !Train::instance || Train::instance->bagMax || !touched()) return;
  const bool unloading = body->state == TrainState::Unloading || body->state == TrainState::Back;
  if (!unloading || !body->isFull() || !body->pressable()) return;
  if (ItemJsonData::getItemData(body->getItem()->itemid())) collect();
}

bool TrainOverItem::touched() {
  HOTFIX_VALUE(this);
  return Tarn::UTouchManager::fingerIsDown() &&
         Tarn::UTouchManager::CheckGUIRaycastCollectObjects(Input::touches()[0].at, object());
}

bool TrainOverItem::fits() {
  HOTFIX_VALUE(this);
  const auto item = body->getItem();
  if (Guide::guiding || ItemJsonData::getItemData(item->itemid())->occupation_warehouse != 1) return true;
  return InventoryManager::nowtotalnum + item->num() <=
         Tarn::UserData::itemBagNum + Tarn::UserData::itemBagNumTemp;
}

void TrainOverItem::collect() {
  HOTFIX(this);
  fits() ? body->fetch() : Train::instance->blockCollecting();
}
