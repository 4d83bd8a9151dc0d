/*
 * Dresses the shared farm window by building type: SwitchAtlas loads the matching atlas, and
 * SwitchImage takes the background and both troughs from it.
 */
#include "production/BreedSwitch.h"

#include "building/BuildingType.h"
#include "core/AssetsConf.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "engine/image.h"

MEMBERS(BreedSwitch, Component, shiPenman, shiPenKong, workbk, board, breedAtlas, SwitchAtlas, SwitchImage)

namespace {

const char* atlasOf(int farm) {
  switch (farm) {
    case BuildingType::nainiuchang:
      return "NaiNiu";
    case BuildingType::yangzhuchang:
      return "Pig";
    case BuildingType::roujichang:
      return "RouJi";
    case BuildingType::yangyangchang:
      return "Sheep";
    default:
      // Any type not named above gets this atlas, so the address is never left without a name.
      return "DanJi";
  }
}

}  // namespace

// Landscapes are large pictures: only one of them is kept.
void BreedSwitch::SwitchAtlas(int type) {
  HOTFIX(this, type);
  const std::string address =
      AssetsConf::assetPath + "UI/Breed/landscape/Atlas/" + atlasOf(type) + ".spriteatlas";
  // Stores the new address and releases the old one in a single step. Choosing the same kind again
  // releases nothing.
  if (atlasPath != address) Assets::release(std::exchange(atlasPath, address));
  breedAtlas = Assets::load<Atlas>(address);
  // If loading fails, the pictures shown before stay.
  if (breedAtlas) SwitchImage(breedAtlas);
}

void BreedSwitch::SwitchImage(Shared<const Atlas> breedAtlas) {
  HOTFIX(this, breedAtlas);
  board->sprite = breedAtlas->get("bg");
  shiPenman = breedAtlas->get("shipenman");
  shiPenKong = breedAtlas->get("shipenkong");
}
