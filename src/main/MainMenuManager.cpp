#include "main/MainMenuManager.h"

#include "activity/AnnualPassManager.h"
#include "activity/WelfareManager.h"
#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "core/tables/task.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "main/MainButtonUi.h"
#include "map/LoadingData.h"
#include "net/NetManager.h"
#include "task/Guide.h"
#include "ui/WindowManager.h"

using Tarn::CommonVariable;
using Tarn::UserData;

MEMBERS(MainMenuManager, Component, instance, unlockIDLevelDic, nextStealTime, runTime, StealOver,
        HeroUnlockLevel, GetTaskDailyUnlockLevel, GetShopUnlockLevel, SginUnlockLevel,
        GetInventoryUnlockLevel, ActivityUnlockLevel, GetEmployUnlockLevel, GetRecommendTaskUnlockLevel,
        GetMarketUnlockLevel, GetMasterUnlockLevel, GetHeroShopUnlockLevel, GetFishingUnlockLevel,
        GetMiNiGamesBtnUnlockLevel, UpdateButton, showVisit, hideButton, showButton, lendCurrency,
        returnCurrency, ShowExbtn, CloseExbtn, OnClickSwitchExbtn, updateNoticeBtnState, UpdateGuideTips,
        UpdateShake, UpdateActiveTicketTime, Clear, uid, btnHero, btnTask, btnTrain, btnPort, btnExpress,
        btnEmploy, btnRecommendTask, btnMasterStroke, btnMiniGames, btnBuild, btnInventory, btnSteal,
        btnReddotTips, btnSign, btnActivity, btnNotice, btnExChange, btnPrivilege, btnActiveTicket,
        btnAnnualPass, btnAchieve, recommendTaskGuideRedDot, masterTipsManager, baseBtn, baseMessageBtn,
        mainNode, visitNode, CurrencyNode, currencyParend, addJewel, userPannel, btnContent, side, buffNode,
        exbtnNode, exbtnContent, switchExbtn, snowEffectNode, offers, RemainingTime, PrivilegeTime,
        activeTicketTime, shakeTime, shouldShake, baseBtnStartY, buildingbtnStartY)

Ref<MainMenuManager> MainMenuManager::instance;

namespace {

constexpr float slideTime = 0.2f;
constexpr float baseBtnY = -250, buildingbtnY = -280;  // how far the buttons slide away

// To a height above the edge that holds the object: the screen may have another size by now.
Tween slideTo(const Ref<SceneObject>& object, float height) {
  const Vec2 to{object->anchored().x, height};
  return Tween::value(object, &SceneObject::anchored, &SceneObject::setAnchored, to, slideTime);
}

}  // namespace

void MainMenuManager::listEntries() {
  using Badge = Pim::RedDotDefine;
  const auto add = [this](int function, Ref<SceneObject> button, const int* building = nullptr,
                          Badge badge = Badge::None) {
    entries.push_back({function, unlockLevel(function), button, building, badge});
  };
  add(MODEL_ID::hero, btnHero);
  add(MODEL_ID::taskDaily, btnTask);
  add(MODEL_ID::train, btnTrain, &CommonVariable::TrainBuildingId, Badge::MainTrain);
  add(MODEL_ID::port, btnPort, &CommonVariable::PortBuildingId, Badge::MainPort);
  add(MODEL_ID::express, btnExpress, &CommonVariable::ExpressBuildingId, Badge::MainExpress);
  add(MODEL_ID::employ, btnEmploy);
  add(MODEL_ID::recommendTask, btnRecommendTask);
  add(MODEL_ID::taskLine, btnMasterStroke);
  add(MODEL_ID::MiniGame, btnMiniGames);
}

void MainMenuManager::started() {
  instance = this;
  ready = true;
  if (masterTipsManager) masterTipsManager->setActive(false);
  btnTask->setTag("GUIDE_main_1_btn_task");
  btnBuild->setTag("GUIDE_main_1_btn_build");
  listEntries();
  // What was open already when the player came isn't announced again.
  const auto announce = [](int function, const Ref<SceneObject>& button) {
    if (UserData::level < unlockLevel(function)) unlockIDLevelDic[function] = button;
  };
  for (const Entry& entry : entries) announce(entry.function, entry.button);
  announce(MODEL_ID::taskInitial, btnAchieve->object());
  baseBtnStartY = baseBtn->anchored().y;
  buildingbtnStartY = btnBuild->anchored().y;
  UpdateButton();
  gamesAreNew |= UserData::level == unlockLevel(MODEL_ID::MiniGame);  // he may have left before they could
  ShowExbtn();
  snowEffectNode->setActive(false);
}

// --- Which buttons there are ---

bool MainMenuManager::Entry::due() const {
  return UserData::level >= level && (!building || *building >= 0);
}

// A button that has become due stays hidden until its unlock flight has landed; the port's waits for none.
void MainMenuManager::UpdateButton() {
  HOTFIX(this);
  for (const Entry& entry : entries) {
    const bool awaited = entry.function != MODEL_ID::port && unlockIDLevelDic.contains(entry.function);
    if (!entry.due()) {
      entry.button->setActive(false);
    } else if (!awaited && !entry.button->active()) {
      entry.button->setActive(true);
      came(entry);
    }
  }
  btnAchieve->interactable = UserData::level >= unlockLevel(MODEL_ID::taskInitial);
  btnActivity->setActive(false);
  btnExChange->setActive(false);
  btnAnnualPass->setActive(AnnualPassManager::canBuy);
}

void MainMenuManager::came(const Entry& entry) {
  Pim::RedDotSystem::UpdateRedDotState(entry.badge);
  if (entry.function == MODEL_ID::recommendTask) Guide::markRecommendedTasks();
  if (entry.function == MODEL_ID::taskLine && MainButtonUi::_instance)
    MainButtonUi::_instance->CheckRedDotMasterTask();
  gamesAreNew |= entry.function == MODEL_ID::MiniGame;
}

void MainMenuManager::showGames() {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!gamesAreNew || !btnMiniGames->active() || !main || !main->isIdle()) return;
  gamesAreNew = false;
  main->CheckMiniGamesEntry();
}

void MainMenuManager::frame(float) {
  UpdateButtonParent();
  showGames();
  if (const int64_t now = Net::Connection::now(); std::exchange(timesShown, now) != now) {
    showStealTime();
    showPrivilegeTime();
    UpdateActiveTicketTime();
  }
  if (LoadingData::weathId == WeatherConfig::Weath::snow)
    snowEffectNode->setActive(true);
  else if (LoadingData::weathId <= 0)
    snowEffectNode->setActive(false);
}

// A button's place opens at its level, and the button flies there. From the next level on it simply stands
// there.
void MainMenuManager::UpdateButtonParent() {
  const Ref<WelfareManager> welfare = WelfareManager::instance;
  btnSign->parent()->setActive(welfare && welfare->newWelfareToggleGroup &&
                               welfare->newWelfareToggleGroup->childCount() > 0);
  offers->setActive(UserData::level >= ActivityUnlockLevel());
  for (const Entry& entry : entries) {
    SceneObject& place = *entry.button->parent();
    const bool due = entry.due(), comes = due && !place.active();
    place.setActive(due);
    if (comes) came(entry);
    if (due && UserData::level > entry.level) entry.button->setActive(true);
  }
}

void MainMenuManager::showVisit(int playerId) {
  HOTFIX(this, playerId);
  const bool visits = UserData::IsVisitor;
  mainNode->setActive(!visits);
  visitNode->setActive(visits);
  CurrencyNode->setActive(!visits);
  exbtnNode->setActive(!visits);
  btnActivity->setActive(false);
}

// --- Sliding away for a window ---

// The buttons follow what is open, whoever has opened or closed it.
void MainMenuManager::lateFrame() {
  if (away && coming.empty() && !MainButtonUi::needsRoom()) showButton(nullptr);
  placeCurrency();
}

// Another window may ask for room while one still waits for it.
void MainMenuManager::hideButton(Action callback) {
  HOTFIX(this, callback);
  if (callback) coming.push_back(std::move(callback));
  slide(baseBtnStartY + baseBtnY, buildingbtnStartY + buildingbtnY, false, mine([this] {
          for (const Action& open : std::exchange(coming, {})) guarded(open);
        }));
}

void MainMenuManager::showButton(Action callback) {
  HOTFIX(this, callback);
  coming.clear();
  slide(baseBtnStartY, buildingbtnStartY, true, std::move(callback));
}

void MainMenuManager::slide(float base, float build, bool shown, Action callback) {
  away = !shown;
  for (const auto& moving : {baseBtn, btnBuild, baseMessageBtn}) Tween::stop(moving);
  sliding = slideTo(baseBtn, base);
  if (callback) sliding.then(std::move(callback));
  slideTo(btnBuild, build);
  slideTo(baseMessageBtn, build);
  for (const auto& group : {currencyParend, userPannel, btnContent, side, buffNode}) group->setActive(shown);
}

void MainMenuManager::lendCurrency(Ref<SceneObject> window) {
  HOTFIX(this, window);
  std::erase(borrowers, window);
  borrowers.push_back(window);
  placeCurrency();
}

void MainMenuManager::returnCurrency(Ref<SceneObject> window) {
  HOTFIX(this, window);
  std::erase(borrowers, window);
  placeCurrency();
}

// At the edge of the screen, also in a window that moves or lies in its middle. A window may have gone
// without a word.
void MainMenuManager::placeCurrency() {
  std::erase_if(borrowers, [](const auto& window) { return !window || !window->activeInScene(); });
  SceneObject& place = borrowers.empty() ? *currencyParend : *borrowers.back();
  if (CurrencyNode->parent() != &place) {
    CurrencyNode->setParent(place, Keep::Local);
    const BaseWindow* window = place.get<BaseWindow>();
    addJewel->setActive(!window || window->type != WindowType::ChargeWnd);  // it would lead nowhere there
  }
  CurrencyNode->setWorldPosition({currencyParend->worldRect().center(), CurrencyNode->worldPosition().z});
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

void MainMenuManager::OnClickSwitchExbtn() {
  HOTFIX(this);
  if (exbtnContent->active())
    CloseExbtn();
  else
    ShowExbtn();
}

// --- For the features behind the buttons ---

void MainMenuManager::updateNoticeBtnState(int state) {
  HOTFIX(this, state);
  if (Button* button = btnNotice->get<Button>(); button && state != 0) button->interactable = true;
}

void MainMenuManager::UpdateGuideTips() {
  HOTFIX(this);
  btnReddotTips->setActive(false);
}

void MainMenuManager::UpdateShake() {
  HOTFIX(this);
  shakeTime = 0;
  shouldShake = false;
}

void MainMenuManager::Clear() {
  HOTFIX();
  unlockIDLevelDic.clear();
  instance = nullptr;
}
