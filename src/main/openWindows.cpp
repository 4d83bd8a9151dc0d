/*
 * Goes through the windows that can be open and has each one that is open fetch its data again.
 * refreshOpenWindows calls one function for each area of the game, and these use ifOpen to find a
 * window by its type and run its request. A window that isn't open is skipped, so nothing is asked
 * for on its behalf. A new window that shows server data needs its own line in one of the groups.
 */
#include "main/openWindows.h"

#include "activity/ActiveTicket.h"
#include "activity/MonthlyCardManager.h"
#include "activity/RankManager.h"
#include "activity/SnowSeasonManager.h"
#include "activity/WelfareManager.h"
#include "building/UBuilding.h"
#include "game/ActivityMsg.pb.h"
#include "game/Mail.pb.h"
#include "hero/HeroEmploy.h"
#include "hero/HeroWorking.h"
#include "logistics/Express.h"
#include "logistics/PortManager.h"
#include "logistics/Train.h"
#include "main/MainButtonUi.h"
#include "main/Setting.h"
#include "market/MarketButton.h"
#include "market/MarketManager.h"
#include "market/MarketScene.h"
#include "minigame/fishing/FishingWindow.h"
#include "minigame/hub/MiniGameFront.h"
#include "net/send.h"
#include "production/BreedManager.h"
#include "production/FactoryManager.h"
#include "shop/Charge.h"
#include "shop/HeroShopManager.h"
#include "shop/PrivilegeManager.h"
#include "shop/ShopManager.h"
#include "social/Friend.h"
#include "social/MailBox.h"
#include "social/StealManager.h"
#include "task/MasterStrokeManager.h"
#include "task/RecommendTaskManager.h"
#include "task/TaskManager.h"

namespace {

using Type = WindowType;

template <class Window, class F>
void ifOpen(int type, F ask) {
  // The caller must name the class that belongs to the type, as nothing is checked here. The
  // request runs at once, inside guarded, while the local Ref holds the window.
  if (const Ref<Window> window = MainButtonUi::opened<Window>(type)) guarded([&] { ask(*window); });
}

void production() {
  ifOpen<FactoryManager>(Type::Factory, [](auto& factory) { factory.requestDataUpdate(false); });
  ifOpen<BreedManager>(Type::Breed, [](auto& farm) { farm.requestDataUpdate(); });
  ifOpen<HeroWorking>(Type::HeroWorkingSite, [](auto& site) { site.requestSiteList(); });
  // Who has a hook in the water would haul in an empty one.
  ifOpen<FishingWindow>(Type::FishingWnd, [](auto& pool) {
    // Compares by the order of the enumerators: Idle and those before it allow the request. A new
    // fishing state must be placed in the enum with this in mind.
    if (pool.fishingState <= FishingWindow::FishingState::Idle) pool.RequestBaseMsg();
  });
}

void logistics() {
  ifOpen<PortManager>(Type::Port, [](auto& port) { port.requestExchangeList(nullptr); });
  ifOpen<Express>(Type::Express, [](auto& express) { express.requestListUpdate(nullptr); });
  ifOpen<Train>(Type::Train, [](auto& station) {
    // The train list and the lock state of the building buff rewards are separate requests, and
    // the station needs both.
    station.requestTrainList(false, nullptr);
    station.ReqBuildingBuffsRewardLockShow();
  });
}

void trade() {
  ifOpen<ShopManager>(Type::Shop, [](auto& shop) { shop.sendGoodsRequest(); });
  ifOpen<HeroShopManager>(Type::HeroShop, [](auto& market) { market.sendGoodsRequest(); });
  ifOpen<Charge>(Type::ChargeWnd, [](auto& shop) { shop.requestDataList(); });
  ifOpen<PrivilegeManager>(Type::Privilege, [](auto& cards) { cards.requestOrderList(); });
  ifOpen<MonthlyCardManager>(Type::MonthlyCardWnd, [](auto& card) { card.requestMonthlyCardInfo(); });
  ifOpen<MarketScene>(Type::Market, [](auto& hall) {
    // The hall is put together from two requests, one for the scene and one for the main market.
    hall.requestSceneData();
    hall.RequestMainMarket();
  });
  ifOpen<MarketWnd>(Type::MarketWnd, [](auto& counter) {
    // Asks for the group that is current, so the player's choice at the counter is kept.
    counter.RequsetChangePriceButton(MarketWnd::currentGroupId);
    counter.RequestMainMarket();
  });
  // The price list is reached through its instance and not by a window type. The instance may
  // exist while hidden, hence the test for active, and without a chosen button there is no group
  // to ask for.
  const Ref<MarketManager> prices = MarketManager::instance;
  if (prices && prices->object().active() && prices->currentButton)
    prices->RequsetChangePriceButton(prices->currentButton->groupid);
}

void tasks() {
  ifOpen<TaskManager>(Type::Task, [](auto& tasks) { tasks.taskDataRequest(); });
  // The same class serves tasks and achievements under two types, so both have to be looked up.
  ifOpen<TaskManager>(Type::AchievementTask, [](auto& tasks) { tasks.taskDataRequest(); });
  ifOpen<RecommendTaskManager>(Type::RecommendTask, [](auto& tasks) { tasks.taskDataRequest(); });
  ifOpen<MasterStrokeManager>(Type::MasterStrokeManager, [](auto& task) { task.RequestTaskList(); });
}

void activities() {
  ifOpen<WelfareManager>(Type::Welfare, [](auto& presents) { presents.UpdateMsg(); });
  ifOpen<ActiveTicket>(Type::ActiveTicket, [](auto& ticket) { ticket.requestActiveState(); });
  // Passes the group already selected, so the refresh does not move the player to another one.
  ifOpen<SnowSeasonManager>(Type::SnowseasonWnd,
                            [](auto& season) { season.updateGroup(season.groupIndex, true); });
  ifOpen<RankManager>(Type::Rank, [](auto& ranks) { ranks.requestRankList(); });
  // The entry window only tells that the games are on show; the request goes to MiniGameFront,
  // which may not exist.
  ifOpen<BaseWindow>(Type::MiniGamesEntry, [](auto&) {
    if (MiniGameFront::instance) MiniGameFront::instance->requestGameData();
  });
}

void people() {
  ifOpen<Friend>(Type::FriendWnd, [](auto& friends) {
    friends.requestFriendList();
    friends.RequestListReq();
  });
  // The request is sent from here directly and carries no data; the window itself is not used.
  ifOpen<MailBox>(Type::MailBox, [](auto&) { Net::send(MSG::MailListReq, protocol::MailListReq()); });
  ifOpen<HeroEmploy>(Type::HeroEmploy, [](auto& draws) { draws.requestDrawNum(); });
  ifOpen<StealManager>(Type::steal, [](auto& thief) { thief.UpdateSteal(); });
  // Asks the server for nothing: the settings are filled again from UserData.
  ifOpen<Setting>(Type::Setting, [](auto& setting) { setting.updateUserInfo(); });
}

}  // namespace

// The player's profile, bag, buffs and heroes come by themselves.
void refreshOpenWindows() {
  // Goes through all groups and doesn't stop at the first match, since several windows may be open
  // at once.
  for (const auto ask : {&production, &logistics, &trade, &tasks, &activities, &people}) ask();
}
