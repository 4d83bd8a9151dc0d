#pragma once

#include "engine/object.h"

// Moves an object of the interface, so that what stands in its middle, and is that large, can be seen whole.
void keepOnScreen(SceneObject& object, Vec2 size);
