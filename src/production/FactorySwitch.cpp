#include "production/FactorySwitch.h"

#include "building/UBuilding.h"
#include "building/countdown.h"
#include "core/AssetsConf.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "engine/image.h"

MEMBERS(FactorySwitch, Component, machineObject, WplXia, top, bottom, GoToWorkShop, themeStr, SwitchAtlas,
        board, Top, titleBoard, chuansong, quit, machineNode)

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
    default:
      return {"shipinjiagongchang", 1};
  }
}

}  // namespace

void FactorySwitch::SwitchAtlas(Ref<UBuilding> building) {
  HOTFIX(this, building);
  const Skin skin = skinOf(building->buildingType);
  themeStr = building->modelTheme > 0 ? "_" + twoDigits(building->modelTheme) : "";
  if (machineObject) machineObject->destroy();
  SwitchImage(AssetsConf::assetPath + "UI/Factory/landscape/MainMenu/Atlas/" + skin.atlas + ".spriteatlas");
  LoadSwitchAsset(skin.number);
}

// Rooms are large pictures: only one of them is kept.
void FactorySwitch::SwitchImage(const std::string& address) {
  if (factoryAtlas != address) Assets::release(std::exchange(factoryAtlas, address));
  const auto atlas = Assets::load<Atlas>(address);
  if (!atlas) return;
  const auto themed = [&](const std::string& name) {
    const Sprite own = themeStr.empty() ? Sprite() : atlas->get(name + themeStr);
    return own ? own : atlas->get(name);
  };
  board->sprite = themed("bg");
  titleBoard->sprite = themed("btwz");
  Top->sprite = atlas->get("ding");
  chuansong->sprite = atlas->get("chuansongdai");
  quit->sprite = atlas->get("anback");
  top = atlas->get("lankuanghou");
  bottom = atlas->get("lankuangqian");
  WplXia = atlas->get("wplxia");
}

void FactorySwitch::LoadSwitchAsset(int number) {
  const std::string folder = AssetsConf::resPath + "Prefab/UI/Factory/";
  const std::string machine = folder + "Machine/machine_" + twoDigits(number), themed = machine + themeStr;
  const SceneObject* prefab =
      Assets::prefab((Assets::exists(themed + ".prefab") ? themed : machine) + ".prefab");
  if (prefab) machineObject = copy(*prefab, &*machineNode);
  hookPerfab = Assets::prefab(folder + "HookSpine/FactoryPawSpine_" + twoDigits(number) + ".prefab");
}
