/*
 * Registers the minesweeper's front panel, which adds nothing to MiniGameFront here.
 */
#include "minigame/minesweeper/xdtx_front.h"

MEMBERS(xdtx_front, MiniGameFront)
