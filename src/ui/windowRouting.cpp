// How the main screen makes, opens and closes windows.
#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "core/AssetsConf.h"
#include "core/CommonVariable.h"
#include "core/LoadExcelData.h"
#include "core/UserData.h"
#include "core/tables/general.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "map/CameraManager.h"
#include "ui/BaseWindow.h"
#include "ui/EffectsManager.h"
#include "ui/MainButtonUi.h"
#include "ui/MainMenuManager.h"
#include "ui/Setting.h"
#include "ui/ToastManager.h"

using Tarn::CommonVariable;
using MODEL_ID = Tarn::Ids::MODEL_ID;

namespace {

constexpr int unlocksAtLevel = 70752;  // the tip

// One lock for all buttons: a tap on one blocks the others for a moment.
bool tapped(float rate = 1) {
  return LoadExcelData::AddLockMessageDic(UBuildingManager::pointerupID, rate);
}

bool reached(int function, const std::string& name) {
  const int level = MainMenuManager::unlockLevel(function);
  if (Tarn::UserData::level >= level) return true;
  const auto tip = TipJsonData::getItemData(unlocksAtLevel);
  ToastManager::tip(str(name, level, tip ? std::string(tip->F_des) : "级解锁"));
  return false;
}

}  // namespace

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
  const std::string address = AssetsConf::resPath + "Prefab/UI/" + row.prefab + ".prefab";
  const bool own = Assets::exists(address);
  const SceneObject* prefab =
      Assets::prefab(own ? address : AssetsConf::resPath + "Prefab/UI/Main/Plain.prefab");
  if (!prefab) return nullptr;
  auto outside = copyOutside(*prefab);
  outside->setActive(false);
  SceneObject& made = group(row.group).adopt(std::move(outside));
  if (!own) {
    made.name = row.prefab;
    if (SceneObject* title = made.findDeep("title")) title->find("text")->get<Text>()->setText(row.title);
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

// At once, so that what comes next stands alone.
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
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
}

void MainButtonUi::open(int type, Building building, Action callback) {
  InitWindow(type, building, std::move(callback));
  uiusing = true;
}

// A window that belongs to a building of which there is one.
void MainButtonUi::openFixed(int type, int building, Action callback) {
  const Building fixed = UBuildingManager::building(building);
  if (!fixed) return;
  if (!fixed->locked) return open(type, fixed, std::move(callback));
  OpenUnlockBuildingWindow(fixed);
  CloseOtherWnd();
}

// --- By name ---

void MainButtonUi::ShowWelfare() {
  HOTFIX(this);
  if (tapped()) open(WindowType::Welfare);
}
void MainButtonUi::showMailBox() {
  HOTFIX(this);
  InitWindow(WindowType::MailBox, {}, nullptr);
}
void MainButtonUi::openFactory(Building building, Action callback) {
  HOTFIX(this, building, callback);
  open(WindowType::Factory, building, std::move(callback));
}
void MainButtonUi::CloseFactory() {
  HOTFIX(this);
  CloseWindow(WindowType::Factory, nullptr);
}
void MainButtonUi::openBreed(Building building, Action callback) {
  HOTFIX(this, building, callback);
  open(WindowType::Breed, building, std::move(callback));
}
void MainButtonUi::closeBreed() {
  HOTFIX(this);
  CloseWindow(WindowType::Breed, nullptr);
}
void MainButtonUi::openSetting() {
  HOTFIX(this);
  if (!Tarn::UserData::IsVisitor && tapped()) open(WindowType::Setting);
}
void MainButtonUi::closeSetting() {
  HOTFIX(this);
  CloseWindow(WindowType::Setting, nullptr);
}
void MainButtonUi::onUpdateHead() {
  HOTFIX(this);
  const Ref<BaseWindow> window = UpdateWindow(WindowType::Setting);
  if (Setting* setting = window ? window->get<Setting>() : nullptr) setting->updateUserInfo();
}
void MainButtonUi::showHeadEdit() {
  HOTFIX(this);
  InitWindow(WindowType::HeadEdit, {}, nullptr);
}
void MainButtonUi::openShop(Action callback) {
  HOTFIX(this, callback);
  if (UBuildingManager::building(CommonVariable::ShopBuildingId) && reached(MODEL_ID::shop, "商店"))
    open(WindowType::Shop, UBuildingManager::building(CommonVariable::ShopBuildingId), std::move(callback));
}
void MainButtonUi::closeShop() {
  HOTFIX(this);
  CloseWindow(WindowType::Shop, nullptr);
}
void MainButtonUi::openHeroShop(Building building) {
  HOTFIX(this, building);
  if (reached(MODEL_ID::heroShop, "人才市场")) open(WindowType::HeroShop, building);
}
void MainButtonUi::closeHeroShop() {
  HOTFIX(this);
  CloseWindow(WindowType::HeroShop, nullptr);
}
void MainButtonUi::openInventory() {
  HOTFIX(this);
  if (const Building house = UBuildingManager::building(CommonVariable::InventoryBuildingId))
    open(WindowType::Inventory, house);
}
void MainButtonUi::closeInventory() {
  HOTFIX(this);
  CloseWindow(WindowType::Inventory, nullptr);
}
void MainButtonUi::openTask(Action callback) {
  HOTFIX(this, callback);
  if (reached(MODEL_ID::taskDaily, "每日活跃") && tapped()) open(WindowType::Task, {}, std::move(callback));
}
void MainButtonUi::closeTask() {
  HOTFIX(this);
  CloseWindow(WindowType::Task, mine([this] { uiusing = false; }));
}
void MainButtonUi::openAchievement() {
  HOTFIX(this);
  if (tapped()) open(WindowType::AchievementTask);
}
void MainButtonUi::closeAchievementTask() {
  HOTFIX(this);
  CloseWindow(WindowType::AchievementTask, mine([this] { uiusing = false; }));
}
void MainButtonUi::openExpress() {
  HOTFIX(this);
  if (tapped()) openFixed(WindowType::Express, CommonVariable::ExpressBuildingId);
}
void MainButtonUi::CloseExpress() {
  HOTFIX(this);
  CloseWindow(WindowType::Express, nullptr);
}
void MainButtonUi::openPort() {
  HOTFIX(this);
  if (tapped()) openFixed(WindowType::Port, CommonVariable::PortBuildingId);
}
void MainButtonUi::ClosePort() {
  HOTFIX(this);
  CloseWindow(WindowType::Port, nullptr);
}
void MainButtonUi::openTrain(Action callback) {
  HOTFIX(this, callback);
  if (tapped()) openFixed(WindowType::Train, CommonVariable::TrainBuildingId, std::move(callback));
}
void MainButtonUi::CloseTrain() {
  HOTFIX(this);
  CloseWindow(WindowType::Train, nullptr);
}
void MainButtonUi::showRank(int activeType) {
  HOTFIX(this, activeType);
  InitWindow(WindowType::Rank, {}, nullptr);
}
void MainButtonUi::openHero(Action callback) {
  HOTFIX(this, callback);
  if (tapped()) open(WindowType::Hero, {}, std::move(callback));
}
void MainButtonUi::closeHero() {
  HOTFIX(this);
  CloseWindow(WindowType::Hero, nullptr);
}
void MainButtonUi::openEmploy() {
  HOTFIX(this);
  if (tapped() && reached(MODEL_ID::employ, "招募")) open(WindowType::HeroEmploy);
}
void MainButtonUi::openWorkingSite(Building building) {
  HOTFIX(this, building);
  InitWindow(WindowType::HeroWorkingSite, building, nullptr);
}
void MainButtonUi::openExchangeWnd() {
  HOTFIX(this);
  InitWindow(WindowType::ExchangeWnd, {}, nullptr);
}
void MainButtonUi::openSnowSeasonWnd() {
  HOTFIX(this);
  InitWindow(WindowType::SnowseasonWnd, {}, nullptr);
}
void MainButtonUi::openChargeWnd() {
  HOTFIX(this);
  InitWindow(WindowType::ChargeWnd, {}, nullptr);
}
void MainButtonUi::closeRed() {
  HOTFIX(this);
  CloseWindow(WindowType::Red, nullptr);
}
void MainButtonUi::openFishingPool(Building building, Action callback) {
  HOTFIX(this, building, callback);
  if (reached(MODEL_ID::Fishing, "渔场")) open(WindowType::FishingWnd, building, std::move(callback));
}
void MainButtonUi::closeFishingPool(Action callback) {
  HOTFIX(this, callback);
  CloseWindow(WindowType::FishingWnd, std::move(callback));
}
void MainButtonUi::OpenMiniGamesEntry() {
  HOTFIX(this);
  if (tapped()) open(WindowType::MiniGamesEntry);
}
void MainButtonUi::OpenMiniGamesEntryNew() {
  HOTFIX(this);
  if (tapped()) open(WindowType::MiniGamesEntryNew);
}
void MainButtonUi::OpenMonthlyCard() {
  HOTFIX(this);
  if (tapped()) open(WindowType::MonthlyCardWnd);
}
void MainButtonUi::OpenAnnualPass() {
  HOTFIX(this);
  if (tapped()) open(WindowType::AnnualPassWnd);
}
void MainButtonUi::showHelp(int type) {
  HOTFIX(this, type);
  open(WindowType::Help);
}
void MainButtonUi::showFriendWnd() {
  HOTFIX(this);
  if (tapped()) open(WindowType::FriendWnd);
}
void MainButtonUi::OpenSteal() {
  HOTFIX(this);
  if (tapped()) InitWindow(WindowType::steal, {}, nullptr);
}
void MainButtonUi::OpenRecomTask() {
  HOTFIX(this);
  if (tapped() && reached(MODEL_ID::recommendTask, "推荐任务")) open(WindowType::RecommendTask);
}
void MainButtonUi::OpenPrivilege() {
  HOTFIX(this);
  if (tapped()) open(WindowType::Privilege);
}
void MainButtonUi::OpenActiveTicket() {
  HOTFIX(this);
  if (tapped()) open(WindowType::ActiveTicket);
}
void MainButtonUi::OpenManure() {
  HOTFIX(this);
  InitWindow(WindowType::Manure, {}, nullptr);
}
void MainButtonUi::OpenMarket(Action callback) {
  HOTFIX(this, callback);
  const Building market = UBuildingManager::building(CommonVariable::MarketBuildingId);
  if (market && tapped() && reached(MODEL_ID::market, "农贸市场"))
    open(WindowType::Market, market, std::move(callback));
}
void MainButtonUi::OpenMarketWnd(int groupId, int frunitureId) {
  HOTFIX(this, groupId, frunitureId);
  const Building market = UBuildingManager::building(CommonVariable::MarketBuildingId);
  if (market && tapped()) InitWindow(WindowType::MarketWnd, market, nullptr);
}
void MainButtonUi::OpenRedDotTips() {
  HOTFIX(this);
  if (tapped()) open(WindowType::RedDotTips);
}
void MainButtonUi::OpenMasterStroke() {
  HOTFIX(this);
  if (tapped()) open(WindowType::MasterStrokeManager);
}
void MainButtonUi::openFinishBuilding(Building building) {
  HOTFIX(this, building);
  open(WindowType::BuildingFinish, building);
}
void MainButtonUi::CloseFinishBuilding() {
  HOTFIX(this);
  CloseWindow(WindowType::BuildingFinish, nullptr);
}
void MainButtonUi::openShare() {
  HOTFIX(this);
  open(WindowType::Share);
}
void MainButtonUi::CloseShare() {
  HOTFIX(this);
  CloseWindow(WindowType::Share, nullptr);
}
void MainButtonUi::OpenUnlockBuildingWindow(Building building) {
  HOTFIX(this, building);
  open(WindowType::UnlockWindow, building);
}
