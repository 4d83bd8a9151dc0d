#pragma once

#include "game.h"

// The privilege cards and the monthly card.
void tellPrivileges(Player& player, Reply& reply);
void bringCard(Player& player, int goods, Reply& reply);  // when these goods, now paid for, are one
