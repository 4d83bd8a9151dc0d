/*
 * Shows what a machine is doing and counts down its product. init sets pictures and animation by
 * state, initState brings the times, and frame calls updateTime for as long as speedUpNode is
 * active. When the time is up, finish ends the count by switching that node off. shownTime limits
 * the redrawing to once a second, and askedFor keeps the same end from being asked about twice.
 */
#include "production/Machine.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/timeText.h"
#include "engine/button.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/stock.h"
#include "net/NetManager.h"
#include "production/FactoryManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"

MEMBERS(Machine, FactoryItemManagerPlus, itemId, startTime, endTime, unitId, animation, mask, timeUI,
        speedUpNode, btnSpeedUp, idleTip, speedUpUnitImg, speedUpPriceNum, machineAnim, onClickSpeedUp, init,
        initState, updateTime, showTextTip)

using Tarn::CommonVariable;

void Machine::init(int id, int state) {
  HOTFIX(this, id, state);
  FactoryItemManagerPlus::init(id, state);
  itemId = id;
  unitId = CommonVariable::g_synthesis_time_unit;
  if (unitId >= 0) speedUpUnitImg->sprite = AssetsManager::LoadItemIcon(unitId);
  const bool making = state == Making;
  speedUpNode->setActive(making);
  idleTip->setActive(state == Empty);
  mask->sprite = icon->sprite;
  for (const Ref<Image> picture : {Ref<Image>(icon), Ref<Image>(mask)}) picture->object().setActive(making);
  // A state that is neither Making nor Empty loops "end".
  making ? play("making", true) : state == Empty ? play("idle", false) : play("end", true);
  checkGuide();
}

void Machine::play(const std::string& name, bool loop) {
  // The exchange stores the new name and returns the old one, so asking for the animation that
  // already runs doesn't start it over.
  if (std::exchange(animation, name) != name) machineAnim->play("animation/" + name, loop);
}

void Machine::initState(int state, int64_t startTime, int64_t endTime) {
  HOTFIX(this, state, startTime, endTime);
  FactoryItemManagerPlus::initState(state, startTime, endTime);
  this->startTime = startTime;
  this->endTime = endTime;
  // The time left is at least 1 when it is compared, so -1 makes the next updateTime redraw even
  // if the seconds are the same.
  shownTime = -1;
}

// --- Time ---

void Machine::frame(float) {
  if (!speedUpNode->active()) return;
  btnSpeedUp->get<Button>()->interactable = FactoryManager::instance->mayHurry();
  updateTime();
}

void Machine::updateTime() {
  HOTFIX(this);
  if (startTime < 1 || endTime < 1) return speedUpNode->setActive(false);
  // At least 1, because it divides below. The extra second in what is left counts the running one:
  // with the end at 160, second 160 still leaves 1 and second 161 leaves 0.
  const int64_t whole = std::max<int64_t>(endTime - startTime, 1),
                left = endTime - Net::Connection::now() + 1;
  if (left <= 0) return finish();
  // From 100 to 160 the whole is 60, but at second 100 the line above gives 61; the cut keeps the
  // fill from passing 1.
  const int64_t seconds = std::min(left, whole);
  if (std::exchange(shownTime, seconds) == seconds) return;

  timeUI->setText(largestPart(seconds, units));
  const int price = priceOfTime(seconds, CommonVariable::g_synthesis_time_price,
                                CommonVariable::g_synthesis_time_pricerate);
  speedUpPriceNum->setText(priceText(price, unitId));
  // The last tween is stopped first, or it would go on writing the same fill. With 30 of 60
  // seconds left the mask is set to 0.5 and glides to 29/60 until the next second redraws it.
  Tween::stop(*mask);
  mask->fillAmount = float(seconds) / float(whole);
  Tween::fill(*mask, float(seconds - 1) / float(whole), 1).ease(Ease::Linear);
}

// The building on the map asks what has become of it, unless many products wait already: then this asks,
// once.
void Machine::finish() {
  constexpr int many = 5;
  Tween::stop(*mask);
  mask->fillAmount = 0;
  speedUpNode->setActive(false);
  play("idle", false);
  const auto& shown = FactoryManager::currentData;
  // Six waiting products are enough, five are not. The end is noted last, so it counts as asked
  // for only when a request really follows.
  if (shown && shown->finishlist_size() > many && std::exchange(askedFor, endTime) != endTime)
    FactoryManager::instance->requestDataUpdate(true);
}

void Machine::showTextTip() {
  HOTFIX(this);
  if (speedUpNode->active() && ToastManager::Instance)
    ToastManager::Instance->createTextTip(icon->object().worldPosition(), tipcontent, true);
}

void Machine::onClickSpeedUp() {
  HOTFIX(this);
  FactoryManager::instance->showSpeedUpTip(itemId, endTime);
  Guide::did(Act::HurryOffered);
}

// The first guide waits until the machine runs, and until it has made something.
void Machine::checkGuide() {
  const Ref<UBuilding> factory = FactoryManager::instance->operaBuilding;
  const auto& shown = FactoryManager::currentData;
  // An empty machine alone is not enough: something must also lie in the finished list.
  const bool made = statusValue == Empty && shown && !shown->finishlist().empty();
  if (factory && statusValue == Making) Guide::did(Act::Started, factory->buildingType);
  if (factory && made) Guide::did(Act::Ready, factory->buildingType);
}
