#pragma once

#include "game.h"

// Whether a thief is in the town, for somebody who enters it.
void tellThief(Player& player, Reply& reply);
// Lets one come when it is time and something is ripe. Called again and again while the player is there.
void watchFields(Player& player, Reply& reply);
