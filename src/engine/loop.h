#pragma once

#include "engine/component.h"

// What happens in a frame, in this order.
enum class Phase {
  Begin,
  Input,
  Started,
  Physics,
  Frame,
  Routines,
  Timers,
  Tweens,
  LateFrame,
  Draw,
  EndOfFrame,
  Cleanup
};

// The frame: the phases one after the other, each part of the engine adding its own step.
class Loop {
 public:
  static bool at(Phase phase, void (*step)());  // filed at program start
  static void frame(float seconds);             // real seconds since the last one

  // A shown component joins the lists of the calls that its class takes.
  static void enter(Component& component);
  // Memory of what has been destroyed is freed at the frame's end.
  static void bury(std::unique_ptr<Target> gone);
  static void freeBuried();

 private:
  template <class Call>
  static void callAll(std::vector<Ref<Component>>& list, uint8_t flag, Call call);
  static void started();
  static void frames();
  static void lateFrames();
  static void physics();
};
