#pragma once

#include "game.h"

// Sells one of the recharge window's goods for items.
void sellForItems(Player& player, int goods, Reply& reply);
