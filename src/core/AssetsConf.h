/*
 * Gives the addresses from which AssetsManager builds what it asks of the engine. An atlas is
 * named relative to assetPath and a template folder relative to resPath, so the loading code puts
 * the root in front. The roots are strings so that they can be joined with +, while the rest are
 * plain literals.
 */
#pragma once

#include <string>

class Class;

// Where the content lies: roots, atlases and folders of templates.
struct AssetsConf {
  // Has to stand before the two below, which are built from it when the program starts: assetPath
  // becomes "Assets/Velmora/Res/Art/".
  inline static const std::string resPath = "Assets/Velmora/Res/";
  inline static const std::string assetPath = resPath + "Art/";
  inline static const std::string dataPath = resPath + "Data/";

  // Atlases, below assetPath.
  static constexpr const char* buildingIconPath = "Map/Building/Weather/BuildingAtlas.spriteatlas";
  // Asked for the same picture names as buildingIconPath, which steps in for what is not found
  // here.
  static constexpr const char* buildingWinterPath = "Map/Building/Weather/BuildingAtlas_winter.spriteatlas";
  // Ruins go by the building's plain name here; in the winter atlas they end in "_ruin".
  static constexpr const char* buildingRuinPath = "Map/Building/Weather/BuildingAtlas_ruin.spriteatlas";
  static constexpr const char* fencePath = "Map/Other/Fence_winter.spriteatlas";
  static constexpr const char* animalPath = "Figure/animal.spriteatlas";
  static constexpr const char* terrainPath = "Map/Tile/MapTileAtlas.spriteatlas";
  static constexpr const char* roadPath = "Map/Road/MapRoadAtlas.spriteatlas";
  static constexpr const char* titleTipPath = "UI/Icons/Tip";
  static constexpr const char* chargePath = "UI/Charge/ChargeAtlas.spriteatlas";
  static constexpr const char* buildingMenuIconPath = "UI/Icons/BuildingMenuAtlas.spriteatlas";
  static constexpr const char* itemIconPath = "UI/Icons/ItemAtlas.spriteatlas";
  static constexpr const char* litterItemIconPath = "UI/Icons/LitterItemAtlas.spriteatlas";
  static constexpr const char* ItemBoardIconPath = "UI/signin/itemBoardAtlas.spriteatlas";
  static constexpr const char* TaskTypeIconPath = "UI/Icons/TaskTypeIconAtlas.spriteatlas";
  static constexpr const char* funcIconPath = "UI/Icons/FunctionIconsAtlas.spriteatlas";
  static constexpr const char* cropGrowingPath = "Map/Crop/CropGrowAtlas.spriteatlas";
  static constexpr const char* buildingModelBasePath = "Map/Building/BuildingModelAtlas.spriteatlas";
  static constexpr const char* heroIconPath = "UI/Hero/heros/HerosAtlas.spriteatlas";
  static constexpr const char* heroTypeIconPath = "UI/Hero/heros/HeroTypeAtlas.spriteatlas";
  // Also serves item icons, for heads and pieces of heroes.
  static constexpr const char* heroHeadIconPath = "UI/Hero/heros/HeroHeadAtlas.spriteatlas";
  static constexpr const char* heroTitleIconPath = "UI/WorkingSite/RolesystemNew/heroTitleAtlas.spriteatlas";
  static constexpr const char* fishingIconPath = "UI/Icons/FishingIconAtlas.spriteatlas";
  static constexpr const char* exchangeGoodsIconPath = "UI/Exchange/ExchangeIconAtlas.spriteatlas";
  static constexpr const char* achievementIconPath = "UI/Factory/FactoryMessage.spriteatlas";

  // Templates, below resPath.
  static constexpr const char* buildingPrefabPath = "Prefab/Map/Buildings/spine/";
  // The slash at the end of these folders is needed: prefab() joins folder and name with nothing
  // between them.
  static constexpr const char* headLHSpinePrefabPath = "Prefab/UI/Hero/HeroSpines/UI/";
  static constexpr const char* heroMvSpinePrefabPath = "Prefab/UI/Hero/HeroSpines/Moving/";
  static constexpr const char* animalTraceSpinePrefabPath = "Prefab/Map/Buildings/animalTrace/";
  static constexpr const char* animalTracePointsPrefabPath = "Prefab/Map/Buildings/animalTrace/tracePoints/";
  static constexpr const char* breedAnimalPrefabPath = "Prefab/UI/Factory/animal/";
  static constexpr const char* fishSpinePrefabPath = "Prefab/UI/Fishing/Fish/";

  // The MEMBERS list in AssetsManager.cpp names the paths by identifier, so renaming one means
  // changing it there too.
  static void members(Class&);
};
