#pragma once

#include <unordered_map>

#include "engine/object.h"
#include "engine/sprite.h"

class Atlas;

// Where the market's furniture comes from, and how its floor is measured: one step along x goes 50 to the
// right and 25 down, one along y 50 to the right and 25 up.
struct MarketConfig {
  static constexpr const char* FUPrefabPath = "Prefab/UI/Market/Ver2/Furnitures/";
  static constexpr const char* FUIconPath = "Assets/Velmora/Res/Art/UI/Market/Ver2/Furniture.spriteatlas";
  static constexpr const char* IconPath = "Assets/Velmora/Res/Art/UI/Icons/FurnitureIcon.spriteatlas";
  static constexpr Vec2 basePosition{-645, 46};

  inline static Shared<const Atlas> FUiconAtlas, iconAtlas;
  inline static std::unordered_map<int, Ref<SceneObject>> FUPrefabDic;  // by group

  // The first piece of a group decides how all of them are made.
  static Ref<SceneObject> LoadFUPrefab(int groupId, const std::string& name);
  static Sprite LoadFUIcon(const std::string& name);
  static Sprite LoadIcon(const std::string& name);  // for the build menu

  // The lower left corner of a footprint, in the furniture's parent. The depth in `center` is the smaller the
  // further back it lies.
  static Vec2 GetLocalPosition(int x, int y, int width, int height, Vec3& center);

  static void members(Class&);
};
