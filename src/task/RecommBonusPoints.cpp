/*
 * Opens the reward tip of a RecommendTaskCell on a long press and closes it when the press is
 * cancelled; canshow keeps one press from opening it twice.
 */
#include "task/RecommBonusPoints.h"

#include "engine/hotfix.h"
#include "task/RecommendTaskCell.h"
#include "ui/ExtendButton.h"

MEMBERS(RecommBonusPoints, Component, canshow, taksCell, init, onPressBonus, onPressCancel)

void RecommBonusPoints::init() {
  HOTFIX(this);
  canshow = true;
  ExtendButton& button = *get<ExtendButton>();
  // The cell calls init each time it gets data, so without clearing the handlers would pile up.
  button.onLongPress.clear();
  button.onPressCancel.clear();
  button.onLongPress.add(mine([this] { onPressBonus(); }));
  button.onPressCancel.add(mine([this] { onPressCancel(); }));
  object().child(0).setActive(false);
}

void RecommBonusPoints::onPressBonus() {
  HOTFIX(this);
  if (std::exchange(canshow, false)) taksCell->showScoreBonus();
}

void RecommBonusPoints::onPressCancel() {
  HOTFIX(this);
  canshow = true;
  taksCell->hideScoreBonus();
}
