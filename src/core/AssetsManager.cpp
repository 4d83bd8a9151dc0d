/*
 * Turns ids and names into sprites and templates: a table row gives the picture's name, AssetsConf
 * gives the atlas or folder, and the engine's Assets does the loading. Sprites mostly pass through
 * fromAtlas(), those of buildings through ofBuildings(), and templates mostly through prefab().
 * The shared switch snowy is read anew on each call, so changing it affects later requests and not
 * the sprites already handed out. Some results are kept for the whole run: addresses that had no
 * template, the first theme of a building, and figures redrawn for snow.
 */
#include "core/AssetsManager.h"

#include <map>
#include <unordered_map>
#include <unordered_set>

#include "core/AssetsConf.h"
#include "core/OrlDebug.h"
#include "core/ids.h"
#include "core/tables/building.h"
#include "core/tables/hero.h"
#include "core/tables/item.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "engine/skeleton.h"

// Overloaded functions stand in parentheses with their signatures, because the name alone would
// not say which one is meant.
MEMBERS(AssetsManager, void, LoadAchievementIcon, LoadTaskTypeIcon, LoadBuildingTitle, LoadChargeRes,
        LoadFishingIcon, LoadLitterItemIcon, LoadItemBoardIcon, LoadBuildingMenuIcon, LoadFuncIcon,
        LoadCropGrowSprite, LoadBuildingBaseModel, LoadHeroSprite, LoadHeroTypeSprite, LoadHeroHeadSprite,
        LoadHeroTitleSprite, LoadExchangeGoodsIcon,
        (LoadItemIcon, Sprite(const std::string&, int), Sprite(int)), LoadBuffIcon, LoadSprite,
        LoadBuildingIcon, LoadBuildingIconSale, LoadBuildingLockIcon, LoadDiKuaiUnLockIcon, LoadFenceIcon,
        LoadPrefab, LoadBuildingDownEffect, LoadBuildingSpinePrefab,
        (LoadHeadLHSpinePrefab, SceneObject*(int), SceneObject*(const std::string&)), LoadHeroMvSpinePrefab,
        LoadAnimalTraceSpinePrefab, LoadAnimalTracePointsPrefab, LoadBreedAnimalPrefab, LoadFishSpinePrefab)
MEMBERS(AssetsConf, void, resPath, assetPath, dataPath, buildingIconPath, buildingWinterPath,
        buildingRuinPath, fencePath, animalPath, terrainPath, roadPath, titleTipPath, chargePath,
        buildingMenuIconPath, itemIconPath, litterItemIconPath, ItemBoardIconPath, TaskTypeIconPath,
        funcIconPath, cropGrowingPath, buildingModelBasePath, heroIconPath, heroTypeIconPath,
        heroHeadIconPath, heroTitleIconPath, fishingIconPath, exchangeGoodsIconPath, achievementIconPath,
        buildingPrefabPath, headLHSpinePrefabPath, heroMvSpinePrefabPath, animalTraceSpinePrefabPath,
        animalTracePointsPrefabPath, breedAnimalPrefabPath, fishSpinePrefabPath)

// Scripts ask for an object first.
static AssetsManager* assetsManager() {
  // The functions and snowy are static, so this object carries no state; it is there to give a
  // pointer.
  static AssetsManager only;
  return &only;
}
KNOWN_AS(AssetsManager, getInstance, assetsManager)

namespace {

// An atlas that does not load gives an empty Sprite, which tests as false. The fallbacks below
// depend on that.
Sprite fromAtlas(const char* atlas, const std::string& name) {
  const auto loaded = Assets::load<Atlas>(AssetsConf::assetPath + atlas);
  return loaded ? loaded->get(name) : Sprite();
}

// Looks in the winter atlas first when it snows. A building without a winter picture then shows
// its ordinary one instead of nothing.
Sprite ofBuildings(const std::string& name) {
  if (AssetsManager::snowy)
    if (const Sprite winter = fromAtlas(AssetsConf::buildingWinterPath, name)) return winter;
  return fromAtlas(AssetsConf::buildingIconPath, name);
}

// The same for pictures whose names are put together, which the log helps to check.
Sprite ofBuildings(const std::string& name, const std::string& prefab, const char* kind) {
  // The atlas is chosen once, so that the log names the one that is really searched first.
  const char* atlas = AssetsManager::snowy ? AssetsConf::buildingWinterPath : AssetsConf::buildingIconPath;
  OrlDebug::Log("============> load building icon:" + AssetsConf::assetPath + atlas);
  if (const Sprite found = fromAtlas(atlas, name)) return found;
  // Written whenever the first atlas lacks the picture, even if the next line then finds it in the
  // ordinary one.
  OrlDebug::Log(str("LoadBuildingIcon", kind, prefab, "==========", name));
  return fromAtlas(AssetsConf::buildingIconPath, name);
}

// A negative index means no number at all, while 0 is a number like others: "mill" with -1 stays
// "mill", with 0 it becomes "mill0".
std::string withIndex(const std::string& name, int index) {
  return index < 0 ? name : name + std::to_string(index);
}

// A template that is missing is not looked for again.
SceneObject* prefab(const std::string& folder, const std::string& name) {
  // Holds full addresses and is never emptied, so a template that turns up later in the run is
  // still reported as missing.
  static std::unordered_set<std::string> missing;
  const std::string address = AssetsConf::resPath + folder + name + ".prefab";
  if (missing.contains(address)) return nullptr;
  SceneObject* found = Assets::prefab(address);
  if (!found) missing.insert(address);
  return found;
}

// Models are named with two characters in front that their templates lack.
std::string heroTemplate(const std::string& model) {
  // "ab1001" becomes "sk1001". The min keeps substr() from throwing on a model shorter than two
  // characters, which gives just "sk".
  return "sk" + model.substr(std::min<size_t>(2, model.size()));
}

}  // namespace

// --- Icons ---

Sprite AssetsManager::LoadAchievementIcon(const std::string& name) {
  HOTFIX_VALUE(name);
  return fromAtlas(AssetsConf::achievementIconPath, name);
}

Sprite AssetsManager::LoadTaskTypeIcon(const std::string& name) {
  HOTFIX_VALUE(name);
  return fromAtlas(AssetsConf::TaskTypeIconPath, name);
}

Sprite AssetsManager::LoadChargeRes(const std::string& name) {
  HOTFIX_VALUE(name);
  // Without a name the atlas is not even loaded.
  return name.empty() ? Sprite() : fromAtlas(AssetsConf::chargePath, name);
}

Sprite AssetsManager::LoadFishingIcon(const std::string& funcname) {
  HOTFIX_VALUE(funcname);
  return fromAtlas(AssetsConf::fishingIconPath, funcname);
}

Sprite AssetsManager::LoadLitterItemIcon(int id) {
  HOTFIX_VALUE(id);
  const auto row = ItemJsonData::getItemData(id);
  // This atlas has the size in its picture names: "apple" is looked up as "apple60x60".
  return row ? fromAtlas(AssetsConf::litterItemIconPath, row->F_picture + "60x60") : Sprite();
}

Sprite AssetsManager::LoadItemBoardIcon(int id) {
  HOTFIX_VALUE(id);
  // Ids below 1 get the first board: 0 gives "qdwpk_1", 4 gives "qdwpk_4". There is no upper
  // bound, so a number beyond the atlas finds no picture.
  return fromAtlas(AssetsConf::ItemBoardIconPath, "qdwpk_" + std::to_string(std::max(id, 1)));
}

Sprite AssetsManager::LoadBuildingMenuIcon(const std::string& btnName) {
  HOTFIX_VALUE(btnName);
  return fromAtlas(AssetsConf::buildingMenuIconPath, btnName);
}

Sprite AssetsManager::LoadFuncIcon(const std::string& funcname) {
  HOTFIX_VALUE(funcname);
  return fromAtlas(AssetsConf::funcIconPath, funcname);
}

Sprite AssetsManager::LoadCropGrowSprite(int itemid, int index) {
  HOTFIX_VALUE(itemid, index);
  const auto row = ItemJsonData::getItemData(itemid);
  // An empty picture name would otherwise be looked up as "_2" or the like.
  if (!row || row->F_picture.empty()) return {};
  return fromAtlas(AssetsConf::cropGrowingPath, row->F_picture + "_" + std::to_string(index));
}

Sprite AssetsManager::LoadBuildingBaseModel(const std::string& modelname) {
  HOTFIX_VALUE(modelname);
  return fromAtlas(AssetsConf::buildingModelBasePath, modelname);
}

Sprite AssetsManager::LoadHeroSprite(const std::string& heroname) {
  HOTFIX_VALUE(heroname);
  return fromAtlas(AssetsConf::heroIconPath, heroname);
}

Sprite AssetsManager::LoadHeroTypeSprite(const std::string& picname) {
  HOTFIX_VALUE(picname);
  return fromAtlas(AssetsConf::heroTypeIconPath, picname);
}

Sprite AssetsManager::LoadHeroHeadSprite(const std::string& heroname) {
  HOTFIX_VALUE(heroname);
  // The default stands in for an empty name only, not for a name that the atlas lacks.
  return fromAtlas(AssetsConf::heroHeadIconPath, heroname.empty() ? "TX_default" : heroname);
}

Sprite AssetsManager::LoadHeroTitleSprite(int heroquality) {
  HOTFIX_VALUE(heroquality);
  // The pictures are named by the bare number, so quality 3 is "3".
  return fromAtlas(AssetsConf::heroTitleIconPath, std::to_string(heroquality));
}

Sprite AssetsManager::LoadExchangeGoodsIcon(const std::string& name) {
  HOTFIX_VALUE(name);
  return fromAtlas(AssetsConf::exchangeGoodsIconPath, name);
}

Sprite AssetsManager::LoadItemIcon(const std::string& name, int type) {
  HOTFIX_VALUE(name, type);
  // Only whole heads are told apart here. Pieces of heroes go to the item atlas, unlike in the
  // overload by id.
  return fromAtlas(type == ItemType::heroHead ? AssetsConf::heroHeadIconPath : AssetsConf::itemIconPath,
                   name);
}

Sprite AssetsManager::LoadItemIcon(int id) {
  HOTFIX_VALUE(id);
  const auto row = ItemJsonData::getItemData(id);
  if (!row) return {};
  // Both ends belong to the range: 60 and 69 are taken from the fishing atlas, 59 and 70 are not.
  // It returns before the test for heads.
  if (row->F_type >= 60 && row->F_type <= 69) return LoadFishingIcon(row->F_picture);
  // A piece shows the head of its hero, so both types share one atlas.
  const bool head = row->F_type == ItemType::heroHead || row->F_type == ItemType::heroPiece;
  return fromAtlas(head && !row->F_picture.empty() ? AssetsConf::heroHeadIconPath : AssetsConf::itemIconPath,
                   row->F_picture);
}

Sprite AssetsManager::LoadBuffIcon(int id, const std::string& path) {
  HOTFIX_VALUE(id, path);
  const auto row = BuffJsonData::getItemData(id);
  // Path and icon are joined as they are, so a folder has to bring its own slash at the end. It
  // lies below assetPath, which LoadSprite() puts in front.
  return row ? LoadSprite(path + row->icon + ".png") : Sprite();
}

Sprite AssetsManager::LoadSprite(const std::string& path) {
  HOTFIX_VALUE(path);
  return Assets::sprite(AssetsConf::assetPath + path);
}

// --- Buildings ---

Sprite AssetsManager::LoadBuildingIcon(int id, int index) {
  HOTFIX_VALUE(id, index);
  const auto row = BuildingBaseData::getItemData(id);
  return row ? ofBuildings(withIndex(row->F_prefab, index)) : Sprite();
}

// With snow "mill" is looked up as "mill_ruin" in the winter atlas, otherwise as "mill" in the
// atlas of ruins. If that fails, the building is shown whole, in its season's picture. An id
// without a row ends with no sprite, since LoadBuildingIcon() finds no row either.
Sprite AssetsManager::ruinOf(int id) {
  const auto row = BuildingBaseData::getItemData(id);
  const std::string name = row ? std::string(row->F_prefab) : "";
  const Sprite ruin = snowy ? fromAtlas(AssetsConf::buildingWinterPath, name + "_ruin")
                            : fromAtlas(AssetsConf::buildingRuinPath, name);
  return ruin ? ruin : LoadBuildingIcon(id, -1);
}

// Gives the figure with its pictures swapped for winter ones of the same name. The original is
// shared and const, so the change is made to a copy, and each figure is copied only once. Without
// snow, or for null, the argument itself comes back.
std::shared_ptr<const Skeleton> AssetsManager::inSeason(const std::shared_ptr<const Skeleton>& figure) {
  // The key is a shared pointer and so keeps the original alive. Were it a bare address, a freed
  // figure's address could be used again and bring up the wrong copy.
  static std::map<std::shared_ptr<const Skeleton>, std::shared_ptr<const Skeleton>> inSnow;
  if (!snowy || !figure) return figure;
  // Makes an empty entry on the first request. The reference stays good in a std::map, and the
  // last line fills the entry through it.
  std::shared_ptr<const Skeleton>& known = inSnow[figure];
  if (known) return known;
  const auto snowed = std::make_shared<Skeleton>(*figure);
  // Pictures without a winter version keep the sprite they were copied with, so a figure may be
  // partly in snow.
  for (auto& [name, skin] : snowed->skins)
    for (Skeleton::Picture& picture : skin)
      if (picture.sprite)
        if (const Sprite white = fromAtlas(AssetsConf::buildingWinterPath, picture.sprite->name))
          picture.sprite = white;
  return known = snowed;
}

Sprite AssetsManager::LoadBuildingIconSale(int id, int index) {
  HOTFIX_VALUE(id, index);
  const auto row = BuildingBaseData::getItemData(id);
  // The number comes before the ending: "mill" with index 2 is "mill2_unlock".
  return row ? ofBuildings(withIndex(row->F_prefab, index) + "_unlock") : Sprite();
}

Sprite AssetsManager::LoadBuildingLockIcon(int id) {
  HOTFIX_VALUE(id);
  const auto row = BuildingBaseData::getItemData(id);
  if (!row || row->F_unlocked_prefab.empty()) return {};
  // The prefab and the last argument only go into the log; the picture is found by
  // F_unlocked_prefab.
  return ofBuildings(row->F_unlocked_prefab, row->F_prefab, "  lock");
}

Sprite AssetsManager::LoadDiKuaiUnLockIcon() {
  HOTFIX_VALUE();
  return ofBuildings("weijiesuodikuaijiesuo");
}

Sprite AssetsManager::LoadFenceIcon(int id, const std::string& type, int material) {
  HOTFIX_VALUE(id, type, material);
  const auto row = BuildingBaseData::getItemData(id);
  if (!row) return {};
  const std::string prefab = row->F_prefab;
  // The last two digits of the material end the name, each written separately so that a leading
  // zero stays: 7 gives "07", 12 gives "12", and 123 gives "23".
  return ofBuildings(str(prefab, "_", type, "_", material / 10 % 10, material % 10), prefab, "");
}

// --- Templates ---

SceneObject* AssetsManager::LoadPrefab(const std::string& path) {
  HOTFIX_VALUE(path);
  // The path has to include ".prefab", which is not added here as it is in prefab(). A miss is not
  // remembered either.
  return Assets::prefab(AssetsConf::resPath + path);
}

SceneObject* AssetsManager::LoadBuildingDownEffect(const std::string& res) {
  HOTFIX_VALUE(res);
  // These effects lie below assetPath, not among the templates below resPath, so prefab() cannot
  // build their address.
  return Assets::prefab(AssetsConf::assetPath + "Effect/Prefabs/FX_Scene/Down/" + res + ".prefab");
}

SceneObject* AssetsManager::LoadBuildingSpinePrefab(int id, int theme) {
  HOTFIX_VALUE(id, theme);
  const auto row = BuildingBaseData::getItemData(id);
  if (!row) return nullptr;
  static std::unordered_map<int, int> first;
  // try_emplace() leaves an entry that is already there. If building 12 is asked for with theme 3
  // and later with 5, both calls get theme 3.
  theme = first.try_emplace(id, theme).first->second;
  // Themes are written with two digits: 3 gives "_03", 12 gives "_12", and anything below 1 gives
  // the plain template.
  const std::string suffix = theme < 1 ? "" : theme < 10 ? str("_0", theme) : str("_", theme);
  return prefab(AssetsConf::buildingPrefabPath, row->F_prefab + suffix);
}

SceneObject* AssetsManager::LoadHeadLHSpinePrefab(int id) {
  HOTFIX_VALUE(id);
  const auto stars = HeroStarJsonData::getItemData(id);
  // The entry under 1 supplies the model, whatever star the hero has reached. Without a row or
  // that entry there is no template.
  const auto* first = stars ? stars->get(1) : nullptr;
  return first ? LoadHeadLHSpinePrefab((*first)->F_hero_model) : nullptr;
}

SceneObject* AssetsManager::LoadHeadLHSpinePrefab(const std::string& res) {
  HOTFIX_VALUE(res);
  // Takes the model's name as the table has it and changes its beginning; LoadHeroMvSpinePrefab()
  // uses its name unchanged.
  return prefab(AssetsConf::headLHSpinePrefabPath, heroTemplate(res));
}

SceneObject* AssetsManager::LoadHeroMvSpinePrefab(const std::string& name) {
  HOTFIX_VALUE(name);
  return prefab(AssetsConf::heroMvSpinePrefabPath, name);
}

SceneObject* AssetsManager::LoadAnimalTraceSpinePrefab(const std::string& name) {
  HOTFIX_VALUE(name);
  return prefab(AssetsConf::animalTraceSpinePrefabPath, name);
}

SceneObject* AssetsManager::LoadAnimalTracePointsPrefab(const std::string& name) {
  HOTFIX_VALUE(name);
  return prefab(AssetsConf::animalTracePointsPrefabPath, name);
}

SceneObject* AssetsManager::LoadBreedAnimalPrefab(const std::string& name) {
  HOTFIX_VALUE(name);
  return prefab(AssetsConf::breedAnimalPrefabPath, name);
}

SceneObject* AssetsManager::LoadFishSpinePrefab(int id, const std::string& name) {
  HOTFIX_VALUE(id, name);
  const auto row = ItemJsonData::getItemData(id);
  // The template is named by the item's row, not by the name passed in.
  return row ? prefab(AssetsConf::fishSpinePrefabPath, row->F_spine) : nullptr;
}
