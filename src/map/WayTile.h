#pragma once

#include "engine/spriteRenderer.h"
#include "map/UTile.h"

// What road and pavement have in common: one cell, and the marks of the player's edit.
class WayTile : public UTile {
 public:
  std::vector<int> applySurface, supplySurface;  // what it may lie on, and what it offers

  Cell IntCoord() const { return intCoord; }
  void SetIsEditing(bool editing);
  void SetMarkForDelete(bool marked);
  bool OffsetRenderOrder() const { return lifted; }
  virtual void setOffsetRenderOrder(bool value);  // a preview lies over what is there

  void PlaceUnitTileAt(int x, int y) override;
  using UTile::PlaceUnitTileAt;

  static void members(Class&);

 protected:
  static constexpr int lift = 4;
  void takeSurfaces(int wayType);

  Cell intCoord;

 private:
  Bound<SpriteRenderer> rendererGreenFrame, rendererGreenFill, rendererRedFill;
  bool lifted = false;
};
