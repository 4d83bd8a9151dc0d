#pragma once

#include "game.h"

// Whether a shop has goods that the player hasn't looked at, for somebody who arrives.
void tellShopNews(Player& player, Reply& reply);
// Lets them change when it is time, and says so. Called again and again while the player is there.
void watchShops(Player& player, Reply& reply);
