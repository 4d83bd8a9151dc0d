#include "production/FactoryStuffManager.h"

#include <algorithm>

#include "building/UBuildingManager.h"
#include "core/AssetsManager.h"
#include "core/MusicManager.h"
#include "core/tables/general.h"
#include "core/tables/production.h"
#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "map/CameraManager.h"
#include "market/InventoryManager.h"
#include "production/PlantManager.h"
#include "ui/MainButtonUi.h"
#include "ui/MainMenuManager.h"
#include "ui/ToastManager.h"

MEMBERS(FactoryStuffManager, Component, itemId, type, img, numTxt, inventoryTxt, init, OnClickGetItem)

using Type = BuildingType;
using Building = Ref<UBuilding>;

namespace {

constexpr int opensSound = 38;
constexpr float cameraTime = 0.5f;

bool isFactory(int type) {
  return type >= Type::shipinjiagongchang && type <= Type::shaokaodian && type != Type::shougongfang;
}
bool isFarm(int type) {
  return type >= Type::danjichang && type <= Type::yangyangchang;
}

void closeWindowOf(int type, MainButtonUi& main) {
  if (isFactory(type)) return main.CloseFactory();
  if (isFarm(type)) return main.closeBreed();
  if (type == Type::kuaidizhan) return main.CloseExpress();
  if (type == Type::gaotie) return main.CloseTrain();
  if (type == Type::gangkou) return main.ClosePort();
}

Building firstFree(int type) {
  for (const auto& [id, building] : UBuildingManager::buildingDic)
    if (building->buildingType == type && !building->isGrowed) return building;
  return nullptr;
}

void look(const Building& building, std::function<void()> there) {
  CameraManager::instance->moveMainCameraToPosition(building, std::move(there), cameraTime);
}

// The first field on which nothing grows, with the seed that is wanted.
void goToField(const Building& any, int seed) {
  const Building free = firstFree(Type::gengdi);
  if (!free) return look(any, [] { ToastManager::tip("请收割后种植"); });
  look(free, [free, seed] {
    PlantManager::finishFlag = false;
    if (MainButtonUi::_instance) MainButtonUi::_instance->openPlant(free, seed);
    if (MainMenuManager::instance) MainMenuManager::instance->showButton(nullptr);
  });
}

void goToBroken(const Building& building) {
  look(building, [building] {
    const Ref<MainButtonUi> main = MainButtonUi::_instance;
    if (!building || !main || building->GetState() != UBuilding::Broken || !building->NeedFixed()) return;
    main->OpenUnlockBuildingWindow(building);
    main->CloseOtherWnd();
  });
}

void goTo(int type, int item, MainButtonUi& main) {
  constexpr int buildFirst = 70722;
  const Building* known = UBuildingManager::buildingforTypeDic.get(type);
  if (!known || !*known) {
    if (MainMenuManager::instance) MainMenuManager::instance->showButton(nullptr);
    const auto kind = BuildingBaseData::getItemData(type);
    const auto tip = TipJsonData::getItemData(buildFirst);
    if (kind && tip) ToastManager::tip(str(std::string(tip->F_des), std::string(kind->F_name)));
    return;
  }
  const Building building = *known;
  if (building->GetState() != UBuilding::Idle) return goToBroken(building);
  if (type == Type::gengdi) return goToField(building, item);
  if (type == Type::shuichang) return look(building, nullptr);
  if (isFactory(type))
    main.openFactory(building, nullptr);
  else if (isFarm(type))
    main.openBreed(building, nullptr);
  else if (type == Type::fishing)
    main.openFishingPool(building, nullptr);
  else
    return;
  MusicManager::play(opensSound);
}

}  // namespace

void FactoryStuffManager::init(int id, int num, int type) {
  HOTFIX(this, id, num, type);
  itemId = id;
  this->type = type;
  const int owned = InventoryManager::inquireAmount(id);
  img->sprite = AssetsManager::LoadItemIcon(id);
  numTxt->setText(str("/", num));
  inventoryTxt->setText(std::to_string(owned));
  for (const Bound<Text>& text : {numTxt, inventoryTxt})
    text->outline = utils::getColorFromString(owned < num ? "#ee0f0f" : "#3eb509");
}

void FactoryStuffManager::OnClickGetItem() {
  HOTFIX(this);
  constexpr int madeHere = 70706;
  const auto recipe = SynthesisJsonData::getItemData(itemId);
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!recipe || !main) return;
  if (type == recipe->F_building) {
    ToastManager::tip(madeHere);
  } else if (type != 0) {
    closeWindowOf(type, *main);
    goTo(recipe->F_building, itemId, *main);
  }
  main->CloseSkipUI();
}
