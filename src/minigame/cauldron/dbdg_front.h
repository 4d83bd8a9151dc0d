#pragma once

#include "minigame/hub/MiniGameFront.h"

// The front panel of the cauldron game.
class dbdg_front : public MiniGameFront {
 public:
  static void members(Class&);
};
