#pragma once

#include <string>

#include "core/cost.h"

// What the player has, beside what something takes.

bool holds(const ItemCounts& cost);  // all of it
std::string heldText(int held);      // "9999", "12K"
// "12/5": what the player has, red when it is too little, and what is needed.
std::string stockText(int item, int needed);
