/*
 * Leads the tap, long press and release of one score step's button to PortManager, with the index
 * that init has stored.
 */
#include "logistics/PortBonusPoints.h"

#include <utility>

#include "core/ids.h"
#include "engine/hotfix.h"
#include "logistics/PortManager.h"
#include "ui/ExtendButton.h"

MEMBERS(PortBonusPoints, Component, init, onClickBonus, onPressBonus, onPressCancel, index, canshow)
MEMBERS(PortScoreInfo, Component)

void PortBonusPoints::init(int index) {
  HOTFIX(this, index);
  this->index = index;
  canshow = true;
  ExtendButton& button = *get<ExtendButton>();
  // init may run again on the same button; without clearing, one tap would claim twice. Listeners
  // that others have put on these three signals go as well.
  for (Signal<>* signal : {&button.click, &button.onLongPress, &button.onPressCancel}) signal->clear();
  button.click.add(mine([this] { onClickBonus(); }));
  button.onLongPress.add(mine([this] { onPressBonus(); }));
  button.onPressCancel.add(mine([this] { onPressCancel(); }));
}

void PortBonusPoints::onClickBonus() {
  HOTFIX(this);
  if (PortManager::instance) PortManager::instance->requestGetPointBonus(index, Activity::port);
}

void PortBonusPoints::onPressBonus() {
  HOTFIX(this);
  // The flag falls with the first long press and rises again in onPressCancel, so further signals
  // of the same press don't open the tip again.
  if (std::exchange(canshow, false) && PortManager::instance) PortManager::instance->showScoreBonus(index);
}

void PortBonusPoints::onPressCancel() {
  HOTFIX(this);
  canshow = true;
  if (PortManager::instance) PortManager::instance->hideScoreBonus();
}
