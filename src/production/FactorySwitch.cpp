/*
 * Dresses the shared factory window for one building. SwitchAtlas picks a skin by building type,
 * works out the theme's suffix and removes the old machine; then LoadSwitchAsset fetches the
 * atlas, machine and claw, and SwitchImage hands out the pictures. SwitchImage takes the atlas
 * that LoadSwitchAsset has just stored, so the two can't change places.
 */
#include "production/FactorySwitch.h"

#include "building/UBuilding.h"
#include "core/AssetsConf.h"
#include "core/timeText.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "engine/image.h"

MEMBERS(FactorySwitch, Component, machineObject, WplXia, top, bottom, GoToWorkShop, themeStr, SwitchAtlas,
        LoadSwitchAsset, SwitchImage, switchHook, factoryAtlas, hookPerfab, board, Top, titleBoard, chuansong,
        quit, machineNode)

using Type = BuildingType;

namespace {

struct Skin {
  std::string atlas;
  int number;  // of the machine and the claw
};

// Some kinds share their looks.
Skin skinOf(int building) {
  switch (building) {
    case Type::gaodianfang:
      return {"gaodianfang", 3};
    case Type::fangzhichang:
      return {"fangzhichang", 8};
    case Type::zhiyichang:
    case Type::zhitangchang:
      return {"zhiyichang", 9};
    case Type::siliaochang:
      return {"siliaojiagongchang", 6};
    case Type::kuaicandian:
      return {"cantingchaozuojian", 2};
    case Type::ruzhipinchang:
      return {"ruzhipinchaozuojian", 5};
    case Type::guantouchang:
      return {"guantouchang", 4};
    case Type::guozhichang:
      return {"guozhichang", 7};
    case Type::yaochang:
      return {"yaochang", 12};
    case Type::lingshichang:
      return {"lingshichang", 10};
    case Type::tiaoliaochang:
      return {"tiaoliaochang", 11};
    case Type::shougongfang:
      return {"shougongfang", 13};
    case Type::shaokaodian:
      return {"shaokaodian", 14};
    // A type without a case of its own gets machine 1, so there is a skin for whatever building is
    // passed in.
    default:
      return {"shipinjiagongchang", 1};
  }
}

}  // namespace

void FactorySwitch::SwitchAtlas(Ref<UBuilding> building) {
  HOTFIX(this, building);
  const Skin skin = skinOf(building->buildingType);
  const std::string number = twoDigits(skin.number);
  themeStr = building->modelTheme > 0 ? "_" + twoDigits(building->modelTheme) : "";
  // The old copy has to go before LoadSwitchAsset puts a new one under machineNode, or both would
  // stand there.
  if (machineObject) machineObject->destroy();
  // The two nulls make LoadSwitchAsset fetch both templates by address. The machine's address
  // still lacks ".prefab", because the theme's suffix may have to go in between; the claw's is
  // complete.
  LoadSwitchAsset(nullptr, nullptr, "UI/Factory/landscape/MainMenu/Atlas/" + skin.atlas + ".spriteatlas",
                  "Prefab/UI/Factory/Machine/machine_" + number,
                  "Prefab/UI/Factory/HookSpine/FactoryPawSpine_" + number + ".prefab");
  SwitchImage(factoryAtlas);
}

// Rooms are large pictures: only one of them is kept.
void FactorySwitch::LoadSwitchAsset(Ref<SceneObject> curryMachine, Ref<SceneObject> curryHook,
                                    std::string sapath, std::string objpath, std::string spinePath) {
  HOTFIX(this, curryMachine, curryHook, sapath, objpath, spinePath);
  const std::string atlas = AssetsConf::assetPath + sapath, machine = AssetsConf::resPath + objpath;
  // The exchange stores the new address and hands back the old one for release. Showing the same
  // kind of building again skips this, and its atlas stays loaded.
  if (atlasPath != atlas) Assets::release(std::exchange(atlasPath, atlas));
  factoryAtlas = Assets::load<Atlas>(atlas);
  if (!curryMachine) {
    const std::string themed = machine + themeStr + ".prefab";
    // Machine 3 in theme 2 tries "machine_03_02.prefab" first and falls back to
    // "machine_03.prefab".
    curryMachine = Assets::prefab(Assets::exists(themed) ? themed : machine + ".prefab");
  }
  if (!curryHook) curryHook = Assets::prefab(AssetsConf::resPath + spinePath);
  // The machine is copied into the scene, and the copy is what SwitchAtlas destroys next time. The
  // claw is kept as a template.
  if (curryMachine) machineObject = copy(*curryMachine, &*machineNode);
  hookPerfab = curryHook;
}

void FactorySwitch::SwitchImage(Shared<const Atlas> factoryAtlas) {
  HOTFIX(this, factoryAtlas);
  if (!factoryAtlas) return;
  const auto themed = [&](const std::string& name) {
    // An empty sprite counts as false, so a picture the theme doesn't bring comes from its plain
    // name.
    const Sprite own = themeStr.empty() ? Sprite() : factoryAtlas->get(name + themeStr);
    return own ? own : factoryAtlas->get(name);
  };
  board->sprite = themed("bg");
  titleBoard->sprite = themed("btwz");
  // From here on the pictures have no themed variant and are looked up by their plain names.
  Top->sprite = factoryAtlas->get("ding");
  chuansong->sprite = factoryAtlas->get("chuansongdai");
  quit->sprite = factoryAtlas->get("anback");
  top = factoryAtlas->get("lankuanghou");
  bottom = factoryAtlas->get("lankuangqian");
  WplXia = factoryAtlas->get("wplxia");
}

void FactorySwitch::switchHook(Ref<SceneObject> hook, int type) {
  HOTFIX(this, hook, type);
  if (hook) hook->destroy();
}
