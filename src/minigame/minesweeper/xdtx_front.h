#pragma once

#include "minigame/hub/MiniGameFront.h"

// The front panel of the minesweeper.
class xdtx_front : public MiniGameFront {
 public:
  static void members(Class&);
};
