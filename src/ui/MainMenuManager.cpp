/*
 * Decides which buttons of the main screen appear, and moves or hides its groups when a window
 * opens or a visit begins. Each frame the places of the buttons are matched to the player's level
 * and buildings, while UpdateButton sets the buttons themselves when it is called. A static
 * dictionary names the buttons that still wait for their unlocking; started fills it and Clear
 * empties it. Level checks go through the static instance, so they give real levels only between
 * started and Clear.
 */
#include "ui/MainMenuManager.h"

#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "core/tables/task.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "map/LoadingData.h"

using Tarn::CommonVariable;
using Tarn::UserData;
using MODEL_ID = Tarn::Ids::MODEL_ID;

MEMBERS(MainMenuManager, Component, instance, UpdateButton, showVisit, hideButton, showButton, ShowExbtn,
        CloseExbtn, OnClickSwitchExbtn, lendCurrency, Clear, uid, recommendTaskGuideRedDot, btnHero, btnTask,
        btnTrain, btnPort, btnExpress, btnEmploy, btnRecommendTask, btnMasterStroke, btnMiniGames, btnBuild,
        baseBtn, btnAchieve, mainNode, visitNode, CurrencyNode, currencyParend, userPannel, side, exbtnNode,
        exbtnContent, switchExbtn, snowEffectNode)

Ref<MainMenuManager> MainMenuManager::instance;

namespace {

constexpr float slideTime = 0.2f;
constexpr float baseBtnY = -250, buildingbtnY = -280;  // how far the buttons slide away
constexpr int snow = 101;                              // the weather

}  // namespace

// Falls back to 999 again once Clear has dropped the instance.
int MainMenuManager::unlockLevel(int function) {
  return instance && instance->ready ? UnlockJsonData::getItemData(function) : 999;
}

// Built anew on each call. The third field points at a building's id instead of copying it, so a
// test reads the present value; null means that the level alone decides.
std::vector<MainMenuManager::Entry> MainMenuManager::entries() const {
  return {{MODEL_ID::hero, btnHero, nullptr},
          {MODEL_ID::taskDaily, btnTask, nullptr},
          {MODEL_ID::train, btnTrain, &CommonVariable::TrainBuildingId},
          {MODEL_ID::port, btnPort, &CommonVariable::PortBuildingId},
          {MODEL_ID::express, btnExpress, &CommonVariable::ExpressBuildingId},
          {MODEL_ID::employ, btnEmploy, nullptr},
          {MODEL_ID::recommendTask, btnRecommendTask, nullptr},
          {MODEL_ID::taskLine, btnMasterStroke, nullptr},
          {MODEL_ID::MiniGame, btnMiniGames, nullptr}};
}

// The order counts: ready has to be set before UpdateButton, or unlockLevel would answer 999, and
// the resting heights must be read before the first slide, which measures from them. As the
// dictionary is filled first, UpdateButton can turn on no entry here but the port's.
void MainMenuManager::started() {
  instance = this;
  btnTask->setTag("GUIDE_main_1_btn_task");
  btnBuild->setTag("GUIDE_main_1_btn_build");
  ready = true;
  for (const Entry& entry : entries()) unlockIDLevelDic[entry.function] = entry.button;
  unlockIDLevelDic[MODEL_ID::taskInitial] = btnAchieve->object();
  baseBtnStartY = baseBtn->position().y;
  buildingbtnStartY = btnBuild->position().y;
  UpdateButton();
  ShowExbtn();
  snowEffectNode->setActive(false);
}

// A building id of 0 counts as standing, a negative one as missing.
bool MainMenuManager::open(const Entry& entry) const {
  return UserData::level >= unlockLevel(entry.function) && (!entry.building || *entry.building >= 0);
}

// A button that has become due stays hidden until its unlock flight has landed; the port's waits for none.
void MainMenuManager::UpdateButton() {
  HOTFIX(this);
  for (const Entry& entry : entries()) {
    const bool awaited = entry.function != MODEL_ID::port && unlockIDLevelDic.contains(entry.function);
    // An open button that is still awaited meets neither branch and keeps the state it has.
    if (!open(entry))
      entry.button->setActive(false);
    else if (!awaited)
      entry.button->setActive(true);
  }
  btnAchieve->interactable = UserData::level >= unlockLevel(MODEL_ID::taskInitial);
}

// A weather above 0 other than snow leaves the effect as it was.
void MainMenuManager::frame(float) {
  UpdateButtonParent();
  if (LoadingData::weathId == snow)
    snowEffectNode->setActive(true);
  else if (LoadingData::weathId <= 0)
    snowEffectNode->setActive(false);
}

// The place of a button stands from its level on, the button itself without a flight from the next one.
void MainMenuManager::UpdateButtonParent() {
  // With an unlock level of 5, level 4 hides the place, level 5 shows it but leaves the button
  // alone, and level 6 turns the button on too, even if the dictionary still holds it.
  for (const Entry& entry : entries()) {
    const bool due = open(entry);
    entry.button->parent()->setActive(due);
    if (due && UserData::level > unlockLevel(entry.function)) entry.button->setActive(true);
  }
}

// UserData::IsVisitor must be up to date before the call, for it picks the view.
void MainMenuManager::showVisit(int playerId) {
  HOTFIX(this, playerId);
  const bool visits = UserData::IsVisitor;
  mainNode->setActive(!visits);
  visitNode->setActive(visits);
  CurrencyNode->setActive(!visits);
  exbtnNode->setActive(!visits);
}

// --- Sliding away for a window ---

void MainMenuManager::hideButton(Action callback) {
  HOTFIX(this, callback);
  slide(baseBtnStartY + baseBtnY, buildingbtnStartY + buildingbtnY, false, std::move(callback));
}

void MainMenuManager::showButton(Action callback) {
  HOTFIX(this, callback);
  slide(baseBtnStartY, buildingbtnStartY, true, std::move(callback));
}

// Stopping first keeps a slide that is turned round midway from competing with the old one.
// Targets come from the stored resting heights, so repeated calls don't add up: a base that rests
// at 40 goes to -210 each time. The callback hangs on the base's move alone, and the groups switch
// at once without waiting for it.
void MainMenuManager::slide(float base, float build, bool shown, Action callback) {
  for (const auto& moving : {baseBtn, btnBuild}) Tween::stop(moving);
  Tween way = Tween::moveY(baseBtn, base, slideTime);
  if (callback) way.then(std::move(callback));
  Tween::moveY(btnBuild, build, slideTime);
  for (const auto& group : {currencyParend, userPannel, side}) group->setActive(shown);
}

// A null window brings the amounts home to currencyParend. Keep::World holds their place on the
// screen while the parent changes.
void MainMenuManager::lendCurrency(Ref<SceneObject> window) {
  HOTFIX(this, window);
  CurrencyNode->setParent(window ? *window : *currencyParend, Keep::World);
}

// --- The drawer of further buttons ---

void MainMenuManager::ShowExbtn() {
  HOTFIX(this);
  switchExbtn->setScale({1, 1, 1});
  exbtnContent->setActive(true);
}

void MainMenuManager::CloseExbtn() {
  HOTFIX(this);
  switchExbtn->setScale({1, -1, 1});
  exbtnContent->setActive(false);
}

// The content's own active flag is the state, so no second flag has to be kept in step.
void MainMenuManager::OnClickSwitchExbtn() {
  HOTFIX(this);
  if (exbtnContent->active())
    CloseExbtn();
  else
    ShowExbtn();
}

// The dictionary is static and would otherwise outlive the menu with its buttons.
void MainMenuManager::Clear() {
  HOTFIX();
  unlockIDLevelDic.clear();
  instance = nullptr;
}
