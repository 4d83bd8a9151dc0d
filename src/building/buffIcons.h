#pragma once

#include <functional>

#include "building/BuffManager.h"
#include "core/tables/building.h"
#include "engine/object.h"

// Shows the buffs that count here in a row of icons: one for each kind, as many as it has places. The answer
// says which buff stands at which place.
BuffManager::Buffs showBuffs(SceneObject& row, const BuffManager::Buffs& list,
                             const std::function<bool(const BuffJsonData&)>& counts);

// The same for the buffs of a kind of building and those of all buildings. The icons are buttons here: each
// tells about its buff.
void offerBuffs(SceneObject& row, const BuffManager::Buffs& list, int buildingType);
