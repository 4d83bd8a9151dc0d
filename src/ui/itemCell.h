#pragma once

#include <string>

#include "engine/object.h"

// Shows an item in a cell that is made like UI/Common/item: its picture, which gets a frame when it is a
// piece of a hero, the text for its count, and its name. What the cell lacks is left out.
void showItem(SceneObject& cell, int item, const std::string& count);

// Rows of such cells keep those that they have made: the cell at a place, if need be a copy of the first one,
// and then no more than so many.
SceneObject& cellAt(SceneObject& row, int index);
SceneObject& cellAt(SceneObject& row, int index, const SceneObject& prefab);  // or of a template
void endCells(SceneObject& row, int count);
void popIn(SceneObject& cell, int index);  // one after the other

// A number runs up to its value: "x12".
void countUp(SceneObject& text, double to, const std::string& before = "");
