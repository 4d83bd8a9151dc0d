/*
 * Registers the front panel with MiniGameFront's members and none of its own.
 */
#include "minigame/cauldron/dbdg_front.h"

MEMBERS(dbdg_front, MiniGameFront)
