/*
 * Finds the way from a place's number, which is a type of window or of building, to what the
 * player should see. OnClickSkip with a task's row looks in placesOfTasks first, where
 * f_Jump_comparisonvalue says which building, crop or menu entry is meant; other places go to
 * open, which tries places and then factories and farms. Both overloads do nothing while
 * MainButtonUi has no instance, and set uiusing once the way has been taken.
 */
#include "task/TaskJump.h"

#include <algorithm>
#include <map>

#include "building/UBuildingManager.h"
#include "building/UBuildingWindow.h"
#include "building/workshops.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/tables/general.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "map/CameraManager.h"
#include "minigame/fishing/FishingWindow.h"
#include "production/BreedManager.h"
#include "production/CropManager.h"
#include "production/FactoryManager.h"
#include "production/PlantManager.h"
#include "toast/ToastManager.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"
#include "ui/wanted.h"

MEMBERS(TaskJump, void, (OnClickSkip, void(int), void(Row<TaskCompJsonData>)))

namespace {

using Building = Ref<UBuilding>;
using Manager = UBuildingManager;

constexpr int fishingPond = 209, fishingHouse = 2001, fishery = 2404;  // all at the same water
constexpr int buildMenu = 1000;
constexpr int planting = 161, harvesting = 102;  // what such a task counts: one kind of crop, or all

// Doesn't check the instance: both OnClickSkip overloads do so before any helper here runs.
MainButtonUi& main() {
  return *MainButtonUi::_instance;
}

// The building of a type that stands and has nothing to finish first.
Building ready(int type) {
  const Building* building = Manager::buildingforTypeDic.get(type);
  return building && *building && (*building)->GetState() == UBuilding::Idle ? *building : nullptr;
}

// Gives null after a toast that names the building; if the tip or the building's row is missing,
// it gives null without a word.
Building readyOrTold(int type) {
  const Building building = ready(type);
  const auto tip = TipJsonData::getItemData(Tip::needBuilding);
  const auto row = BuildingBaseData::getItemData(type);
  if (!building && tip && row) ToastManager::tip(tip->F_des + row->F_name);
  return building;
}

// --- Production ---

void openProduction(const Building& building, MainButtonUi::Action callback = {}) {
  // Lets callers pass on what readyOrTold gave without a check of their own. The callback is
  // dropped in that case.
  if (!building) return;
  if (isFactory(building->buildingType))
    main().openFactory(building, std::move(callback));
  else if (isFarm(building->buildingType))
    main().openBreed(building, std::move(callback));
}

// The first production building of the town decides.
void openAnyProduction() {
  for (const auto& [id, building] : Manager::buildingDic) {
    if (!isWorkshop(building->buildingType)) continue;
    // If that first one is busy, nothing opens and no other is tried.
    if (building->GetState() == UBuilding::Idle) openProduction(building);
    return;
  }
}

void openWorkers(int type) {
  const int level = MainMenuManager::HeroUnlockLevel();
  // Comes before the building is looked up, so a player below the level gets one toast and not a
  // second one about the building.
  if (Tarn::UserData::level < level) return ToastManager::tip(str("工作间", level, "级开启"));
  const int window = isFactory(type) ? WindowType::Factory : WindowType::Breed;
  // The working site belongs to the production window, so it is opened from the callback, and only
  // if that window is then found open.
  openProduction(readyOrTold(type), [window] {
    if (const auto factory = MainButtonUi::opened<FactoryManager>(window)) factory->onClickWorkingSite();
    if (const auto farm = MainButtonUi::opened<BreedManager>(window)) farm->onClickWorkingSite();
  });
}

// --- Fields ---

void openPanel(const Building& field, bool harvest, int seed) {
  // The callback may run after this function has returned, so it holds its own copy of the field.
  // finishFlag is shared by the whole PlantManager class and is therefore set right before the
  // panel that it is meant for.
  wantAt(field, [=] {
    PlantManager::finishFlag = harvest;
    main().openPlant(field, seed);
  });
}

Building emptyField() {
  for (const auto& [id, building] : Manager::buildingDic)
    if (building->isField() && !building->isGrowed) return building;
  return nullptr;
}

// Any crop will do where none is named.
Building ripeField(int crop) {
  // Empty entries and objects without a CropManager are passed over. The crop hangs below its
  // field, so the building is found on its parent.
  for (const Ref<SceneObject>& object : PlantManager::cropList) {
    const CropManager* grown = object ? object->get<CropManager>() : nullptr;
    if (grown && grown->canHarvest && (!crop || grown->baseId == crop))
      return object->parent()->get<UBuilding>();
  }
  return nullptr;
}

// To what is ripe, if the crop itself is wanted; else to a field where it can be sown.
void openField(const TaskCompJsonData& task) {
  // Type 102 makes the crop 0, which matches anything ripe. Type 161 passes over ripe fields and
  // wants an empty one. Any other type with crop 12 first looks for a ripe 12; if there is none,
  // an empty field opens with 12 as the seed and a toast says to plant here.
  const int crop = task.F_type == harvesting ? 0 : task.f_Jump_comparisonvalue;
  const bool sows = task.F_type == planting;
  if (const Building ripe = sows ? nullptr : ripeField(crop)) return openPanel(ripe, true, 0);
  const Building empty = emptyField();
  if (!empty) return sows ? ToastManager::tip("请收割后种植") : ToastManager::tip(Tip::noEmptyField);
  openPanel(empty, false, crop);
  if (!sows) ToastManager::tip(Tip::plantHere);
}

// --- The rest of the town ---

void openUnlock(int type) {
  if (type != BuildingType::weijiesuodikuai) {
    const Building* building = Manager::buildingforTypeDic.get(type);
    // Only a building in ruins or one that stands idle opens the window; in any other state the
    // tap has no effect.
    const bool opens = building && *building && ((*building)->inRuins() || ready(type));
    if (opens) main().OpenUnlockBuildingWindow(*building);
    return;
  }
  // Plots are looked for in their own list, and the first that is idle and passes checkCanUnlock
  // is taken. The call needs beside, but what it holds isn't used here.
  const auto plot = std::ranges::find_if(Manager::weijiesuoList, [](const Building& one) {
    UBuilding::Beside beside;
    return one && one->GetState() == UBuilding::Idle && one->checkCanUnlock(beside);
  });
  if (plot != Manager::weijiesuoList.end()) main().OpenUnlockBuildingWindow(*plot);
}

void openFishing(bool handbook) {
  const Building* building = Manager::buildingforTypeDic.get(BuildingType::fishing);
  if (!building) return;
  // The handbook is a part of the fishing window, so it can only be opened from the callback;
  // without it an empty Action goes along.
  main().openFishingPool(
      *building, !handbook ? MainButtonUi::Action() : [] {
        if (const auto window = MainButtonUi::opened<FishingWindow>(WindowType::FishingWnd))
          window->OnClickHandBook();
      });
}

Building beingBuilt(int type) {
  // Goes through all buildings, because buildingforTypeDic gives just one for a type, and that
  // needn't be the one under construction.
  for (const auto& [id, building] : Manager::buildingDic)
    if (building->buildingType == type && building->GetState() == UBuilding::Working) return building;
  return nullptr;
}

// The menu may have no more of what stands there unfinished, so that is shown behind it.
void openBuildMenu(int entry) {
  // Opened first, since UBuildingWindow's instance is needed right after. The same number serves
  // as the menu's entry and as the type of building to look for.
  main().OpenGenrepanel();
  const auto row = MenuIconJsonData::getItemData(entry);
  if (UBuildingWindow::instance && row) UBuildingWindow::instance->onClickMainButton(row);
  if (const Building begun = beingBuilt(entry))
    CameraManager::instance->moveMainCameraToPosition(begun, nullptr, 0.5f);
}

// --- The places, by window or type of building ---

const std::map<int, void (*)()> places{
    {WindowType::Hero, [] { main().openHero({}); }},
    {WindowType::HeroEmploy, [] { main().openEmploy(); }},
    {WindowType::Task, [] { main().openTask({}); }},
    {WindowType::Shop, [] { main().openShop({}); }},
    {WindowType::Factory, openAnyProduction},
    {WindowType::Express, [] { main().openExpress(); }},
    {WindowType::Train, [] { main().openTrain(); }},
    {WindowType::Port, [] { main().openPort(); }},
    {WindowType::RecommendTask, [] { main().OpenRecomTask(); }},
    {WindowType::Market, [] { main().OpenMarket({}); }},
    {WindowType::Share, [] { main().openShare(); }},
    {fishingPond, [] { openFishing(false); }},
    {fishery, [] { openFishing(false); }},
    {fishingHouse, [] { openFishing(true); }},
};

// Where only a task says what is to be done there.
const std::map<int, void (*)(const TaskCompJsonData&)> placesOfTasks{
    {WindowType::Inventory, [](auto&) { main().openInventory(); }},
    {WindowType::UnlockWindow, [](auto& task) { openUnlock(task.f_Jump_comparisonvalue); }},
    {WindowType::HeroWorkingSite, [](auto& task) { openWorkers(task.f_Jump_comparisonvalue); }},
    {BuildingType::shuichang,
     [](auto& task) { openPanel(readyOrTold(BuildingType::shuichang), false, task.f_Jump_comparisonvalue); }},
    {BuildingType::gengdi, openField},
    {buildMenu, [](auto& task) { openBuildMenu(task.f_Jump_comparisonvalue); }},
};

// A number found in places keeps its own way even if it is also a factory or farm. What is left
// over only gets a warning in the log.
void open(int place) {
  if (const auto found = places.find(place); found != places.end()) return found->second();
  if (isFactory(place) || isFarm(place)) return openProduction(readyOrTold(place));
  OrlDebug::LogWarning(str("tasks know no way to ", place));
}

}  // namespace

// A place added to either map is known by itself, while a further branch in open would have to be
// repeated here. Numbers from placesOfTasks need the overload that takes a row.
bool TaskJump::knows(int place) {
  return places.contains(place) || placesOfTasks.contains(place) || isFactory(place) || isFarm(place);
}

void TaskJump::OnClickSkip(int taskCompJump) {
  HOTFIX(taskCompJump);
  if (!MainButtonUi::_instance) return;
  // The ticket is handled here and not in places, so only the overload with a bare number leads to
  // it.
  taskCompJump == WindowType::ActiveTicket ? main().OpenActiveTicket() : open(taskCompJump);
  main().uiusing = true;
}

void TaskJump::OnClickSkip(Row<TaskCompJsonData> taskComp) {
  HOTFIX(taskComp);
  if (!MainButtonUi::_instance) return;
  const int place = taskComp->f_comp_jump;
  OrlDebug::Log(str("===========> on click skip:", place));
  const auto found = placesOfTasks.find(place);
  found == placesOfTasks.end() ? open(place) : found->second(*taskComp);
  main().uiusing = true;
}
