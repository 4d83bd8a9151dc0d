/*
 * Lifts a tile by its height alone and, when it settles, moves its entry in the map to the cells
 * beneath it.
 */
#include "map/UTileMovable.h"

#include "core/GlobalConfig.h"
#include "engine/hotfix.h"
#include "map/UMap.h"

MEMBERS(UTileMovable, UTile, isFloating, MinTileBoundFloating, MaxTileBoundFloating, SetFloating, SettleDown)

void UTileMovable::SetFloating() {
  HOTFIX(this);
  isFloating = true;
  const Vec3 at = object().position();
  if (at.y == 0) object().setPosition({at.x, Tarn::GlobalConfig::buildPreviewFloatHeight, at.z});
}

void UTileMovable::SettleDown() {
  HOTFIX(this);
  isFloating = false;
  const Vec3 at = object().position();
  object().setPosition({at.x, 0, at.z});
  // The old cells are emptied first, because setAnchoredPosition overwrites the bounds that name
  // them.
  map->fill(anchoredBoundMin, anchoredBoundMax, nullptr);
  setAnchoredPosition(object().position().xy());
  map->fill(anchoredBoundMin, anchoredBoundMax, this);
}
