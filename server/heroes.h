#pragma once

#include "game.h"

// New heroes of a model come to the player's town.
void hire(Player& player, int model, int count, Reply& reply);
