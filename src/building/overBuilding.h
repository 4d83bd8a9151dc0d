#pragma once

#include "engine/vec.h"

class SceneObject;
class UBuilding;

// Puts a thing of the interface over the middle of a building, moved by a distance in the world.
void putOver(const UBuilding& building, Vec2 offset, SceneObject& sign);
