#pragma once

#include <vector>

class SceneObject;

// The way down to an object from the scene trees. Ways compare as the objects come in the tree.
std::vector<int> wayTo(const SceneObject& object);
