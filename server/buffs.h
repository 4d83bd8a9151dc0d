#pragma once

#include "game.h"

// What helps the player for a time. The first login of a day brings something.
void tellBuffs(Player& player, Reply& reply);
void grantBuff(Player& player, int id, int64_t millis, Reply& reply);  // a row of t_buff

// How much faster such a building works now, in parts of 10000.
int buffOf(Player& player, int buildingType, int64_t now);
