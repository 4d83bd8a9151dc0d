#pragma once

#include <vector>

#include "game.h"

// What helps the player for a time. The first login of a day brings something.
void tellBuffs(Player& player, Reply& reply);
void grantBuff(Player& player, int id, int64_t millis, Reply& reply);  // a row of t_buff

// What buffs do for such a building now: in parts of 10000, or a number of deliveries.
enum BuffKind { Faster = 1, PaysMore = 2, GivesMore = 3, BringsItem = 6 };
int buffOf(Player& player, int buildingType, int64_t now, BuffKind kind = Faster);
// The same one by one: rows of t_buff, and the number that each of them has.
std::vector<int> buffsOf(Player& player, int buildingType, int64_t now, BuffKind kind);
int buffOption(int id);
