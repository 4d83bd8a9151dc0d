/*
 * Basic behaviour of a place in the queue: its icon, its lock with the price of opening it, and a
 * text that can rise from it. init sets the look for a state, and updateUnlockdata adds the price
 * for a locked place. A touch on a locked place goes to FactoryManager, unless an unlocking is
 * still being played. FactoryItemManager builds on this and adds clock and effects.
 */
#include "production/FactoryItemManagerPlus.h"

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/text.h"
#include "production/FactoryManager.h"
#include "production/FactorySwitch.h"
#include "toast/ToastManager.h"

MEMBERS(FactoryItemManagerPlus, Component, statusValue, icon, lockNode, mainNode, lockIcon, lockPrice,
        topPlate, bottomPlate, upgradeUnit, upgradeNum, tipcontent, init, initState, UpdatePlate,
        updateUnlockdata, addTipCall, showTextTip, OnPointerDown)

void FactoryItemManagerPlus::init(int id, int state) {
  HOTFIX(this, id, state);
  statusValue = state;
  // Lets the next addTipCall through again.
  showTipOver = false;
  icon->sprite = AssetsManager::LoadItemIcon(id);
  icon->object().setActive(state == Waiting);
  if (lockNode) lockNode->setActive(state == Locked);
  if (mainNode) mainNode->setActive(state != Locked);
}

// Only the state is kept here. The version in FactoryItemManager stores the times as well.
void FactoryItemManagerPlus::initState(int state, int64_t startTime, int64_t endTime) {
  HOTFIX(this, state, startTime, endTime);
  statusValue = state;
}

void FactoryItemManagerPlus::UpdatePlate(Ref<UBuilding> building) {
  HOTFIX(this, building);
  FactorySwitch& skin = *FactoryManager::instance->factorySwitch;
  // The first place to ask loads the skin, and the others find it ready. FactoryManager::instance
  // has to exist by now.
  if (!skin.top) skin.SwitchAtlas(building);
  if (topPlate) topPlate->sprite = skin.top;
  if (bottomPlate) bottomPlate->sprite = skin.bottom;
}

void FactoryItemManagerPlus::updateUnlockdata(int upgradeUnit, int upgradePrice) {
  HOTFIX(this, upgradeUnit, upgradePrice);
  this->upgradeUnit = upgradeUnit;
  // Kept for the touch: FactoryItemManager compares it with the player's stock before unlocking.
  // The picture and the text are optional parts of a template.
  upgradeNum = upgradePrice;
  if (lockIcon) lockIcon->sprite = AssetsManager::LoadItemIcon(upgradeUnit);
  if (lockPrice) lockPrice->setText(str(upgradePrice));
}

// The factory asks for the price, and whether the player means it.
void FactoryItemManagerPlus::OnPointerDown(const PointerEvent& event) {
  HOTFIX(this, event);
  // refusesNow is asked first, so during an unlocking a touch on any place brings the tip, even if
  // that place is not locked.
  if (!FactoryManager::refusesNow() && statusValue == Locked) FactoryManager::instance->requestUpgrade();
}

void FactoryItemManagerPlus::addTipCall(std::string content) {
  HOTFIX(this, content);
  // The first text wins: later ones are dropped until init runs again.
  if (std::exchange(showTipOver, true)) return;
  tipcontent = content;
  // The text waits in tipcontent, and the position is read when it appears, not when it was asked
  // for.
  later(0.1f, [this] { showTextTip(); });
}

void FactoryItemManagerPlus::showTextTip() {
  HOTFIX(this);
  if (ToastManager::Instance)
    ToastManager::Instance->createTextTip(object().worldPosition(), tipcontent, true);
}
