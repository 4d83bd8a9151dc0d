#pragma once

#include "engine/object.h"
#include "map/UTile.h"

// A tile that can be lifted off the map and set down elsewhere.
class UTileMovable : public UTile {
 public:
  Cell MinTileBoundFloating() const { return GetTileBoundMin(object().position(), size2D); }
  Cell MaxTileBoundFloating() const { return GetTileBoundMax(object().position(), size2D); }

  virtual void SetFloating();
  virtual void SettleDown();

  static void members(Class&);

 protected:
  bool isFloating = false;
};
