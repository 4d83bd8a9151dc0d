// What the player chooses in the build menu goes to the editor that places it in the town. When that is done,
// the main screen comes back.
#include "building/UBuildingWindow.h"

#include "building/UBuildingManager.h"
#include "building/menuEntry.h"
#include "engine/hotfix.h"
#include "map/UPavementManager.h"
#include "map/URoadManager.h"
#include "map/UTerrainManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"

using Tarn::UPavementManager;
using Tarn::URoadManager;
using Tarn::UTerrainManager;

void UBuildingWindow::choose(const Entry& entry, const Ref<SceneObject>& cell) {
  onItemClick(entry->building_type);
  std::string lacking;
  if (Guide::pointsAt(cell) && checkGoldEnough(MenuEntry(entry->building_type).id, lacking))
    Guide::touched(cell);
}

void UBuildingWindow::onItemClick(std::string buildingtype) {
  HOTFIX(this, buildingtype);
  const MenuEntry offer(buildingtype);
  switch (offer.kind) {
    case MenuEntry::Ground:
      UTerrainManager::instance->SwitchDrawType(offer.id);
      UTerrainManager::instance->StartTerrainEditMode();
      return handOver(UTerrainManager::exitTerrainEditModeEvent, &UBuildingWindow::ExitTerrainEditMode,
                      panelTerrain);
    case MenuEntry::Road:
      URoadManager::Instance()->SwitchDrawType(offer.id);
      URoadManager::Instance()->StartRoadEdit(true);
      return handOver(URoadManager::exitRoadEditModeEvent, &UBuildingWindow::ExitRoadEditMode, panelRoad);
    case MenuEntry::Pavement:
      UPavementManager::Instance()->SwitchDrawType(offer.id);
      UPavementManager::Instance()->StartPavementEdit(true);
      return handOver(UPavementManager::exitPavementEditModeEvent, &UBuildingWindow::ExitPavementEditMode,
                      panelPavement);
    case MenuEntry::Building:
      if (std::string lacking; !checkGoldEnough(offer.id, lacking)) return ToastManager::tip(lacking);
      UBuildingManager::Instance()->SwitchType(offer.id);
      UBuildingManager::Instance()->createNewBuilding(0);
      return handOver(UBuildingManager::exitBuildingEditModeEvent, &UBuildingWindow::ExitBuildingEditMode,
                      nullptr);
    case MenuEntry::Unknown:
      return;
  }
}

// Roads and pavement can be taken away again; which of them, the open category says.
void UBuildingWindow::onClickDestroy() {
  HOTFIX(this);
  const MenuEntry offer(buildingType);
  if (offer.kind == MenuEntry::Road) {
    URoadManager::Instance()->startEraseRoad();
    handOver(URoadManager::exitRoadEditModeEvent, &UBuildingWindow::ExitRoadEditMode, panelRoad);
  } else if (offer.kind == MenuEntry::Pavement) {
    UPavementManager::Instance()->StartErasePavement();
    handOver(UPavementManager::exitPavementEditModeEvent, &UBuildingWindow::ExitPavementEditMode,
             panelPavement);
  }
}

void UBuildingWindow::handOver(Signal<>& exitEvent, Handler back, const Ref<SceneObject>& panel) {
  exitEvent.add({this, back});
  if (panel) panel->setActive(true);
  mainMenu->setActive(false);
  object().setActive(false);
}

// The editors can be entered from elsewhere, too; then their end is no matter of the menu's.
void UBuildingWindow::takeBack(Signal<>& exitEvent, Handler back, const Ref<SceneObject>& panel) {
  exitEvent.remove({this, back});
  if (panel) panel->setActive(false);
  mainMenu->setActive(true);
}

void UBuildingWindow::ExitTerrainEditMode() {
  HOTFIX(this);
  takeBack(UTerrainManager::exitTerrainEditModeEvent, &UBuildingWindow::ExitTerrainEditMode, panelTerrain);
}

void UBuildingWindow::ExitRoadEditMode() {
  HOTFIX(this);
  takeBack(URoadManager::exitRoadEditModeEvent, &UBuildingWindow::ExitRoadEditMode, panelRoad);
}

void UBuildingWindow::ExitPavementEditMode() {
  HOTFIX(this);
  takeBack(UPavementManager::exitPavementEditModeEvent, &UBuildingWindow::ExitPavementEditMode,
           panelPavement);
}

void UBuildingWindow::ExitBuildingEditMode() {
  HOTFIX(this);
  takeBack(UBuildingManager::exitBuildingEditModeEvent, &UBuildingWindow::ExitBuildingEditMode, nullptr);
}
