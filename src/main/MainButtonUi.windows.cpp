// The windows by name: what the buttons of the main screen, the buildings and other windows open.
#include "main/MainButtonUi.h"

#include "activity/ActivityManager.h"
#include "activity/RankManager.h"
#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "core/tables/task.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "game/ActivityMsg.pb.h"
#include "game/Fishing.pb.h"
#include "game/Item.pb.h"
#include "game/Notice.pb.h"
#include "inventory/BonusTip.h"
#include "inventory/NotEnoughUI.h"
#include "inventory/SkipItemUI.h"
#include "logistics/Express.h"
#include "main/MainMenuManager.h"
#include "market/MarketWnd.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "social/EventNotice.h"
#include "task/Guide.h"
#include "task/MasterTipsManager.h"
#include "task/taskGoals.h"
#include "toast/ToastManager.h"
#include "ui/BaseWindow.h"
#include "ui/BonusnodeUI.h"
#include "ui/Help.h"
#include "ui/WindowManager.h"
#include "ui/wanted.h"

using Tarn::CommonVariable;
using Menu = MainMenuManager;

namespace {

std::string tipText(int id) {
  const auto tip = TipJsonData::getItemData(id);
  return tip ? std::string(tip->F_des) : "";
}

bool reached(int level, const std::string& name) {
  if (Tarn::UserData::level >= level) return true;
  ToastManager::tip(str(name, level, tipText(Tip::levelOpens)));
  return false;
}

// The level from which a guide leads the player through a locked building; 999 without such a guide.
int openingLevel(int guideGroup) {
  const auto first = GuideJsonData::getItemData(str(guideGroup, "_", 1));
  const int level = first ? std::atoi(std::string(first->F_Open_Parameter).c_str()) : 0;
  return level > 0 ? level : 999;
}

// What a window is told once it is open.
template <class T, class F>
MainButtonUi::Action telling(int type, F call) {
  return [=] {
    if (const Ref<T> window = MainButtonUi::window<T>(type)) call(*window);
  };
}

template <class Reward>
MainButtonUi::Action showing(Shared<const Reward> reward) {
  return telling<BonusTip>(WindowType::BonusTip, [reward](BonusTip& tip) { tip.show(reward); });
}

}  // namespace

void MainButtonUi::open(int type, Building building, Action callback) {
  uiusing = true;  // a window that doesn't open after all takes it back
  InitWindow(type, building, std::move(callback));
}

// A window that belongs to a building of which there is one.
void MainButtonUi::openFixed(int type, int building, Action callback) {
  const Building fixed = UBuildingManager::building(building);
  if (!fixed) return;
  if (!fixed->isShut()) return open(type, fixed, std::move(callback));
  OpenUnlockBuildingWindow(fixed);
  CloseOtherWnd();
}

// --- Production ---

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
void MainButtonUi::openType1SkipUI(int id, Building building) {
  HOTFIX(this, id, building);
  const int type = building ? building->buildingType : 0;
  InitWindow(WindowType::SkipUI, building, telling<SkipItemUI>(WindowType::SkipUI, [=](SkipItemUI& recipe) {
               recipe.showCreateStuff(id, type);
             }));
}
void MainButtonUi::openType2SkipUI(int id, int num, Building building, int windowType) {
  HOTFIX(this, id, num, building, windowType);
  const int type = building ? building->buildingType : 0;
  InitWindow(windowType, building, telling<SkipItemUI>(windowType, [=](SkipItemUI& recipe) {
               recipe.showCreateStuff(id, num, type);
             }));
}
void MainButtonUi::OpenGoodsNotEnoughPopUI(Items RewardGroup, int ChildNum, std::string Pretype,
                                           Building building, int windowType) {
  HOTFIX(this, RewardGroup, ChildNum, Pretype, building, windowType);
  InitWindow(windowType, building, telling<NotEnoughUI>(windowType, [=](NotEnoughUI& missing) {
               missing.RewardShow(RewardGroup, ChildNum, Pretype);
             }));
}
void MainButtonUi::OpenBonusnodeUI(Items RewardGroup, Ref<SceneObject> transform, float Offest,
                                   Building building, int windowType) {
  HOTFIX(this, RewardGroup, transform, Offest, building, windowType);
  InitWindow(windowType, building, telling<BonusnodeUI>(windowType, [=](BonusnodeUI& list) {
               list.RewardShow(RewardGroup);
               list.ResetPos(transform, Offest);
             }));
}
void MainButtonUi::OpenManure() {
  HOTFIX(this);
  InitWindow(WindowType::Manure, {}, nullptr);
}
void MainButtonUi::openFishingPool(Building building, Action callback) {
  HOTFIX(this, building, callback);
  if (reached(Menu::GetFishingUnlockLevel(), "渔场"))
    open(WindowType::FishingWnd, building, std::move(callback));
}
void MainButtonUi::closeFishingPool(Action callback) {
  HOTFIX(this, callback);
  CloseWindow(WindowType::FishingWnd, std::move(callback));
}

// --- The bag, shops and the market ---

void MainButtonUi::openInventory() {
  HOTFIX(this);
  if (const Building house = UBuildingManager::building(CommonVariable::InventoryBuildingId))
    open(WindowType::Inventory, house);
}
void MainButtonUi::closeInventory() {
  HOTFIX(this);
  CloseWindow(WindowType::Inventory, nullptr);
}
void MainButtonUi::showBonusTip(Shared<const ItemShowRes> reward) {
  HOTFIX(this, reward);
  InitWindow(WindowType::BonusTip, {}, showing(reward));
}
void MainButtonUi::showBonusTip(Shared<const FishingResultRes> reward) {
  HOTFIX(this, reward);
  InitWindow(WindowType::BonusTip, {}, showing(reward));
}
void MainButtonUi::openShop(Action callback) {
  HOTFIX(this, callback);
  const Building shop = UBuildingManager::building(CommonVariable::ShopBuildingId);
  if (shop && reached(Menu::GetShopUnlockLevel(), "商店")) open(WindowType::Shop, shop, std::move(callback));
}
void MainButtonUi::closeShop() {
  HOTFIX(this);
  CloseWindow(WindowType::Shop, nullptr);
}
void MainButtonUi::openHeroShop(Building building) {
  HOTFIX(this, building);
  if (reached(Menu::GetHeroShopUnlockLevel(), "人才市场")) open(WindowType::HeroShop, building);
}
void MainButtonUi::closeHeroShop() {
  HOTFIX(this);
  CloseWindow(WindowType::HeroShop, nullptr);
}
void MainButtonUi::OpenMarket(Action callback) {
  HOTFIX(this, callback);
  const Building market = UBuildingManager::building(CommonVariable::MarketBuildingId);
  if (!market || !tapped() || !reached(Menu::GetMarketUnlockLevel(), "农贸市场")) return;
  want(WindowType::Market);
  ActivityManager::requestActivities("", mine([=, this] {
                                       if (!isWanted(WindowType::Market)) return;
                                       constexpr int marketActivity = 11;
                                       const auto known = ActivityManager::activityDic.get(marketActivity);
                                       if (known && (*known)->endtime() / 1000 > Net::Connection::now())
                                         open(WindowType::Market, market, callback);
                                       else
                                         ToastManager::tip(Tip::marketClosed);
                                     }));
}
void MainButtonUi::OpenMarketWnd(int groupId, int frunitureId) {
  HOTFIX(this, groupId, frunitureId);
  const Building market = UBuildingManager::building(CommonVariable::MarketBuildingId);
  if (!market || !tapped()) return;
  InitWindow(WindowType::MarketWnd, market, [=] {
    MarketWnd::currentGroupId = groupId;
    MarketWnd::currentFurnitureId = frunitureId;
  });
}
void MainButtonUi::openExchangeWnd() {
  HOTFIX(this);
  InitWindow(WindowType::ExchangeWnd, {}, nullptr);
}
void MainButtonUi::openChargeWnd() {
  HOTFIX(this);
  InitWindow(WindowType::ChargeWnd, {}, nullptr);
}

// --- Logistics ---

void MainButtonUi::openExpress() {
  HOTFIX(this);
  if (tapped()) openFixed(WindowType::Express, CommonVariable::ExpressBuildingId);
}
void MainButtonUi::openExpress(Building building) {
  HOTFIX(this, building);
  open(WindowType::Express, building);
}
void MainButtonUi::CloseExpress() {
  HOTFIX(this);
  if (const Ref<Express> express = window<Express>(WindowType::Express)) express->close();
}
void MainButtonUi::openPort() {
  HOTFIX(this);
  if (tapped()) openFixed(WindowType::Port, CommonVariable::PortBuildingId);
}
void MainButtonUi::openPort(Building building) {
  HOTFIX(this, building);
  open(WindowType::Port, building);
}
void MainButtonUi::ClosePort() {
  HOTFIX(this);
  CloseWindow(WindowType::Port, nullptr);
}
void MainButtonUi::openTrain(Action callback) {
  HOTFIX(this, callback);
  if (tapped()) openFixed(WindowType::Train, CommonVariable::TrainBuildingId, std::move(callback));
}
void MainButtonUi::openTrain(Building building) {
  HOTFIX(this, building);
  if (tapped()) open(WindowType::Train, building);
}
void MainButtonUi::CloseTrain() {
  HOTFIX(this);
  CloseWindow(WindowType::Train, nullptr);
}

// --- Tasks ---

void MainButtonUi::openTask(Action callback) {
  HOTFIX(this, callback);
  if (reached(Menu::GetTaskDailyUnlockLevel(), "每日活跃") && tapped())
    open(WindowType::Task, {}, std::move(callback));
}
void MainButtonUi::closeTask() {
  HOTFIX(this);
  CloseWindow(WindowType::Task, mine([this] {
                if (!Guide::guiding) checkCloseGuide(false);
                uiusing = false;
              }));
}
void MainButtonUi::openAchievement() {
  HOTFIX(this);
  show(WindowType::AchievementTask);
}
void MainButtonUi::closeAchievementTask() {
  HOTFIX(this);
  CloseWindow(WindowType::AchievementTask, mine([this] {
                if (!Guide::guiding) checkCloseGuide(false);
                uiusing = false;
              }));
}
void MainButtonUi::OpenRecomTask() {
  HOTFIX(this);
  if (!tapped()) return;
  const int level = Menu::GetRecommendTaskUnlockLevel();
  if (Tarn::UserData::level < level) return ToastManager::tip(str("推荐任务", level, "解锁"));
  open(WindowType::RecommendTask);
}
void MainButtonUi::OpenMasterStroke() {
  HOTFIX(this);
  if (!tapped()) return;
  const Ref<MasterTipsManager> bubble = MasterTipsManager::current();
  const bool comes = bubble && bubble->masterTaskState != finished && !bubble->object().active();
  if (comes) return bubble->object().setActive(true);
  open(WindowType::MasterStrokeManager);
}
void MainButtonUi::OpenRedDotTips() {
  HOTFIX(this);
  show(WindowType::RedDotTips);
}

// --- Heroes ---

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
  if (tapped() && reached(Menu::GetEmployUnlockLevel(), "招募")) open(WindowType::HeroEmploy);
}
void MainButtonUi::openWorkingSite(Building building) {
  HOTFIX(this, building);
  InitWindow(WindowType::HeroWorkingSite, building, nullptr);
}

// --- Friends, letters and the player ---

void MainButtonUi::showFriendWnd() {
  HOTFIX(this);
  show(WindowType::FriendWnd);
}
void MainButtonUi::OpenSteal() {
  HOTFIX(this);
  if (tapped()) InitWindow(WindowType::steal, {}, nullptr);
}
void MainButtonUi::showMailBox() {
  HOTFIX(this);
  InitWindow(WindowType::MailBox, {}, nullptr);
}
void MainButtonUi::showEventNotice(Shared<const NoticeListRes> notices) {
  HOTFIX(this, notices);
  InitWindow(WindowType::NoticeBox, {}, [notices] {
    if (EventNotice::instance) EventNotice::instance->updateNoticeList(notices);
  });
}
void MainButtonUi::showRank(int activeType) {
  HOTFIX(this, activeType);
  InitWindow(WindowType::Rank, {}, telling<RankManager>(WindowType::Rank, [=](RankManager& ranks) {
               ranks.ActiveType(activeType);
             }));
}
void MainButtonUi::openSetting() {
  HOTFIX(this);
  if (!Tarn::UserData::IsVisitor && tapped()) open(WindowType::Setting);
}
void MainButtonUi::closeSetting() {
  HOTFIX(this);
  CloseWindow(WindowType::Setting, nullptr);
}
void MainButtonUi::showHeadEdit() {
  HOTFIX(this);
  InitWindow(WindowType::HeadEdit, {}, nullptr);
}
void MainButtonUi::openShare() {
  HOTFIX(this);
  open(WindowType::Share);
}
void MainButtonUi::CloseShare() {
  HOTFIX(this);
  CloseWindow(WindowType::Share, nullptr);
}
void MainButtonUi::showHelp(int type) {
  HOTFIX(this, type);
  open(WindowType::Help, {}, telling<Help>(WindowType::Help, [=](Help& help) { help.show(type); }));
}

// --- Activities ---

void MainButtonUi::ShowWelfare() {
  HOTFIX(this);
  const Ref<BaseWindow> window = Window[WindowType::Welfare];
  if (tapped() && !(window && window->object().active())) open(WindowType::Welfare);
}
void MainButtonUi::openSnowSeasonWnd() {
  HOTFIX(this);
  InitWindow(WindowType::SnowseasonWnd, {}, nullptr);
}
void MainButtonUi::OpenPrivilege() {
  HOTFIX(this);
  show(WindowType::Privilege);
}
void MainButtonUi::OpenActiveTicket() {
  HOTFIX(this);
  show(WindowType::ActiveTicket);
}
void MainButtonUi::OpenMonthlyCard() {
  HOTFIX(this);
  show(WindowType::MonthlyCardWnd);
}
void MainButtonUi::OpenAnnualPass() {
  HOTFIX(this);
  show(WindowType::AnnualPassWnd);
}
void MainButtonUi::OpenMiniGamesEntry() {
  HOTFIX(this);
  show(WindowType::MiniGamesEntry);
}
void MainButtonUi::OpenMiniGamesEntryNew() {
  HOTFIX(this);
  show(WindowType::MiniGamesEntryNew);
}

// --- Buildings ---

void MainButtonUi::openRed(Building building) {
  HOTFIX(this, building);
  open(WindowType::Red, building);
}
void MainButtonUi::closeRed() {
  HOTFIX(this);
  CloseWindow(WindowType::Red, nullptr);
}
void MainButtonUi::openFinishBuilding(Building building) {
  HOTFIX(this, building);
  open(WindowType::BuildingFinish, building);
}
void MainButtonUi::CloseFinishBuilding() {
  HOTFIX(this);
  CloseWindow(WindowType::BuildingFinish, nullptr);
}

// The first time a guide explains the stations and the port instead.
void MainButtonUi::OpenUnlockBuildingWindow(Building building) {
  HOTFIX(this, building);
  using GUIDE_ENTRY = CommonVariable::GUIDE_ENTRY;
  const int type = building ? building->buildingType : 0;
  const int group = type == BuildingType::gangkou      ? GUIDE_ENTRY::PORT_GUIDE
                    : type == BuildingType::gaotie     ? GUIDE_ENTRY::TRAIN_GUIDE
                    : type == BuildingType::kuaidizhan ? GUIDE_ENTRY::Express_GUIDE
                                                       : -1;
  if (guide && Tarn::UserData::level >= openingLevel(group) && !Guide::guidelist.contains(group))
    return invokeTriggerGuide(group);
  OrlDebug::Log("==================> open unlock wnd ");
  open(WindowType::UnlockWindow, building);
}
