#pragma once

#include <pugixml.hpp>

#include "engine/object.h"

// Place and size as templates write them: x, y, z, size, margin, anchor, pivot, scale, turn. Throws what is
// wrong with them.
bool isPlaceName(std::string_view attribute);
void readPlace(SceneObject& object, pugi::xml_node node, bool withSize = true);
