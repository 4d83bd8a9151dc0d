#pragma once

#include "game.h"

// Points in an activity, for which there are rewards along its bar.
void addScore(Player& player, int activity, int points, Reply& reply);
