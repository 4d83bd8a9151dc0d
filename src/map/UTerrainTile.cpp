/*
 * Paints a diamond of ground as a stack of layers. For each kind of ground the four corner types
 * become a mask from 0 to 15, which picks a picture from tables that all tiles share, so
 * LoadTerrainTileSprites has to fill these before tiles are drawn. SetTileTypeByCornerIndex
 * changes a corner but shows nothing by itself; EvaluateLayerRender then turns the corners into
 * visible layers, surfaces to build on and waves. It remembers its arguments unless the player is
 * painting, and takeBack draws with them again.
 */
#include "map/UTerrainTile.h"

#include <algorithm>

#include "engine/assets.h"
#include "engine/hotfix.h"
#include "map/LoadingData.h"
#include "map/UTerrainManager.h"

MEMBERS(UTerrainTile, UTile, rendererWater, rendererSand, rendererGrass, rendererDirt, rendererSnow,
        rendererGreenFrame, locked, supplySurface, waterWave, SetTileTypeByCornerIndex, EvaluateLayerRender,
        SetMarkIsEditing, LoadTerrainTileSprites, GetTileSpriteByCornerMask, Clear, AddMirroredSprite)

namespace {

std::vector<TerrainTileType> cornersOf(Ref<UTerrainTile> tile) {
  return {tile->CornerTypes().begin(), tile->CornerTypes().end()};
}
KNOWN_AS(UTerrainTile, CornerTypes, cornersOf)

constexpr Color frosty{0.92f, 0.98f, 1};  // the lawns of winter
constexpr int whole = 15;                 // the mask of a tile that a layer covers

// The four digits at the end of a sprite's name.
std::array<int, 4> digitsOf(const std::string& name) {
  std::array<int, 4> digits{};
  for (size_t i = 0; i < 4; ++i) digits[i] = name.at(name.size() - 4 + i) - '0';
  return digits;
}

void file(UTerrainTile::GroundSprites& sprites, const std::string& name, const Sprite& sprite) {
  const auto [a, b, c, d] = digitsOf(name);
  // A mask has only the digits 0 and 1, so a first digit of 2 or more marks a variant for whole
  // tiles.
  if (a < 2) {
    sprites.shapes.at(size_t(UTile::GetShapeIndexByTopoMask(a, b, c, d))) = sprite;
  } else {
    sprites.variants.push_back(sprite);
  }
}

void choose(SpriteRenderer& renderer, const UTerrainTile::GroundSprites& sprites, int mask) {
  renderer.sprite = sprites.shapes[size_t(mask)];
  renderer.flipX = sprites.flipMasks[size_t(mask)];
}

// Between a quarter and a third of the tiles that are covered whole show a variant.
void choose(SpriteRenderer& renderer, const UTerrainTile::GroundSprites& sprites, int mask, int random) {
  choose(renderer, sprites, mask);
  const int variants = int(sprites.variants.size());
  // With 2 variants the remainder runs from 0 to 6: a random number of 8 gives 1 and shows the
  // second variant, 4 gives 4 and keeps the plain picture. Without variants it is 0, which the
  // next line turns away. The number must not be negative, or it would pass that test.
  const int variant = random % (3 * variants + 1);
  if (mask != whole || variant >= variants) return;
  renderer.sprite = sprites.variants[size_t(variant)];
  renderer.flipX = random % 2 == 1;
}

}  // namespace

bool UTerrainTile::LoadTerrainTileSprites() {
  HOTFIX_VALUE();
  Clear();
  const auto atlas = Assets::load<Atlas>("Art/Map/Tile/MapTileAtlas.spriteatlas");
  if (!atlas) return true;
  std::vector<std::string> names;
  for (const auto& [name, sprite] : atlas->sprites) names.push_back(name);
  // Variants are numbered in the order in which they are filed, so sorting lets the same random
  // number pick the same picture after each load.
  std::sort(names.begin(), names.end());

  const std::pair<std::string_view, GroundSprites&> grounds[] = {{"Tile_Sand_", sandSprites},
                                                                 {"Tile_Dirt_", dirtSprites},
                                                                 {"Tile_Grass_", grassSprites},
                                                                 {"Tile_Snow_", snowSprites}};
  for (const std::string& name : names)
    for (const auto& [beginning, sprites] : grounds)
      if (name.starts_with(beginning)) file(sprites, name, atlas->get(name));

  // One picture serves two mirrored shapes. This has to wait until all names are filed, or there
  // would be nothing to copy. Sand gets 1001 from 1100, the other grounds get 1100 from 1001.
  for (GroundSprites* sprites : {&dirtSprites, &grassSprites, &snowSprites, &sandSprites}) {
    AddMirroredSprite(*sprites, 0, 1, 1, 0);
    AddMirroredSprite(*sprites, 0, 1, 0, 0);
    AddMirroredSprite(*sprites, 1, 1, 1, 0);
    if (sprites == &sandSprites) {
      AddMirroredSprite(*sprites, 1, 1, 0, 0);
    } else {
      AddMirroredSprite(*sprites, 1, 0, 0, 1);
    }
  }
  return true;
}

void UTerrainTile::AddMirroredSprite(GroundSprites& sprites, int a, int b, int c, int d) {
  HOTFIX(sprites, a, b, c, d);
  // Swapping b and d exchanges the right and the left corner: 0110, number 6, is copied to 0011,
  // number 3, and marked as flipped.
  const auto mirrored = size_t(GetShapeIndexByTopoMask(a, d, c, b));
  sprites.shapes[mirrored] = sprites.shapes[size_t(GetShapeIndexByTopoMask(a, b, c, d))];
  sprites.flipMasks[mirrored] = true;
}

Sprite UTerrainTile::GetTileSpriteByCornerMask(TerrainTileType type, int cornerA, int cornerB, int cornerC,
                                               int cornerD) {
  HOTFIX_VALUE(type, cornerA, cornerB, cornerC, cornerD);
  const auto mask = size_t(GetShapeIndexByTopoMask(cornerA, cornerB, cornerC, cornerD));
  if (type == TerrainTileType::Dirt) return dirtSprites.shapes.at(mask);
  if (type == TerrainTileType::Grass) return grassSprites.shapes.at(mask);
  if (type == TerrainTileType::Sand) return sandSprites.shapes[0];
  return {};
}

void UTerrainTile::Clear() {
  HOTFIX();
  // Filing appends to the variants, so they would double if a new load didn't begin with this.
  sandSprites = dirtSprites = grassSprites = snowSprites = {};
}

void UTerrainTile::SetTileTypeByCornerIndex(TerrainTileType drawType, int cornerIndex) {
  HOTFIX(this, drawType, cornerIndex);
  cornerTypes.at(size_t(cornerIndex)) = drawType;
}

int UTerrainTile::maskOf(TerrainTileType type) const {
  return GetShapeIndexByTopoMask(cornerTypes[0] == type, cornerTypes[1] == type, cornerTypes[2] == type,
                                 cornerTypes[3] == type);
}

void UTerrainTile::EvaluateLayerRender(int randomSpriteId, bool locked, bool modify) {
  HOTFIX(this, randomSpriteId, locked, modify);
  // While the player paints, the arguments serve this one drawing only, so that takeBack still
  // finds the earlier ones.
  if (!modify) {
    this->locked = locked;
    variant = randomSpriteId;
  }
  supplySurface.clear();
  const auto supply = [&](TerrainTileType type) {
    if (const int* surface = Tarn::UTerrainManager::supplySurface.get(int(type)))
      supplySurface.push_back(*surface);
  };

  // The corners that aren't water, missing ones included: where the last two are water, their mask
  // is 3 and this is 12.
  const int land = whole - maskOf(TerrainTileType::Water);
  const bool hasWater = land != whole;
  rendererWater->setEnabled(hasWater);
  if (hasWater) supply(TerrainTileType::Water);

  struct Layer {
    TerrainTileType type;
    SpriteRenderer& renderer;
    const GroundSprites& sprites;
  };
  const Layer layers[] = {{TerrainTileType::Sand, *rendererSand, sandSprites},
                          {TerrainTileType::Dirt, *rendererDirt, dirtSprites},
                          {TerrainTileType::Grass, *rendererGrass, grassSprites},
                          {TerrainTileType::Snow, *rendererSnow, snowSprites}};
  bool hasSand = false, hasOther = false;
  for (const auto& [type, renderer, sprites] : layers) {
    const bool covered = type == TerrainTileType::Snow && locked && LoadingData::snowy() && land;
    const int mask = covered && hasWater ? land : maskOf(type);  // it doesn't lie on the sea
    // Winter snow shows even if no corner is of snow. Without water its mask can then be 0, and
    // picture 0 is drawn.
    const bool shown = mask != 0 || covered;
    renderer.setEnabled(shown);
    if (!shown) continue;
    (type == TerrainTileType::Sand ? hasSand : hasOther) = true;
    supply(type);
    choose(renderer, sprites, mask, randomSpriteId);
  }

  rendererGrass->color = LoadingData::snowy() ? frosty : Color();

  // Whatever land meets the water, there is a rim of sand between them.
  if (hasWater && hasOther) {
    // With two corners of grass and two of water, sand takes mask 12 beneath the grass, whatever
    // it showed before. It isn't added to supplySurface.
    rendererSand->setEnabled(true);
    choose(*rendererSand, sandSprites, land);
  }
  // At the edge of the map, where corners are missing, the water goes on.
  const bool complete = maskOf(TerrainTileType{}) == 0;
  const bool quiet = modify || rendererGreenFrame->enabled();
  showSurf(hasWater && complete && (hasSand || hasOther || !quiet) ? land : 0);
}

void UTerrainTile::showSurf(int land) {
  if (land == surfLand) return;
  surfLand = land;
  if (waterWave) waterWave->destroy();
  if (!land) return;
  std::string pattern;
  // 12 becomes 1100, in the order of the corners.
  for (int corner = 8; corner; corner /= 2) pattern += land & corner ? '1' : '0';
  if (SceneObject* surf = Assets::prefab("Art/Effect/Prefabs/FX_Scene/hailang_" + pattern + ".prefab"))
    waterWave = copy(*surf, &object());
}

void UTerrainTile::SetMarkIsEditing(bool editing) {
  HOTFIX(this, editing);
  rendererGreenFrame->setEnabled(editing);
  // Water gets -1, sand 0, grass 1, dirt 2 and snow 3, which keeps the rim of sand beneath the
  // other grounds.
  int order = -1;
  for (SpriteRenderer* renderer :
       {&*rendererWater, &*rendererSand, &*rendererGrass, &*rendererDirt, &*rendererSnow})
    renderer->sortingOrder = order++;
}

void UTerrainTile::takeBack() {
  // The frame goes first, since EvaluateLayerRender asks whether it is on. The corners are drawn
  // as they stand, so those painted over must be put back before.
  SetMarkIsEditing(false);
  EvaluateLayerRender(variant, locked, false);
}
