#include "map/BottomBarControl.h"

#include "building/UBuildingManager.h"
#include "core/UserData.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"
#include "main/MainButtonUi.h"
#include "map/UPavementManager.h"
#include "map/URoadManager.h"
#include "map/UTerrainManager.h"
#include "task/Guide.h"

using Tarn::UPavementManager;
using Tarn::URoadManager;
using Tarn::UTerrainManager;

MEMBERS(BottomBarControl, Component, _instance, bar, panelTerrain, panelRoad, panelPavement, panelBuilding,
        kinds, OnClickTerrainMode, OnClickRoadMode, OnClickPavementMode, OnClickBuildingMode,
        ExitTerrainEditMode, ExitRoadEditMode, ExitPavementEditMode, ExitBuildingEditMode, paint, layRoad,
        layPavement)

Ref<BottomBarControl> BottomBarControl::_instance;

void BottomBarControl::created() {
  _instance = this;
}

void BottomBarControl::frame(float) {
  if (!Input::keyDown("F11")) return;
  // What is painted belongs to the player's own town, a guide leads to the buttons that the bar covers, and
  // each edit has a panel there.
  const bool edits = panelTerrain->active() || panelRoad->active() || panelPavement->active() ||
                     (panelBuilding && panelBuilding->active());
  const bool mayOpen = !Tarn::UserData::IsVisitor && !Guide::guiding && !edits;
  if (bar->active() || mayOpen) show(!bar->active());
}

void BottomBarControl::show(bool on) {
  bar->setActive(on);
  if (MainButtonUi::_instance) MainButtonUi::_instance->mainpanel->setActive(!on);
}

// --- Into a panel, and back to the bar ---

void BottomBarControl::leaveTo(const Ref<SceneObject>& panel, Signal<>& exitEvent, Handler back) {
  bar->setActive(false);
  exitEvent.add({this, back});
  for (const Ref<SceneObject>& row : kinds) row->setActive(true);
  panel->setActive(true);
}

void BottomBarControl::comeBack(const Ref<SceneObject>& panel, Signal<>& exitEvent, Handler back) {
  panel->setActive(false);
  for (const Ref<SceneObject>& row : kinds) row->setActive(false);
  exitEvent.remove({this, back});  // the next edit may belong to the build menu
  show(true);
}

void BottomBarControl::OnClickTerrainMode() {
  HOTFIX(this);
  leaveTo(panelTerrain, UTerrainManager::exitTerrainEditModeEvent, &BottomBarControl::ExitTerrainEditMode);
}

void BottomBarControl::ExitTerrainEditMode() {
  HOTFIX(this);
  comeBack(panelTerrain, UTerrainManager::exitTerrainEditModeEvent, &BottomBarControl::ExitTerrainEditMode);
}

void BottomBarControl::OnClickRoadMode() {
  HOTFIX(this);
  leaveTo(panelRoad, URoadManager::exitRoadEditModeEvent, &BottomBarControl::ExitRoadEditMode);
}

void BottomBarControl::ExitRoadEditMode() {
  HOTFIX(this);
  comeBack(panelRoad, URoadManager::exitRoadEditModeEvent, &BottomBarControl::ExitRoadEditMode);
}

void BottomBarControl::OnClickPavementMode() {
  HOTFIX(this);
  leaveTo(panelPavement, UPavementManager::exitPavementEditModeEvent,
          &BottomBarControl::ExitPavementEditMode);
}

void BottomBarControl::ExitPavementEditMode() {
  HOTFIX(this);
  comeBack(panelPavement, UPavementManager::exitPavementEditModeEvent,
           &BottomBarControl::ExitPavementEditMode);
}

void BottomBarControl::OnClickBuildingMode() {
  HOTFIX(this);
  UBuildingManager::isEditMode = true;
  panelBuilding->findDeep("Btn_lockBuilding")->setActive(true);
  leaveTo(panelBuilding, UBuildingManager::exitBuildingEditModeEvent,
          &BottomBarControl::ExitBuildingEditMode);
}

void BottomBarControl::ExitBuildingEditMode() {
  HOTFIX(this);
  comeBack(panelBuilding, UBuildingManager::exitBuildingEditModeEvent,
           &BottomBarControl::ExitBuildingEditMode);
  panelBuilding->findDeep("Btn_lockBuilding")->setActive(false);
  UBuildingManager::isEditMode = false;
}

// --- Beginning an edit ---

void BottomBarControl::paint(int ground) {
  HOTFIX(this, ground);
  UTerrainManager::instance->SwitchDrawType(ground);
  UTerrainManager::instance->StartTerrainEditMode();
}

void BottomBarControl::layRoad(int way) {
  HOTFIX(this, way);
  URoadManager::Instance()->SwitchDrawType(way);
  URoadManager::Instance()->StartRoadEdit(true);
}

void BottomBarControl::layPavement(int way) {
  HOTFIX(this, way);
  UPavementManager::Instance()->SwitchDrawType(way);
  UPavementManager::Instance()->StartPavementEdit(true);
}
