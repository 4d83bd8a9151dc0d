#include "main/MainButtonUi.h"

#include <algorithm>

#include "activity/ActivityManager.h"
#include "activity/AnnualPassManager.h"
#include "activity/WelfareManager.h"
#include "badges/RedDotSystem.h"
#include "building/BuffManager.h"
#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "core/AssetsConf.h"
#include "core/CommonVariable.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "engine/assets.h"
#include "engine/group.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "game/Fishing.pb.h"
#include "game/Friend.pb.h"
#include "game/Item.pb.h"
#include "game/Notice.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroRoadManager.h"
#include "inventory/InventoryManager.h"
#include "logistics/Express.h"
#include "logistics/PortManager.h"
#include "logistics/Train.h"
#include "main/MainMenuManager.h"
#include "main/UserInfo.h"
#include "main/nameEdit.h"
#include "map/CameraManager.h"
#include "map/LoadingData.h"
#include "map/UPavementManager.h"
#include "map/URoadManager.h"
#include "map/UTerrainManager.h"
#include "map/brush.h"
#include "minigame/hub/MiniGameTaskClient.h"
#include "net/HttpUtil.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/send.h"
#include "shop/PayWindow.h"
#include "shop/PrivilegeManager.h"
#include "social/EventNotice.h"
#include "social/Friend.h"
#include "social/FriendVistorList.h"
#include "social/MailBox.h"
#include "social/MarqueeManager.h"
#include "social/StealManager.h"
#include "social/TalkManager.h"
#include "startup/AdManager.h"
#include "startup/serviceReply.h"
#include "task/Achievement.h"
#include "task/CG.h"
#include "task/Guide.h"
#include "task/TaskManager.h"
#include "task/TipManager.h"
#include "toast/ToastManager.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"
#include "ui/wanted.h"

using Tarn::CommonVariable;
using Tarn::UserData;

MEMBERS(MainButtonUi, Component, _instance, Window, marketOpen, uiusing, updateMapOver, onNetDataReady,
        fadeIn, fadeOut, hideCover, updateMap, onClickBackHome, showCG, checkNoneWindow, isMainUI, checkGuide,
        invokeTriggerGuide, inovkeGuide, checkCloseGuide, showNameEdit, checkName, UpdateWindow, show,
        InitWindow, CloseWindow, CloseWindowUI, CloseSkipUI, CloseAllWnd, CloseOtherWnd, openPlant,
        closePlant, harvestAllPlant, OpenGenrepanel, CloseBuild, openItemMessage, CloseItemMessage,
        ShowWelfare, showMailBox, showEventNotice, openFactory, CloseFactory, openBreed, closeBreed,
        openType1SkipUI, openType2SkipUI, OpenGoodsNotEnoughPopUI, OpenBonusnodeUI, openSetting, closeSetting,
        showHeadEdit, openShop, closeShop, openHeroShop, closeHeroShop, openInventory, closeInventory,
        (showBonusTip, void(Shared<const ItemShowRes>), void(Shared<const FishingResultRes>)), openTask,
        closeTask, openAchievement, closeAchievementTask, (openExpress, void(), void(Building)), CloseExpress,
        (openPort, void(), void(Building)), ClosePort, (openTrain, void(Action), void(Building)), CloseTrain,
        showRank, openHero, closeHero, openEmploy, openWorkingSite, openExchangeWnd, openSnowSeasonWnd,
        openChargeWnd, openRed, closeRed, openFishingPool, closeFishingPool, OpenMiniGamesEntry,
        OpenMiniGamesEntryNew, OpenMonthlyCard, OpenAnnualPass, showHelp, showFriendWnd, OpenSteal,
        OpenRecomTask, OpenPrivilege, OpenActiveTicket, OpenManure, OpenMarket, OpenMarketWnd, OpenRedDotTips,
        OpenMasterStroke, openFinishBuilding, CloseFinishBuilding, openShare, CloseShare,
        OpenUnlockBuildingWindow, UpdateWelfare, checkEventNotice, onUpdateHead, checkRedDotInventory,
        CheckRedDotExpress, CheckRedDotPort, CheckRedDotTrain, CheckRedDotChargeWnd, CheckMiniGamesEntry,
        CheckRedDotNewFriend, CheckRedDotCommTask, InitPrivilege, InitActiveTicket, CheckRedDotMasterTask,
        CheckRedDotBuilding, mapUIGroup, toolGroup, menuGroup, editUIGroup, windowsGroup, frontWindowGroup,
        tipsGroup, AchievementGroup, marketSceneGroup, mainpanel, genrepanel, plant, guide, FriendVisitWnd,
        cgNode, BonusTip, NameEdit, fadeCover, loading, loadingAnimation, loadingNote, onVisit, Clear,
        tempGuideId, tempGuideStep)

Ref<MainButtonUi> MainButtonUi::_instance;

namespace {

constexpr Color clear{0, 0, 0, 0}, black{0, 0, 0, 1};
const std::string storyPath = AssetsConf::resPath + "Prefab/UI/Guide/CG.prefab";

// Who hears the server from the moment in which the town's scene starts. Each takes back what it registered
// before.
constexpr void (*listeners[])() = {
    &LoadingData::initListener,
    &Guide::initListener,
    &InventoryManager::initListener,
    &UserData::registerListener,
    &ActivityManager::initListener,
    &AdManager::initListener,
    &TipManager::initListener,
    &BuffManager::initListener,
    &TaskManager::initListener,
    &HeroManagerPlus::initListener,
    &MailBox::initListener,
    &EventNotice::initListener,
    &MarqueeManager::initListener,
    &PortManager::initListener,
    &Express::initListener,
    &StealManager::initListener,
    &PayWindow::listenForOrders,
    &PrivilegeManager::initListener,
    &WelfareManager::initListener,
    &AnnualPassManager::initListener,
    &Train::initListener,
    &MiniGameTaskClient::initListener,
};

constexpr float patience = 60;  // seconds that a town may take to appear
float waited = 0;
int64_t turn = 0;  // when much begins anew by itself; 0 while the server is asked for it

// What the badges of the main screen need of the server. A window that is open asks for it by itself.
constexpr std::pair<int, void (*)(MainButtonUi&)> badges[] = {
    {WindowType::Train, [](MainButtonUi& main) { main.CheckRedDotTrain(false); }},
    {WindowType::Port, [](MainButtonUi& main) { main.CheckRedDotPort(); }},
    {WindowType::FriendWnd, [](MainButtonUi& main) { main.CheckRedDotNewFriend(); }},
    {WindowType::Express, [](MainButtonUi& main) { main.CheckRedDotExpress(); }},
    {WindowType::RecommendTask, [](MainButtonUi& main) { main.CheckRedDotCommTask(); }},
    {WindowType::MasterStrokeManager, [](MainButtonUi& main) { main.CheckRedDotMasterTask(); }},
    {WindowType::ChargeWnd, [](MainButtonUi& main) { main.CheckRedDotChargeWnd(); }},
};

void askForHelps(int town) {
  HelpBaseReq request;
  request.set_otherid(town);
  Net::send(request);
}

bool anythingOpen(std::initializer_list<Ref<SceneObject>> groups) {
  for (const Ref<SceneObject>& group : groups)
    for (int i = 0; i < group->childCount(); ++i)
      if (group->child(i).active()) return true;
  return false;
}

}  // namespace

void MainButtonUi::created() {
  _instance = this;
}

void MainButtonUi::started() {
  for (const auto listen : listeners) guarded(listen);
  Tarn::MsgManager::AddListener(MSG::VisitPlayerRes, &onVisit);
  if (genrepanel) genrepanel->setActive(false);
  LoadingData::SendReadyToAccessMessage(0);
  if (UserData::level == 1) Assets::loadLater<SceneObject>(storyPath);  // new players see it soon
  UserData::initVolumeData();
  fadeCover->object().setActive(true);
  fadeCover->color = black;
  loading->object().setActive(true);
  loading->opacity = 1;
  loadingAnimation->setActive(true);
  waited = 0;
  turn = 0;
  loadingNote->setActive(false);
  updateMapOver = true;
  if (cgNode) cgNode->setActive(false);
  CommonVariable::checkDataInitOver();
}

void MainButtonUi::frame(float seconds) {
  rested = isBusy() ? 0 : rested + seconds;
  mainpanel->get<Group>()->blocksTouches = !BaseWindow::isComing();
  const Ref<Net::NetManager> net = Net::NetManager::instance;
  if (!net) return;
  net->gameTime += seconds;
  if (turn && Net::Connection::now() >= turn) timeTurned();
  // Whatever has failed on the way to the town, nobody waits for ever.
  waited = loadingAnimation->active() ? waited + seconds : 0;
  if (waited < patience) return;
  waited = 0;
  net->end("小镇加载失败，请重新登录");
}

// Another day, festival or season has begun with the game open.
void MainButtonUi::timeTurned() {
  turn = 0;
  const auto heard = [this] {
    turn = ActivityManager::nextTurn();
    renew();
  };
  ActivityManager::requestActivities("", mine(heard));
  LoadingData::askForWeather();
}

// The badges and what is open show what may be old.
void MainButtonUi::renew() {
  if (UserData::IsVisitor)
    askForHelps(LoadingData::shownTown());
  else if (!covers())
    refreshBadges();
  std::vector<Ref<ServerView>> open;
  for (ServerView* view : object().inChildren<ServerView>()) open.push_back(view);
  for (const Ref<ServerView>& view : open)
    if (view && view->active()) guarded([&] { view->askAgain(); });
}

// After a reconnection the town stands already, unless the connection was lost before it did. When it was
// lost again before the list came, one list answers all who have asked.
void MainButtonUi::onNetDataReady() {
  HOTFIX(this);
  ActivityManager::requestActivities(
      "", mine([this] {
        const Ref<Net::NetManager> net = Net::NetManager::instance;
        const Ref<Tarn::UTerrainManager> terrain = Tarn::UTerrainManager::instance;
        turn = ActivityManager::nextTurn();
        if (net) net->tryReconnect = false;
        MainMenuManager::StealOver = true;  // what the thief was told may be lost
        if (LoadingData::comingTown) return;
        updateMapOver = true;
        if (!terrain) return;
        if (CommonVariable::initOver())
          terrain->updateTerrain();
        else
          terrain->startInit();
      }));
  HeroManagerPlus::requestHeroList(0);
  fetchAccount();
  renew();
}

// What WeChat and the makers' shop know of the account. Without an answer nothing changes.
void MainButtonUi::fetchAccount() {
  const std::string& token = UserData::AccountToken;
  Net::HttpUtil::PostRequest(
      CommonVariable::sdkHttpBase + CommonVariable::NetAPI.at("updateAccountInfo"),
      nlohmann::json{{"token", token}}.dump(), {},
      [](std::optional<std::string> answer) {
        if (!answer) return;
        try {
          const ServiceReply reply(*answer);
          if (!reply.accepted()) return;
          const std::string open = reply.text("wxOpenId"), whole = reply.text("wxUnionId");
          UserData::MiniShopTag = reply.truth("hasShop");
          UserData::WxOpenId = open;
          UserData::WxUnionId = whole;
        } catch (const ServiceReply::Unreadable&) {
        }
      },
      token, "GET", this);
}

// --- The cover ---

void MainButtonUi::fadeIn(Action callback) {
  HOTFIX(this, callback);
  if (LoadingData::comingTown) return;
  updateMapOver = true;
  townAwaited = false;
  fading.stop();
  fadeCover->color = black;
  Tarn::MsgManager::KeyMsgOver = true;  // the replies that waited for the town
  if (MainMenuManager::instance) MainMenuManager::instance->uid->setText(str("ID:", UserData::userId));
  loadingAnimation->setActive(false);
  loadingNote->setActive(true);
  OrlDebug::Log(str("==============> checl load time :", Clock::localMillis() - UserInfo::testtime));
  Sequence steps(*this);
  steps.wait(1)
      .call([this] { loadingNote->setActive(false); })
      .append(Tween::opacity(loading, 0, 1))
      .call([] { OrlDebug::Log("===> to fade"); })
      .append(Tween::color(fadeCover, clear, 1))
      .call([=, this] {
        if (!callback) hideCover();
        if (!UserData::IsVisitor) {
          refreshBadges();
          MusicManager::GetInstance().PlayBkMusic("");
          UserData::applyVolumes();
          if (MainMenuManager::instance) MainMenuManager::instance->UpdateButton();
          Achievement::checkButton();
        }
        if (callback) callback();
      });
  fading = steps;
}

void MainButtonUi::refreshBadges() {
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainShop);  // its building may have come anew
  checkRedDotInventory();
  CheckRedDotBuilding();
  for (const auto& [window, ask] : badges)
    if (!opened<BaseWindow>(window)) ask(*this);
}

void MainButtonUi::hideCover() {
  HOTFIX(this);
  fadeCover->object().setActive(false);
  if (HeroRoadManager::instance) HeroRoadManager::instance->gather();
}

bool MainButtonUi::covers() const {
  return fadeCover->object().active();
}

void MainButtonUi::fadeOut(Action callback) {
  HOTFIX(this, callback);
  townAwaited = true;
  fading.stop();
  loadingAnimation->setActive(false);
  fadeCover->object().setActive(true);
  loading->object().setActive(true);
  fadeCover->color = clear;
  loading->opacity = 0;
  Sequence steps(*this);
  steps.wait(0.5f)
      .call([this] {
        loadingNote->setActive(true);
        loadingAnimation->setActive(true);
      })
      .append(Tween::opacity(loading, 1, 1))
      .call([callback] {
        if (callback) callback();
      });
  fading = steps;
}

void MainButtonUi::townStands() {
  if (townAwaited) fadeIn(nullptr);
}

void MainButtonUi::showCG(bool start, Action callback) {
  HOTFIX(this, start, callback);
  if (!cgNode) {
    cgNode = object().adopt(copyOutside(*Assets::prefab(storyPath)));
    cgNode->setSiblingIndex(fadeCover->object().siblingIndex());
  }
  cgNode->get<CG>()->show(start, std::move(callback));
}

// --- Other players' towns ---

namespace {

// What the player has open or in hand belongs to the town that he leaves: over another one it would lie in
// his way, or change his own.
void leaveTown(MainButtonUi& main) {
  main.CloseAllWnd();
  main.closePlant();
  main.CloseBuild();
  const std::function<void()> putDown[] = {
      [] { Tarn::UTerrainManager::instance->CancelOperation(); },
      [] { Tarn::UPavementManager::Instance()->CancelOperation(); },
      [] { Tarn::URoadManager::Instance()->CancelRoadOperation(); },
      [] { UBuildingManager::Instance()->OnExitBuildingEditMode(); },
  };
  for (const auto& thing : putDown) guarded(thing);
}

}  // namespace

// Every way from one town to another leads through here, and what ends with a town ends under the cover.
void MainButtonUi::updateMap(int playerId, Shared<const FriendsListRes> flRes, Action callBack) {
  HOTFIX(this, playerId, flRes, callBack);
  updateMapOver = false;
  LoadingData::comingTown = playerId;
  fadeOut(mine([=, this] {
    LoadingData::comingTown = 0;
    leaveTown(*this);
    if (callBack) callBack();
    if (Guide::instance) Guide::instance->reshow();
    if (MainMenuManager::instance) MainMenuManager::instance->showVisit(playerId);
    FriendVistorList* visitors = FriendVisitWnd ? FriendVisitWnd->get<FriendVistorList>() : nullptr;
    if (visitors) visitors->init(flRes);
    if (ToastManager::Instance) ToastManager::Instance->DestoryOthers();
    if (visitors && UserData::IsVisitor) visitors->CheckShowHelp();
    updateMapOver = true;
    if (Tarn::UTerrainManager::instance) Tarn::UTerrainManager::instance->updateTerrain();
    const Ref<Net::NetManager> net = Net::NetManager::instance;
    if (net && net->tryReconnect && !UserData::IsVisitor) LoadingData::askAgain();
  }));
}

namespace {

// Once the town is covered, it is this player's.
void goTo(MainButtonUi& main, Shared<const PlayerMsg> player) {
  main.updateMap(player->playerid(), Friend::instance ? Friend::instance->flRes : nullptr, [player] {
    UserData::IsVisitor = player->playerid() != UserData::userId;
    UserData::TargetFriend = UserData::IsVisitor ? player : nullptr;
    if (UserInfo::instance) UserInfo::instance->updateInfo(UserData::IsVisitor ? player : nullptr, false);
  });
  main.CloseWindowUI(WindowType::FriendWnd);
  if (TalkManager::instance) TalkManager::instance->onClickHide();
}

}  // namespace

void MainButtonUi::onVisit(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  const auto reply = event.as<VisitPlayerRes>();
  if (!_instance || !reply->has_player()) return void(Tarn::MsgManager::KeyMsgOver = true);
  const int town = reply->player().playerid();
  LoadingData::forgetTown();  // what belongs to this one follows
  if (town != LoadingData::nextTown()) goTo(*_instance, std::make_shared<PlayerMsg>(reply->player()));
  askForHelps(town);
}

void MainButtonUi::onClickBackHome() {
  HOTFIX(this);
  if (mayAsk(MSG::VisitPlayerReq)) LoadingData::askForTown(UserData::userId);
}

// --- What is open ---

bool MainButtonUi::checkNoneWindow() {
  HOTFIX_VALUE(this);
  return !anythingOpen({windowsGroup, frontWindowGroup, tipsGroup});
}

bool MainButtonUi::isMainUI() {
  HOTFIX_VALUE(this);
  return mainpanel->active() && !uiusing;
}

bool MainButtonUi::isFree() const {
  const auto shown = [](const Ref<SceneObject>& panel) { return panel && panel->active(); };
  const bool elsewhere = UserData::IsVisitor || covers() || shown(cgNode) || shown(genrepanel);
  return !elsewhere && mainpanel->active() && nothingOpen();
}

bool MainButtonUi::builds() const {
  return Tarn::Brush::inHand() || (genrepanel && genrepanel->active());
}

bool MainButtonUi::isBusy() const {
  const bool isTaught = Guide::guiding || waiting(&MainButtonUi::inovkeGuide);
  return isTaught || !Input::touches().empty() || TalkManager::isShowIng || isAwaited() || !isFree();
}

bool MainButtonUi::isIdle() const {
  constexpr float aMoment = 2;  // seconds, after which he isn't just about to go on
  return rested > aMoment && !isBusy();
}

bool MainButtonUi::nothingOpen() const {
  return !Tarn::Brush::inHand() &&
         !anythingOpen({windowsGroup, frontWindowGroup, tipsGroup, AchievementGroup, marketSceneGroup});
}

bool MainButtonUi::needsRoom() {
  return std::ranges::any_of(Window, [](const auto& made) {
    const auto& [type, window] = made;
    const WindowManager::Row& row = *WindowManager::row(type);
    return row.withEffect() && row.fromMainUI() && window && window->object().active();
  });
}

bool MainButtonUi::townIsFree() {
  const Ref<MainMenuManager> menu = MainMenuManager::instance;
  return _instance && !CameraManager::instance->IsUsingUI && _instance->checkNoneWindow() &&
         !BaseWindow::isComing() && !(menu && menu->slides());
}

// --- Guides ---

bool MainButtonUi::checkGuide(int groupId, int step) {
  HOTFIX_VALUE(this, groupId, step);
  using GUIDE_ENTRY = CommonVariable::GUIDE_ENTRY;
  if (groupId == GUIDE_ENTRY::MARKET_GUIDE && !marketOpen) return false;
  if (!CommonVariable::initOver() || UserData::IsVisitor) return false;
  if (Guide::guiding || !Guide::checkNeedGuide(groupId, step)) return false;
  if (const auto done = Guide::guidelist.find(groupId);
      groupId == GUIDE_ENTRY::NAMING_GUIDE && (done == Guide::guidelist.end() || done->second < 2)) {
    showNameEdit(true);
    return true;
  }
  tempGuideId = groupId;
  tempGuideStep = step;
  OrlDebug::Log(str("================check tag guide ", groupId, " ", step));
  later(0.1f, &MainButtonUi::inovkeGuide);
  return true;
}

void MainButtonUi::invokeTriggerGuide(int guideid) {
  HOTFIX(this, guideid);
  tempGuideId = guideid;
  tempGuideStep = -1;
  later(0.1f, &MainButtonUi::inovkeGuide);
}

void MainButtonUi::inovkeGuide() {
  HOTFIX(this);
  guide->setActive(true);
  guide->get<Guide>()->showGuide(tempGuideId, tempGuideStep);
}

bool MainButtonUi::checkCloseGuide(bool force) {
  HOTFIX_VALUE(this, force);
  return nothingOpen() && Guide::checkNeedLevelGuide(force);
}

void MainButtonUi::showNameEdit(bool needguide) {
  HOTFIX(this, needguide);
  const std::string box = AssetsConf::resPath + "Prefab/UI/Setting/NameBox.prefab";
  if (!NameEdit && Assets::exists(box)) {
    auto made = copyOutside(*Assets::prefab(box));
    made->setActive(false);
    NameEdit = frontWindowGroup->adopt(std::move(made));
  }
  if (NameEdit) NameEdit->get<nameEdit>()->show(needguide);
}

void MainButtonUi::checkName() {
  HOTFIX(this);
  if (NameEdit && NameEdit->parent()) NameEdit->parent()->setActive(UserData::townName.empty());
}

void MainButtonUi::Clear() {
  HOTFIX();
  _instance = nullptr;
  Window.clear();
}
