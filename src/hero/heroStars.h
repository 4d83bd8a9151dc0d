#pragma once

#include "core/cost.h"

class SceneObject;

// What the next star costs; empty when there is none.
ItemCounts starCost(int model, int star);

// Shows so many of the stars in a row.
void showStars(const SceneObject& row, int count);
