#pragma once

#include "game.h"

// The level pass and the annual pass.
constexpr int levelPass = 21;  // its activity

// For daily tasks.
void gainPassExperience(Player& player, int experience, int64_t now);
// Whether the player can have these goods, if they are a pass; all others he can.
bool mayHavePass(Player& player, int goods, int64_t now);
void bringPass(Player& player, int goods, Reply& reply);  // when these goods, now paid for, are one
void tellAnnualPass(Player& player, Reply& reply);
