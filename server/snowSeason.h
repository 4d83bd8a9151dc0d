#pragma once

#include <map>

#include "game.h"

constexpr int snowSeason = 8;  // its activity

// The lists of its tasks: for a day, or for as long as it is open.
bool isOfSnowSeason(int list, bool daily);
// What its tasks have paid counts for its rankings, too.
void rankTokens(Player& player, const std::map<int, int>& gained, Server& server);
