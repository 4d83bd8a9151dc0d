#pragma once

#include "core/table.h"

// Costs and rewards are written "1001=2;2003=5": twice item 1001 and five times item 2003.
using ItemCounts = OrderedMap<int, int>;

// Tables differ in how they take what is badly written. All three add to `cost`, and keep what stood before a
// failure. A repeated item takes the later count; only strict texts refuse it.

// The first bad piece ends the text.
void readCostUntilFailure(const BaseFormData::Text& text, ItemCounts& cost);
// Bad pieces are left out; an absent text throws.
void readCostWithoutFailures(const BaseFormData::Text& text, ItemCounts& cost);
// Pieces that are no pair are left out; a bad number, a repeated item and an absent text throw.
void readStrictCost(const BaseFormData::Text& text, ItemCounts& cost);
