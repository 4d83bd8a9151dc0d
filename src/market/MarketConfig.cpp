/*
 * Loads the market's furniture and icons, keeping what has been loaded for the next call, and
 * converts cells of the floor to positions.
 */
#include "market/MarketConfig.h"

#include "core/AssetsManager.h"
#include "engine/assets.h"
#include "engine/hotfix.h"

MEMBERS(MarketConfig, void, LoadFUPrefab, LoadFUIcon, LoadIcon, GetLocalPosition)

namespace {

constexpr float stepX = 50, stepY = 25;

Sprite fromAtlas(Shared<const Atlas>& kept, const char* address, const std::string& name) {
  // A failed load leaves `kept` empty, so the next call tries again.
  if (!kept) kept = Assets::load<Atlas>(address);
  return kept ? kept->get(name) : Sprite();
}

}  // namespace

Ref<SceneObject> MarketConfig::LoadFUPrefab(int groupId, const std::string& name) {
  HOTFIX_VALUE(groupId, name);
  // A kept reference can have become empty; the prefab is then loaded anew.
  if (const auto known = FUPrefabDic.find(groupId); known != FUPrefabDic.end() && known->second)
    return known->second;
  const Ref<SceneObject> loaded = AssetsManager::LoadPrefab(FUPrefabPath + name + ".prefab");
  if (loaded) FUPrefabDic[groupId] = loaded;
  return loaded;
}

Sprite MarketConfig::LoadFUIcon(const std::string& name) {
  HOTFIX_VALUE(name);
  return fromAtlas(FUiconAtlas, FUIconPath, name);
}

Sprite MarketConfig::LoadIcon(const std::string& name) {
  HOTFIX_VALUE(name);
  return fromAtlas(iconAtlas, IconPath, name);
}

Vec2 MarketConfig::GetLocalPosition(int x, int y, int width, int height, Vec3& center) {
  HOTFIX_VALUE(x, y, width, height, center);
  // The middle of the footprint in cells, from which `center` is measured without basePosition.
  // For two cells by one at (1, 1) it is (75, -62.5), with a depth of 624.925.
  const float a = float(x + width - 1) * 0.5f, b = float(y + height - 1) * 0.5f;
  center.x = (a + b) * stepX;
  center.y = (b - a) * stepY - float(width) * stepY;
  center.z = -(center.x * 0.001f + center.y * 10);
  // A step along x goes down, so the width lowers the corner: that same footprint starts at (-645,
  // -4).
  return {basePosition.x + float((x + y - 2) * 50), basePosition.y + float((y - x - width) * 25)};
}
