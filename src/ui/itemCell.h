#pragma once

#include <string>

#include "engine/object.h"

// Shows an item in a cell that is made like UI/Common/item: its picture, which gets a frame when it is a
// piece of a hero, the text for its count, and its name. What the cell lacks is left out.
void showItem(SceneObject& cell, int item, const std::string& count);
