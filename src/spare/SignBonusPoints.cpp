/*
 * Remembers a reward's item and whether it is being held: pressing clears canshow, letting go or a
 * new init sets it.
 */
#include "spare/SignBonusPoints.h"

#include "engine/hotfix.h"

MEMBERS(SignBonusPoints, Component, canshow, itemId, init, onPressBonus, onPressCancel)

void SignBonusPoints::init(int itemid) {
  HOTFIX(this, itemid);
  itemId = itemid;
  canshow = true;
}

void SignBonusPoints::onPressBonus() {
  HOTFIX(this);
  canshow = false;
}

void SignBonusPoints::onPressCancel() {
  HOTFIX(this);
  canshow = true;
}
