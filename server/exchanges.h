#pragma once

#include "game.h"

// What the neighbours take and give for it.
void tellOffers(Player& player, Reply& reply);
