// The sign over a building's window.
#include "core/AssetsManager.h"

#include "building/UBuilding.h"
#include "core/AssetsConf.h"
#include "core/tables/building.h"
#include "engine/assets.h"
#include "engine/hotfix.h"

Sprite AssetsManager::LoadBuildingTitle(Ref<Component> building) {
  HOTFIX_VALUE(building);
  // Needs a component whose object has a UBuilding. Without a table row the atlas is not loaded at
  // all, and an empty Sprite comes back.
  const auto row = building->get<UBuilding>()->row();
  const auto signs =
      row ? Assets::load<Atlas>(std::string(AssetsConf::assetPath) + AssetsConf::titleTipPath) : nullptr;
  return signs ? signs->get(row->F_prefab) : Sprite();
}
