#pragma once

#include <memory>
#include <string>

#include "engine/object.h"
#include "engine/sprite.h"

class Skeleton;

// Pictures and templates by what a feature knows of them: an item, a building, a hero, a name out of a table.
// What there is no row or no picture for gives none. Templates are for making copies.
struct AssetsManager {
  inline static bool snowy = false;  // buildings wear snow

  static Sprite LoadAchievementIcon(const std::string& name);
  static Sprite LoadTaskTypeIcon(const std::string& name);
  static Sprite LoadBuildingTitle(Ref<Component> building);
  static Sprite LoadChargeRes(const std::string& name);
  static Sprite LoadFishingIcon(const std::string& funcname);
  static Sprite LoadLitterItemIcon(int id);
  static Sprite LoadItemBoardIcon(int id);  // the board behind an item, by its quality
  static Sprite LoadBuildingMenuIcon(const std::string& btnName);
  static Sprite LoadFuncIcon(const std::string& funcname);
  static Sprite LoadCropGrowSprite(int itemid, int index);
  static Sprite LoadBuildingBaseModel(const std::string& modelname);  // a footprint, "2x3"
  static Sprite LoadHeroSprite(const std::string& heroname);
  static Sprite LoadHeroTypeSprite(const std::string& picname);
  static Sprite LoadHeroHeadSprite(const std::string& heroname);
  static Sprite LoadHeroTitleSprite(int heroquality);
  static Sprite LoadExchangeGoodsIcon(const std::string& name);
  static Sprite LoadItemIcon(const std::string& name, int type);
  static Sprite LoadItemIcon(int id);
  static Sprite LoadBuffIcon(int id, const std::string& path);
  static Sprite LoadSprite(const std::string& path);

  // In winter buildings wear snow, where there is a picture of it.
  static Sprite LoadBuildingIcon(int id, int index = -1);
  static Sprite ruinOf(int id);  // how it looks before somebody repairs it
  static std::shared_ptr<const Skeleton> inSeason(const std::shared_ptr<const Skeleton>& figure);
  static Sprite LoadBuildingIconSale(int id, int index = -1);
  static Sprite LoadBuildingLockIcon(int id);
  static Sprite LoadDiKuaiUnLockIcon();  // a locked plot
  static Sprite LoadFenceIcon(int id, const std::string& type, int material);

  static SceneObject* LoadPrefab(const std::string& path);
  static SceneObject* LoadBuildingDownEffect(const std::string& res);
  static SceneObject* LoadBuildingSpinePrefab(int id, int theme);  // keeps the theme that was asked for first
  static SceneObject* LoadHeadLHSpinePrefab(int id);
  static SceneObject* LoadHeadLHSpinePrefab(const std::string& res);
  static SceneObject* LoadHeroMvSpinePrefab(const std::string& name);
  static SceneObject* LoadAnimalTraceSpinePrefab(const std::string& name);
  static SceneObject* LoadAnimalTracePointsPrefab(const std::string& name);
  static SceneObject* LoadBreedAnimalPrefab(const std::string& name);
  static SceneObject* LoadFishSpinePrefab(int id, const std::string& name);

  static void members(Class&);
};
