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
