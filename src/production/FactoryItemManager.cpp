/*
 * Shows one place of production with its own countdown, price, label and effects, and passes
 * touches on to FactoryManager. init sets the look for a state, and initState has to follow with
 * the index and the times, which init leaves alone. While something is being made, frame calls
 * updateTime, which also renews the price that onClickSpeedUp checks. When the countdown is over,
 * fresh data is requested once, and only the next initState allows another request.
 */
#include "production/FactoryItemManager.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/timeText.h"
#include "core/tip.h"
#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/particles.h"
#include "engine/pointer.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"
#include "inventory/stock.h"
#include "net/NetManager.h"
#include "production/FactoryManager.h"
#include "toast/ToastManager.h"

MEMBERS(FactoryItemManager, FactoryItemManagerPlus, index, buildingId, startTime, endTime, price, unitId,
        mask, statusBoard, speedUpUnitImg, timeUI, statusTip, speedUpPriceNum, timeBoard, completeTip,
        speedUpNode, effectParent, basePlate, (init, void(int, int, int)),
        (initState, void(int, int, int64_t, int64_t)), timeCal, ShowEffects, CloseAllEffects, onClickSpeedUp,
        updateTime, OnPointerDown)

using Tarn::CommonVariable;

void FactoryItemManager::init(int id, int state, int buildingId) {
  HOTFIX(this, id, state, buildingId);
  // Has to come first: it loads the icon that the mask copies below, and it shows the icon for
  // waiting products alone, which the next lines widen to those being made or finished.
  FactoryItemManagerPlus::init(id, state);
  this->buildingId = buildingId;
  const bool making = state == Making, waiting = state == Waiting;
  icon->object().setActive(making || waiting || state == Finished);
  mask->sprite = icon->sprite;
  // A full mask covers the whole icon. updateTime then lowers it as the work goes on.
  mask->fillAmount = 1;
  mask->object().setActive(making || waiting);
  timeUI->setText("");
  timeBoard->setActive(making);
  completeTip->setActive(state == Finished);
  unitId = CommonVariable::g_synthesis_time_unit;
  if (unitId >= 0) speedUpUnitImg->sprite = AssetsManager::LoadItemIcon(unitId);
  speedUpNode->setActive(false);
  showLook(state);
  // For a locked place the effect is the unlocking itself, which belongs to the touch and not to
  // drawing.
  if (state != Locked) ShowEffects(state, nullptr);
}

void FactoryItemManager::initState(int index, int state, int64_t startTime, int64_t endTime) {
  HOTFIX(this, index, state, startTime, endTime);
  FactoryItemManagerPlus::initState(state, startTime, endTime);
  this->index = index;
  this->startTime = startTime;
  this->endTime = endTime;
  // New times have come, so their end may be reported again.
  checkstatuslock = false;
}

void FactoryItemManager::showLook(int state) {
  struct Look {
    const char *text, *color, *outline;
    size_t plate;
  };
  using Colors = CommonVariable;
  // The order is that of the states: making 0, finished 1, waiting 2, locked 3, empty 4. The last
  // number picks the picture in basePlate.
  static constexpr Look looks[] = {
      {"制作中", Colors::fontcolor_white, Colors::outline_green, 2},
      {"已完成", Colors::fontcolor_white, Colors::outline_yellow, 0},
      {"待制作", Colors::fontcolor_white, Colors::fontcolor_bulle, 1},
      {"解锁", Colors::Tip_black, nullptr, 3},
      {"添加", Colors::Tip_green, nullptr, 2},
  };
  // A state outside the table takes the nearest row: -1 looks like making, 9 like empty.
  const Look& look = looks[std::clamp(state, 0, 4)];
  statusTip->setText(look.text);
  statusTip->color = utils::getColorFromString(look.color);
  statusTip->outline = look.outline ? utils::getColorFromString(look.outline) : Color{0, 0, 0, 0};
  if (look.plate < basePlate.size()) statusBoard->sprite = basePlate[look.plate];
}

// --- Time ---

void FactoryItemManager::frame(float) {
  if (statusValue == Making) updateTime();
}

void FactoryItemManager::updateTime() {
  HOTFIX(this);
  // Times of -1 mean that there is no clock, so there is nothing to shorten either.
  if (startTime < 1 || endTime < 1) return speedUpNode->setActive(false);
  const int64_t whole = std::max<int64_t>(endTime - startTime, 1);
  // The added second makes the place finish one second after endTime: with an end of 100, 1 is
  // left at 100 and 0 at 101. From a start of 40, the clock at 70 leaves 31 of 60, a mask just
  // over half full. The clamp keeps the first moment at 60 instead of 61.
  const int64_t left = std::clamp<int64_t>(endTime - Net::Connection::now() + 1, 0, whole);
  mask->fillAmount = float(left) / float(whole);
  timeUI->setText(left ? largestPart(left, units) : "");
  speedUpNode->setActive(left > 0);
  if (left > 0) {
    price =
        priceOfTime(left, CommonVariable::g_synthesis_time_price, CommonVariable::g_synthesis_time_pricerate);
    speedUpPriceNum->setText(priceText(price, unitId));
  } else if (!std::exchange(checkstatuslock, true) && FactoryManager::instance) {
    // frame comes back here until new data arrives. The lock taken above keeps that to one
    // request.
    FactoryManager::instance->requestDataUpdate(true);
  }
}

void FactoryItemManager::timeCal(int64_t lefttime) {
  HOTFIX(this, lefttime);
  // Hours are left out when they are zero: 125 seconds read "02 : 05".
  const int64_t hours = lefttime / 3600 % 24;
  timeUI->setText(str(hours ? twoDigits(hours) + " : " : "", twoDigits(lefttime / 60 % 60), " : ",
                      twoDigits(lefttime % 60)));
}

// --- Effects ---

void FactoryItemManager::CloseAllEffects() {
  HOTFIX(this);
  for (const Ref<SceneObject>& effect : effectParent->children()) effect->setActive(false);
}

void FactoryItemManager::ShowEffects(int state, std::function<void()> callback) {
  HOTFIX(this, state, callback);
  constexpr float unlocking = 0.8f;  // seconds
  CloseAllEffects();
  // The numbers are the positions of the children in effectParent. Waiting and empty places have
  // no effect, so for them the old ones are just switched off.
  const int effect = state == Making ? 1 : state == Finished ? 0 : state == Locked ? 2 : -1;
  if (effect < 0 || effect >= effectParent->childCount()) return;
  SceneObject& shown = effectParent->child(effect);
  shown.setActive(true);
  Particles::playAll(shown);
  // Only the unlocking ends by itself, and only then is the callback called. For other states it
  // is dropped.
  if (state == Locked)
    later(unlocking, [=, this] {
      CloseAllEffects();
      if (callback) callback();
    });
}

// --- Under the finger ---

void FactoryItemManager::onClickSpeedUp() {
  HOTFIX(this);
  // The price is 0 until updateTime has worked it out, so a click before that does nothing.
  if (buildingId < 1 || price < 1 || !FactoryManager::instance) return;
  if (InventoryManager::inquireAmount(unitId) < price) return ToastManager::tip(Tip::notEnough);
  FactoryManager::instance->requestSpeedUp(false, false, 0);
}

void FactoryItemManager::OnPointerDown(const PointerEvent& event) {
  HOTFIX(this, event);
  if (!FactoryManager::instance) return;
  if (statusValue == Finished) return FactoryManager::instance->requestCollectData(index);
  if (statusValue != Locked) return;
  // At least one unit is required, even if the price is still 0.
  if (InventoryManager::inquireAmount(upgradeUnit) < std::max(upgradeNum, 1))
    return ToastManager::tip(Tip::notEnough);
  // The lock vanishes at once, but the request goes out after the effect. The manager is looked up
  // again then, because it may be gone by that time.
  if (lockNode) lockNode->setActive(false);
  ShowEffects(Locked, [] {
    if (FactoryManager::instance) FactoryManager::instance->requestUpgrade();
  });
}
