#pragma once

#include "core/cost.h"
#include "protocol/messages.h"

class SceneObject;

// What the next star costs; empty when there is none.
ItemCounts starCost(int model, int star);
// All of it, in a row of cells: what the player has, and what is needed.
void showStarCost(SceneObject& row, const ItemCounts& cost);
// What is paid for him.
ItemCounts salePrice(const HeroInfo& hero);

// Shows so many of the stars in a row.
void showStars(const SceneObject& row, int count);
