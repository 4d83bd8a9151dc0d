#pragma once

#include <array>

#include "engine/spriteRenderer.h"
#include "map/UTile.h"

// What a corner of the ground is made of; 0 is nothing.
ENUM(TerrainTileType, Sand = 1, Dirt, Grass, Water, Snow)

// One diamond of the ground. It is painted by its corners, which it shares with its neighbours, and shows a
// layer for each kind of ground that they have.
class UTerrainTile : public UTile {
 public:
  // The pictures of one kind of ground, by the corners that it covers.
  struct GroundSprites {
    std::array<Sprite, 16> shapes;
    std::array<bool, 16> flipMasks;  // drawn as in a mirror
    std::vector<Sprite> variants;    // for tiles that it covers whole
  };
  inline static GroundSprites sandSprites, dirtSprites, grassSprites, snowSprites;

  static bool LoadTerrainTileSprites();
  static void AddMirroredSprite(GroundSprites& sprites, int a, int b, int c, int d);
  static Sprite GetTileSpriteByCornerMask(TerrainTileType type, int cornerA, int cornerB, int cornerC,
                                          int cornerD);
  static void Clear();

  // From the top clockwise.
  const std::array<TerrainTileType, 4>& CornerTypes() const { return cornerTypes; }
  void SetTileTypeByCornerIndex(TerrainTileType drawType, int cornerIndex);
  // Shows what the corners say. `modify`: the player is painting.
  void EvaluateLayerRender(int randomSpriteId, bool locked, bool modify);
  void SetMarkIsEditing(bool editing);
  void takeBack();  // shows itself as it did before the player painted
  const std::vector<int>& SupplySurface() const { return supplySurface; }

  static void members(Class&);

 private:
  int maskOf(TerrainTileType type) const;
  void showSurf(int land);

  std::array<TerrainTileType, 4> cornerTypes{};
  Bound<SpriteRenderer> rendererWater, rendererSand, rendererGrass, rendererDirt, rendererSnow;
  Bound<SpriteRenderer> rendererGreenFrame;
  bool locked = false;  // snow lies there in winter
  int variant = 0;
  std::vector<int> supplySurface;  // what can be built on
  Ref<SceneObject> waterWave;
  int surfLand = 0;  // the corners without water that the waves were made for
};
