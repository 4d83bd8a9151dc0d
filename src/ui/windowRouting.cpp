// How the main screen makes, opens and closes windows, and the panels of its own.
#include "building/UBuildingManager.h"
#include "core/AssetsConf.h"
#include "core/LoadExcelData.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "map/CameraManager.h"
#include "production/PlantManager.h"
#include "task/Guide.h"
#include "ui/BaseWindow.h"
#include "ui/MainButtonUi.h"
#include "ui/MainMenuManager.h"
#include "ui/tell.h"

SceneObject& MainButtonUi::group(int number) const {
  const Bound<SceneObject>* groups[] = {&mapUIGroup,  &toolGroup,        &menuGroup,
                                        &editUIGroup, &windowsGroup,     &frontWindowGroup,
                                        &tipsGroup,   &AchievementGroup, &marketSceneGroup};
  return **groups[number];
}

// Features that are not there yet get a plain window that says its name.
Ref<BaseWindow> MainButtonUi::UpdateWindow(int type) {
  HOTFIX_VALUE(this, type);
  if (const auto made = Window.find(type); made != Window.end() && made->second) return made->second;
  const WindowManager::Row& row = WindowManager::Path.at(type);
  const std::string templates = AssetsConf::resPath + "Prefab/UI/", own = templates + row.prefab + ".prefab";
  const bool there = Assets::exists(own);
  const SceneObject* prefab = Assets::prefab(there ? own : templates + "Main/Plain.prefab");
  if (!prefab) return nullptr;
  auto outside = copyOutside(*prefab);
  outside->setActive(false);
  SceneObject& made = group(row.group).adopt(std::move(outside));
  if (!there) {
    made.name = row.prefab;
    made.get<PlainWindow>()->title->setText(row.title);
  }
  const Ref<BaseWindow> window = made.get<BaseWindow>();
  if (!window) return nullptr;
  window->type = type;
  return Window[type] = window;
}

void MainButtonUi::InitWindow(int type, Building building, Action callback) {
  HOTFIX(this, type, building, callback);
  const Ref<BaseWindow> window = UpdateWindow(type);
  const WindowManager::Row& row = WindowManager::Path.at(type);
  if (window) window->ShowWindow(type, row.effect, building, std::move(callback), row.fromMainUI, nullptr);
}

void MainButtonUi::CloseWindow(int type, Action callback) {
  HOTFIX(this, type, callback);
  const auto window = Window.find(type);
  const WindowManager::Row& row = WindowManager::Path.at(type);
  if (window != Window.end() && window->second)
    window->second->HideWindow(row.effect, std::move(callback), row.fromMainUI);
}

void MainButtonUi::CloseWindowUI(int WindowKey) {
  HOTFIX(this, WindowKey);
  const auto window = Window.find(WindowKey);
  if (window != Window.end() && window->second && window->second->object().active())
    CloseWindow(WindowKey, nullptr);
}

void MainButtonUi::CloseSkipUI() {
  HOTFIX(this);
  CloseWindowUI(WindowType::SkipUI);
}

// So that what comes next stands alone. No window hears of it.
void MainButtonUi::CloseAllWnd() {
  HOTFIX(this);
  for (const auto& windows : {windowsGroup, frontWindowGroup, tipsGroup})
    for (const Ref<SceneObject>& window : windows->children()) window->setActive(false);
  uiusing = false;
  if (const Ref<MainMenuManager> menu = MainMenuManager::instance) {
    menu->lendCurrency(nullptr);
    menu->showButton(nullptr);
  }
}

void MainButtonUi::CloseOtherWnd() {
  HOTFIX(this);
  constexpr int planting = 1, choosesSeed = 7;  // a step of the guide that needs the panel
  if (!Guide::isAt(planting, choosesSeed)) closePlant();
  CloseBuild();
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
}

// --- Panels of the main screen ---

void MainButtonUi::openPlant(Building CropBuild, int itemid) {
  HOTFIX(this, CropBuild, itemid);
  if (!plant) return tell(plant, "show", CropBuild, itemid);
  plant->setActive(true);
  tell(plant, "show", CropBuild, itemid);
  mainpanel->setActive(false);
}

void MainButtonUi::closePlant() {
  HOTFIX(this);
  if (plant) tell(plant, "close");
  mainpanel->setActive(true);
}

void MainButtonUi::harvestAllPlant() {
  HOTFIX(this);
  closePlant();
  PlantManager::harvestAll();
}

void MainButtonUi::OpenGenrepanel() {
  HOTFIX(this);
  if (!LoadExcelData::AddLockMessageDic(UBuildingManager::pointerupID)) return;
  if (genrepanel) genrepanel->setActive(true);
  tell(genrepanel, "show");
}

void MainButtonUi::CloseBuild() {
  HOTFIX(this);
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
  if (genrepanel && genrepanel->active()) tell(genrepanel, "onClickClose");
}

// A bubble over the thing that it tells of.
void MainButtonUi::openItemMessage(int id, Ref<SceneObject> transform, int type) {
  HOTFIX(this, id, transform, type);
  if (!LoadExcelData::AddLockMessageDic(UBuildingManager::pointerupID, 2)) return;
  const Ref<BaseWindow> bubble = UpdateWindow(WindowType::ItemMessage);
  if (!bubble || !transform) return;
  SceneObject& object = bubble->object();
  object.setWorldPosition(transform->worldPosition());
  const SceneObject* board = object.findDeep("board");
  const float height = transform->size().y * transform->scale().y + (board ? board->size().y : 0);
  object.setPosition(object.position() + Vec3{0, height / 2});
  InitWindow(WindowType::ItemMessage, {},
             telling(WindowType::ItemMessage, "initItemMessage", {toValue(id), toValue(type)}));
}

void MainButtonUi::CloseItemMessage() {
  HOTFIX(this);
  if (const Ref<BaseWindow> bubble = Window[WindowType::ItemMessage]) tell(bubble->object(), "Close");
}
