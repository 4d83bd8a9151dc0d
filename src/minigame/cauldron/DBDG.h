#pragma once

#include "engine/enum.h"

// The states of the cauldron game.
struct DBDG {
  CLASS_ENUM(CELL_STATE, IDLE, NORMAL, SELECT, MOVING, CLEAN)  // empty, filled, in the chain
  CLASS_ENUM(CTRL_STATE, IDLE, SELECT, MOVING, INIT)  // waits for a press, is being drawn on, refills
  CLASS_ENUM(GAME_STATE, READY = 1, NORMAL, SUCCESS, FAILED, WAIT)  // between a stage's begin and its panel
};
