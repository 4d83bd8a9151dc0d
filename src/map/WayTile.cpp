#include "map/WayTile.h"

#include "core/tables/map.h"
#include "engine/hotfix.h"
#include "map/UTerrainManager.h"
#include "map/wayTypes.h"

MEMBERS(WayTile, UTile, intCoord, applySurface, supplySurface, rendererGreenFrame, rendererGreenFill,
        rendererRedFill, IntCoord, SetIsEditing, SetMarkForDelete, OffsetRenderOrder, setOffsetRenderOrder,
        (PlaceUnitTileAt, void(int, int)))

void WayTile::SetIsEditing(bool editing) {
  HOTFIX(this, editing);
  rendererGreenFrame->setEnabled(editing);
  rendererGreenFill->setEnabled(editing);
  rendererRedFill->setEnabled(false);
}

void WayTile::SetMarkForDelete(bool marked) {
  HOTFIX(this, marked);
  rendererGreenFrame->setEnabled(false);
  rendererGreenFill->setEnabled(false);
  rendererRedFill->setEnabled(marked);
}

void WayTile::setOffsetRenderOrder(bool value) {
  HOTFIX(this, value);
  lifted = value;
  const int by = value ? lift : 0;
  rendererGreenFrame->sortingOrder = by - 1;
  rendererGreenFill->sortingOrder = by + 2;
  rendererRedFill->sortingOrder = by + 2;
}

void WayTile::PlaceUnitTileAt(int x, int y) {
  HOTFIX(this, x, y);
  object().setPosition(Tarn::UTerrainManager::instance->calMapPos(x, y));
  anchoredPosition = object().position();
  anchoredBoundMin = intCoord = {x, y};
  anchoredBoundMax = {x + 1, y + 1};
}

void WayTile::takeSurfaces(int wayType) {
  const auto row = SceneWayJsonData::getItemData(wayType);
  if (!row) return;
  applySurface = surfacesIn(row->F_apply_scene_type);
  supplySurface = {row->F_supply_scene_type};
}
