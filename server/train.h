#pragma once

#include "game.h"

// Tells the player of trains that have come back. Called again and again while he is there.
void watchTrains(Player& player, Reply& reply);
