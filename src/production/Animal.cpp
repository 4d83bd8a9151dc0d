#include "production/Animal.h"

#include "core/chance.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "net/NetManager.h"

MEMBERS(Animal, Component, actionType, breedingType, animal, finishNode, bodyPointer, rotatingPbj, unlockNode,
        lockNode, setState, setIdle, setEating, setFinish, setLock, turnDial)

// Neighbours don't breathe in step.
void Animal::created() {
  animal->speed = chance(0.85f, 1.15f);
}

void Animal::play(Action action) {
  static constexpr const char* names[] = {"animation/idle", "animation/end", "animation/making",
                                          "animation/making_a", "animation/making_b"};
  if (std::exchange(actionType, action) == action) return;
  animal->play(names[action], true);
  if (finishNode) finishNode->setActive(action == Finished);
  if (bodyPointer) bodyPointer->setActive(action != Finished);
}

void Animal::setState(int type, int64_t startTime, int64_t endTime) {
  HOTFIX(this, type, startTime, endTime);
  enum { eats, finished };
  if (type == eats)
    setEating(0, startTime, endTime);
  else if (type == finished)
    setFinish();
  else
    setIdle();
}

void Animal::setIdle() {
  HOTFIX(this);
  play(Sleeps);
}

void Animal::setEating(int type, int64_t startTime, int64_t endTime) {
  HOTFIX(this, type, startTime, endTime);
  const bool pastHalf = type != 0 || endTime - Net::Connection::now() < (endTime - startTime) / 2;
  play(breedingType == 0 ? Eats : pastHalf ? EatsSecond : EatsFirst);
}

void Animal::setFinish() {
  HOTFIX(this);
  play(Finished);
}

void Animal::setLock(bool isUnLock) {
  HOTFIX(this, isUnLock);
  if (unlockNode) unlockNode->setActive(isUnLock);
  if (lockNode) lockNode->setActive(!isUnLock);
}

void Animal::turnDial(float left) {
  constexpr float whole = 150;  // degrees
  if (rotatingPbj) rotatingPbj->turn(left * whole - whole / 2);
}
