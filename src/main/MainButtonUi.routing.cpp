// How the main screen makes, opens and closes windows, and the panels of its own.
#include "main/MainButtonUi.h"

#include "building/UBuildingManager.h"
#include "building/UBuildingWindow.h"
#include "core/AssetsConf.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "main/MainMenuManager.h"
#include "map/CameraManager.h"
#include "production/PlantManager.h"
#include "task/Guide.h"
#include "ui/BaseWindow.h"
#include "ui/ItemMessageManager.h"
#include "ui/WindowManager.h"
#include "ui/wanted.h"

SceneObject& MainButtonUi::group(int number) const {
  const Bound<SceneObject>* groups[] = {&mapUIGroup,  &toolGroup,        &menuGroup,
                                        &editUIGroup, &windowsGroup,     &frontWindowGroup,
                                        &tipsGroup,   &AchievementGroup, &marketSceneGroup};
  return **groups[number];
}

Ref<BaseWindow> MainButtonUi::UpdateWindow(int type) {
  HOTFIX_VALUE(this, type);
  if (const auto made = Window.find(type); made != Window.end() && made->second) return made->second;
  const WindowManager::Row* row = WindowManager::row(type);
  const SceneObject* prefab =
      row ? Assets::prefab(AssetsConf::resPath + "Prefab/UI/" + row->prefab + ".prefab") : nullptr;
  if (!prefab) return nullptr;
  auto outside = copyOutside(*prefab);
  outside->setActive(false);
  const Ref<BaseWindow> window = group(row->group).adopt(std::move(outside)).get<BaseWindow>();
  if (!window) return nullptr;
  window->type = type;
  return Window[type] = window;
}

void MainButtonUi::show(int type) {
  HOTFIX(this, type);
  if (!WindowManager::row(type)) return OrlDebug::LogError(str("no window has the number ", type));
  if (tapped()) open(type);
}

void MainButtonUi::InitWindow(int type, Building building, Action callback) {
  HOTFIX(this, type, building, callback);
  const Ref<BaseWindow> window = UpdateWindow(type);
  if (!window) return;
  const WindowManager::Row& row = *WindowManager::row(type);
  window->ShowWindow(type, row.withEffect(), building, std::move(callback), row.fromMainUI(), nullptr);
}

void MainButtonUi::CloseWindow(int type, Action callback) {
  HOTFIX(this, type, callback);
  const auto window = Window.find(type);
  if (window == Window.end() || !window->second) return;
  const WindowManager::Row& row = *WindowManager::row(type);
  window->second->HideWindow(row.withEffect(), std::move(callback), row.fromMainUI());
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
  for (const auto& windows : {windowsGroup, frontWindowGroup, tipsGroup, marketSceneGroup})
    for (const Ref<SceneObject>& window : windows->children()) window->setActive(false);
  uiusing = false;
  want(WindowType::NONE);
  BaseWindow::recall();
  if (MainMenuManager::instance) MainMenuManager::instance->showButton(nullptr);
}

void MainButtonUi::CloseOtherWnd() {
  HOTFIX(this);
  if (!Guide::awaits(Act::Harvested)) closePlant();
  CloseBuild();
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
}

// --- Panels of the main screen ---

void MainButtonUi::openPlant(Building CropBuild, int itemid) {
  HOTFIX(this, CropBuild, itemid);
  if (!plant) return;
  plant->setActive(true);
  plant->get<PlantManager>()->show(CropBuild, itemid);
  mainpanel->setActive(false);
}

void MainButtonUi::closePlant() {
  HOTFIX(this);
  if (plant) plant->get<PlantManager>()->close();
  mainpanel->setActive(true);
}

void MainButtonUi::harvestAllPlant() {
  HOTFIX(this);
  closePlant();
  PlantManager::harvestAll();
}

void MainButtonUi::OpenGenrepanel() {
  HOTFIX(this);
  if (!tapped()) return;
  if (!genrepanel) return;
  genrepanel->setActive(true);
  genrepanel->get<UBuildingWindow>()->show();
}

void MainButtonUi::CloseBuild() {
  HOTFIX(this);
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
  if (genrepanel && genrepanel->active()) genrepanel->get<UBuildingWindow>()->onClickClose();
}

// A bubble over the thing that it tells of.
void MainButtonUi::openItemMessage(int id, Ref<SceneObject> transform, int type) {
  HOTFIX(this, id, transform, type);
  if (!tapped(2)) return;
  const Ref<BaseWindow> bubble = UpdateWindow(WindowType::ItemMessage);
  if (!bubble || !transform) return;
  SceneObject& object = bubble->object();
  object.setWorldPosition(transform->worldPosition());
  const SceneObject* board = object.findDeep("board");
  const float height = transform->size().y * transform->scale().y + (board ? board->size().y : 0);
  object.setPosition(object.position() + Vec3{0, height / 2});
  InitWindow(WindowType::ItemMessage, {}, [=] {
    if (const auto shown = window<ItemMessageManager>(WindowType::ItemMessage))
      shown->initItemMessage(id, type);
  });
}

void MainButtonUi::CloseItemMessage() {
  HOTFIX(this);
  if (const auto bubble = opened<ItemMessageManager>(WindowType::ItemMessage)) bubble->Close();
}
