#pragma once

#include <memory>

#include "core/orderedMap.h"
#include "protocol/messages.h"

// The player's heroes, by their ids. Nobody asks the server for them yet.
struct HeroManagerPlus {
  inline static OrderedMap<int, std::shared_ptr<const HeroInfo>> heroInfos;
};
