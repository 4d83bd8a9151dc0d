#include "inventory/TextMsgManager.h"

#include "building/UBuilding.h"
#include "core/tables/production.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"
#include "engine/press.h"
#include "engine/time.h"
#include "engine/touchedSeconds.h"
#include "inventory/InventoryManager.h"
#include "inventory/NotEnoughUIManager.h"
#include "main/MainButtonUi.h"
#include "production/BreedProduceIcon.h"
#include "task/Guide.h"
#include "ui/IconDrag.h"

MEMBERS(TextMsgManager, Component, Type, ProductType, Parent, longPressThreshold, ItemId, itemType, Init,
        CheckNotEnough, BreedShowUI, OnLongPress, CloseItemMessage, GetId, OnPointerDown, OnPointerUp, id,
        num, curryBuilding, BuildingType, windowType)

void TextMsgManager::Init(int itemId, int num, Ref<UBuilding> building, int type, int windowType) {
  HOTFIX(this, itemId, num, building, type, windowType);
  id = itemId;
  this->num = num;
  curryBuilding = building;
  BuildingType = type;
  this->windowType = windowType;
  isPressing = false;
}

// --- The finger ---

void TextMsgManager::OnPointerDown(const PointerEvent& event) {
  HOTFIX(this, event);
  isPressing = true;
  pressTime = -touchedSeconds(Time::delta);  // it was over before
  finger = event.touch;
  initialPosition = event.at;
}

void TextMsgManager::OnPointerUp(const PointerEvent& event) {
  HOTFIX(this, event);
  isPressing = false;
  if (std::exchange(isUIShow, false)) CloseItemMessage();
}

// A drag is watched and not taken: it belongs to the list around the cell, or to the product's own icon.
void TextMsgManager::frame(float seconds) {
  if (!isPressing) return;
  constexpr float steady = 10;  // interface units
  for (const Touch& touch : Input::touches())
    if (touch.id == finger && Vec2::distance(touch.at, initialPosition) > steady * Canvas::scale())
      return dragged();
  pressTime += touchedSeconds(seconds);
  if (pressTime >= longPressThreshold) OnLongPress();
}

void TextMsgManager::dragged() {
  isPressing = false;
  if (Type != product || ProductType == "Breed" || !CheckNotEnough(id)) return;
  notEnough()->ShowUI(ProductType);
  if (!Guide::guiding) endDrag();
}

// Of the product's icon, which would hang in the air behind what has opened.
void TextMsgManager::endDrag() {
  PointerEvent event;
  event.at = initialPosition;
  if (IconDrag* icon = get<IconDrag>()) icon->ExitPointer(event);
}

// --- What the player learns ---

void TextMsgManager::OnLongPress() {
  HOTFIX(this);
  isPressing = false;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (Guide::guiding || !main) return;
  if (Type == product) {
    main->openType1SkipUI(id, curryBuilding);
    endDrag();
  } else if (Type == needed && SynthesisJsonData::getItemData(id)) {
    main->openType2SkipUI(id, num, curryBuilding, windowType);
  } else {
    GetId();
    const int shown = Type == needed ? id : ItemId;
    if (shown == 0) return;
    isUIShow = true;
    main->openItemMessage(shown, object(), Type == needed ? 0 : itemType);
  }
  withholdClick(finger);  // who only looks wants to buy or claim nothing
}

void TextMsgManager::GetId() {
  HOTFIX(this);
  const Ref<SceneObject> parent = Parent ? Parent : Ref<SceneObject>(object());
  for (const auto& cell : parent->components()) {
    const Class& kind = cell->type();
    if (const Member* id = kind.find("itemId"); id && id->type)
      ItemId = int(id->type->get(id->field(&*cell)).whole());
    if (const Member* what = kind.find("itemType"); what && what->type)
      itemType = int(what->type->get(what->field(&*cell)).whole());
  }
}

void TextMsgManager::CloseItemMessage() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseItemMessage();
}

// --- What is missing for a product ---

Ref<NotEnoughUIManager> TextMsgManager::notEnough() const {
  return get<NotEnoughUIManager>();
}

bool TextMsgManager::CheckNotEnough(int id) {
  HOTFIX_VALUE(this, id);
  const Ref<NotEnoughUIManager> list = notEnough();
  if (!list) return false;
  list->ClearRewards();
  ItemCounts cost;
  if (ProductType == "Breed") cost[id] = get<BreedProduceIcon>()->CheckNeedFeedNum();
  if (const auto recipe = SynthesisJsonData::getItemData(id); recipe && ProductType == "Factory")
    cost = recipe->Cost();
  for (const auto& [item, count] : cost)
    if (const int missing = count - InventoryManager::inquireAmount(item); missing > 0)
      list->AddRewards(item, missing);
  return !list->GetRewardGroup.empty();
}

void TextMsgManager::BreedShowUI() {
  HOTFIX(this);
  if (Type == product && CheckNotEnough(id)) notEnough()->ShowUI(ProductType);
}
