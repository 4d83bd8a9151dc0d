/*
 * Loads one picture for each way type into a shared table, and gives a tile the picture and the
 * surfaces of its type.
 */
#include "map/UTilePavement.h"

#include "engine/hotfix.h"
#include "map/UPavementManager.h"
#include "map/wayTypes.h"

namespace Tarn {

MEMBERS(UTilePavement, WayTile, type, rendererMain, LoadPavementTileSprites, Clear, setOffsetRenderOrder)

bool UTilePavement::LoadPavementTileSprites() {
  HOTFIX_VALUE();
  pavementSprites.clear();
  // Where several pictures have the same type, the last one handed over stays.
  eachWaySprite("Art/Map/Pavement/MapPavementAtlas.spriteatlas",
                [](int type, const std::string&, const Sprite& sprite) { pavementSprites[type] = sprite; });
  return true;
}

void UTilePavement::Clear() {
  HOTFIX();
  pavementSprites.clear();
}

void UTilePavement::setType(int wayType) {
  type = wayType;
  rendererMain->sprite = UPavementManager::getSprite(wayType);
  takeSurfaces(wayType);
}

void UTilePavement::setOffsetRenderOrder(bool value) {
  HOTFIX(this, value);
  WayTile::setOffsetRenderOrder(value);
  // The picture has an order of its own, so it has to be lifted along with the base class.
  rendererMain->sortingOrder = value ? lift : 0;
}

}  // namespace Tarn
