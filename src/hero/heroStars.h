#pragma once

#include "core/cost.h"
#include "game/heroMsg.names.h"

class SceneObject;

// What the next star costs; empty when there is none.
ItemCounts starCost(int model, int star);
// Shows such a price in a row of cells: how much the player has, and how much is needed.
void showStarCost(SceneObject& row, const ItemCounts& cost);
// The price for which a hero is sold.
ItemCounts salePrice(const HeroInfo& hero);

// Shows so many of the stars in a row.
void showStars(const SceneObject& row, int count);
