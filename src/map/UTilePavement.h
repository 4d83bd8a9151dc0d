#pragma once

#include <unordered_map>

#include "map/WayTile.h"

namespace Tarn {

// The floor on one cell.
class UTilePavement : public WayTile {
 public:
  inline static std::unordered_map<int, Sprite> pavementSprites;  // by way type
  static bool LoadPavementTileSprites();
  static void Clear();

  int Type() const { return type; }
  void setType(int wayType);
  void setOffsetRenderOrder(bool value) override;

  static void members(Class&);

 private:
  int type = 0;
  Bound<SpriteRenderer> rendererMain;
};

}  // namespace Tarn
