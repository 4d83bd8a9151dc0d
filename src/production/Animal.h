#pragma once

#include "engine/component.h"

class Figure;

// An animal in a pen of a farm. There is a template for each kind, which says what belongs to it.
class Animal : public Component {
 public:
  void setState(int type, int64_t startTime, int64_t endTime);  // of its pen: 0 eats, 1 has finished
  void setIdle();
  void setEating(int type, int64_t startTime, int64_t endTime);  // server seconds; not 0 for the second half
  void setFinish();                                              // there is something to collect
  void setLock(bool isUnLock);
  void turnDial(float left);  // the part of the time that is left

  void created() override;
  static void members(Class&);

 private:
  enum Action : int { None = -1, Sleeps, Finished, Eats, EatsFirst, EatsSecond };
  void play(Action action);

  int actionType = None;
  int breedingType = 0;  // 0 eats all the time; others have had enough after half of it
  Bound<Figure> animal;
  Ref<SceneObject> finishNode, bodyPointer;  // shown when it has finished, and until then
  Ref<SceneObject> rotatingPbj;              // the hand of the scales
  Ref<SceneObject> unlockNode, lockNode;
};
