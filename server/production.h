#pragma once

#include "game.h"

namespace protocol {
class BuildingInitRes;
}

// What all buildings of a town make, for somebody who enters it.
void tellProduction(Player& owner, protocol::BuildingInitRes& world, int64_t now);
// What one of them makes now.
void tellProduction(Player& owner, int building, Reply& reply);

// Takes a part off the time that a crop still needs. False where none grows.
bool growFaster(Player& owner, int field, float part, int64_t now);

// A field on which enough is ripe for a thief, or 0.
int ripeField(Player& owner, int64_t now);
// Takes one of it away. The product, or 0 where there is too little.
int takeCrop(Player& owner, int field, int64_t now);

// Factories and farms into which the player can go; heroes can work there.
bool canBeEntered(int buildingType);
// Finishes what has been made until now, before something changes that makes it faster or slower.
void passTime(Player& owner, int building, int64_t now);
