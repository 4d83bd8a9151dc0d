#pragma once

#include "game.h"

// Points in an activity, for which there are rewards along its bar.
void addScore(Player& player, int activity, int points, Reply& reply);

// Files the bar of a further activity, from a static initialiser: points to their reward. It starts anew
// every day, and its rewards come by themselves.
bool addBar(int activity, std::map<int, std::map<int, int>> steps);

// Whether a reward of today still waits, for somebody who arrives.
void tellScores(Player& player, Reply& reply);
