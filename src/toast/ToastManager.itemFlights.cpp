// Where the things fly that the player gains.
#include "toast/ToastManager.h"

#include "core/MusicManager.h"
#include "core/ids.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"
#include "inventory/InventoryTip.h"
#include "main/MainMenuManager.h"
#include "main/UserInfo.h"
#include "toast/GetItem.h"
#include "toast/TextTip.h"
#include "ui/PoolMgr.h"

GetItem& ToastManager::takeCell(const Ref<SceneObject>& prefab) {
  SceneObject& cell = PoolMgr::GetInstance().GetObj(*prefab);
  cell.setParent(*Parent, Keep::Local);
  cell.setPosition({});
  return *cell.get<GetItem>();
}

void ToastManager::createGetItem(Ref<SceneObject> target, int itemId, int num) {
  HOTFIX(this, target, itemId, num);
  GetItem& cell = takeCell(getTipCellPrefab);
  switch (itemId) {
    case ItemId::experience:
      return cell.init(target, itemId, num, ExpNode, mine([=, this] { gainExperience(num); }));
    case ItemId::jewel:
      return cell.init(target, itemId, num, jewelNode, nullptr);
    default:
      cell.init(target, itemId, num, inventoryTip->icon, mine([this] { checkGetOver(); }));
      flyToBag(num);
  }
}

void ToastManager::createGetItem(Vec3 uiposition, int itemId, int num, float scale) {
  HOTFIX(this, uiposition, itemId, num, scale);
  const auto fly = [&](Ref<SceneObject> place) { createGetItem(uiposition, itemId, num, place, scale); };
  switch (itemId) {
    case ItemId::jewel:
      return fly(jewelNode);
    case ItemId::coin:
    case ItemId::cloudCoin:
      return fly(GoldNode);
    case ItemId::experience:
      gainExperience(num);
      return fly(ExpNode);
    case ItemId::partner:
      return fly(MainMenuManager::instance->btnHero);
    default:
      takeCell(getTipCellPrefab).init(uiposition, itemId, num, inventoryTip->icon, scale, mine([this] {
                                        checkGetOver();
                                      }));
      flyToBag(num);
  }
}

void ToastManager::createGetItem(Vec3 uiposition, int itemId, int num, Ref<SceneObject> target, float scale) {
  HOTFIX(this, uiposition, itemId, num, target, scale);
  takeCell(getTipCellPrefab).init(uiposition, itemId, num, target, scale, nullptr);
}

void ToastManager::createGetItemTipFormInventory(int itemId, int num, float Scale, Action callback) {
  HOTFIX(this, itemId, num, Scale, callback);
  const auto fly = [&](Ref<SceneObject> place, Action done) {
    takeCell(getTipMsgCellPrefab).init(itemId, num, place, tipMsgNum++, Scale, std::move(done));
  };
  switch (itemId) {
    case ItemId::jewel:
      return fly(jewelNode, nullptr);
    case ItemId::coin:
    case ItemId::cloudCoin:
      return fly(GoldNode, std::move(callback));
    case ItemId::commemorative:
      fly(inventoryTip->icon, mine([this] { checkGetOver(); }));
      return flyToBag(num);
    case ItemId::recycling:
      return fly(InventoryManager::instance ? InventoryManager::instance->recycleIcon : nullptr,
                 std::move(callback));
  }
}

void ToastManager::createGetItemTipFormRecommendTask(int itemId, int num, Ref<SceneObject> BonusPoints,
                                                     Ref<SceneObject> FlyItemSwitchPos, Sprite spr,
                                                     float Scale, Action callback) {
  HOTFIX(this, itemId, num, BonusPoints, FlyItemSwitchPos, spr, Scale, callback);
  const auto fly = [&](Ref<SceneObject> place, Action done) {
    takeCell(getTipMsgCellPrefab)
        .initRecommendCell(BonusPoints->worldPosition(), itemId, num, place, FlyItemSwitchPos, spr, Scale,
                           std::move(done));
  };
  switch (itemId) {
    case ItemId::jewel:
      return fly(jewelNode, nullptr);
    case ItemId::experience:
      return fly(ExpNode, mine([=, this] { gainExperience(num); }));
    case ItemId::cloudCoin:
      return fly(DWCoinNode, nullptr);
  }
}

void ToastManager::gainExperience(int num) {
  if (const Ref<UserInfo> bar = UserInfo::instance)
    InventoryTip::OpenAddNum(bar->addExp->object(), bar->lastExpPos, num);
}

// --- The warehouse shows itself while goods fly there ---

void ToastManager::flyToBag(int num) {
  ++getNum;
  checkInventoryTipShow(num);
}

void ToastManager::checkInventoryTipShow(int itemNum) {
  HOTFIX(this, itemNum);
  inventoryTip->show();
  if (itemNum > 0)
    InventoryTip::OpenAddNum(inventoryTip->addNum->object(), InventoryTip::lastAddPos, itemNum);
}

void ToastManager::checkGetOver() {
  HOTFIX(this);
  getNum = std::max(getNum - 1, 0);
  if (getNum == 0) inventoryTip->hide();
  MusicManager::play(Sound::itemBag);
}

// --- Texts ---

void ToastManager::createTextTip(Vec3 uiposition, std::string content, bool trackcd) {
  HOTFIX(this, uiposition, content, trackcd);
  constexpr float apart = 0.5f;
  const float delay = trackcd ? std::max(textTipCDTime, 0.f) : 0;
  if (trackcd) textTipCDTime = delay + apart;
  copy(*textTipPrefab, &*Parent).get<TextTip>()->init(content, uiposition, 0, delay, nullptr);
}
