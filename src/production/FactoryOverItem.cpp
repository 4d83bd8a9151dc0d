#include "production/FactoryOverItem.h"

#include "core/AssetsManager.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "game/BuildingMsg.pb.h"
#include "net/messageValue.h"
#include "production/FactoryManager.h"

MEMBERS(FactoryOverItem, Component, index, itemId, itemNum, rewardExp, ItemIcon, init, initState, OnClickGet,
        OnPointerEnter)

void FactoryOverItem::init(const BuildingFactoryItem& info) {
  HOTFIX(this, info);
  itemId = info.itemid();
  itemNum = int(info.num());
  rewardExp = info.exp();
  ItemIcon->sprite = AssetsManager::LoadItemIcon(itemId);
}

void FactoryOverItem::initState(int index) {
  HOTFIX(this, index);
  this->index = index;
}

void FactoryOverItem::OnClickGet() {
  HOTFIX(this);
  if (FactoryManager::UnlockAnimationNum == 0) FactoryManager::instance->requestCollectData(index);
}

void FactoryOverItem::OnPointerEnter(const PointerEvent& event) {
  HOTFIX(this, event);
  if (!FactoryManager::refusesNow()) FactoryManager::instance->take(*this);
}
