#include "ui/MainButtonUi.h"

#include "activity/ActivityManager.h"
#include "building/UBuildingManager.h"
#include "core/CommonVariable.h"
#include "core/LoadExcelData.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "engine/group.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/Friend.pb.h"
#include "map/LoadingData.h"
#include "map/UTerrainManager.h"
#include "market/InventoryManager.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/send.h"
#include "startup/AdManager.h"
#include "task/Guide.h"
#include "ui/BaseWindow.h"
#include "ui/MainMenuManager.h"
#include "ui/ToastManager.h"
#include "ui/UserInfo.h"

using Tarn::CommonVariable;
using Tarn::UserData;

MEMBERS(MainButtonUi, Component, _instance, uiusing, updateMapOver, fadeIn, fadeOut, updateMap,
        onClickBackHome, checkNoneWindow, isMainUI, InitWindow, CloseWindow, CloseWindowUI, CloseAllWnd,
        CloseOtherWnd, ShowWelfare, showMailBox, openFactory, CloseFactory, openBreed, closeBreed,
        openSetting, closeSetting, onUpdateHead, showHeadEdit, openShop, closeShop, openHeroShop,
        closeHeroShop, openInventory, closeInventory, openTask, closeTask, openAchievement,
        closeAchievementTask, openExpress, CloseExpress, openPort, ClosePort, openTrain, CloseTrain, showRank,
        openHero, closeHero, openEmploy, openWorkingSite, openExchangeWnd, openSnowSeasonWnd, openChargeWnd,
        closeRed, openFishingPool, closeFishingPool, OpenMiniGamesEntry, OpenMiniGamesEntryNew,
        OpenMonthlyCard, OpenAnnualPass, showHelp, showFriendWnd, OpenSteal, OpenRecomTask, OpenPrivilege,
        OpenActiveTicket, OpenManure, OpenMarket, OpenMarketWnd, OpenRedDotTips, OpenMasterStroke,
        openFinishBuilding, CloseFinishBuilding, openShare, CloseShare, OpenUnlockBuildingWindow, mapUIGroup,
        toolGroup, menuGroup, editUIGroup, windowsGroup, frontWindowGroup, tipsGroup, AchievementGroup,
        marketSceneGroup, mainpanel, fadeCover, loading)

Ref<MainButtonUi> MainButtonUi::_instance;

void MainButtonUi::created() {
  _instance = this;
}

void MainButtonUi::started() {
  LoadingData::initListener();
  Guide::initListener();
  InventoryManager::initListener();
  ActivityManager::initListener();
  UserData::registerListener();
  AdManager::initListener();
  Tarn::MsgManager::AddListener(MSG::VisitPlayerRes, &onVisit);
  LoadingData::SendReadyToAccessMessage(0);
  UserData::initVolumeData();
  showCover(0, 1);
  updateMapOver = true;
  CommonVariable::checkDataInitOver();
}

void MainButtonUi::frame(float seconds) {
  if (Net::NetManager::instance) Net::NetManager::instance->gameTime += seconds;
}

// After a reconnection the town stands already, unless it was lost before it did.
void MainButtonUi::onNetDataReady() {
  HOTFIX(this);
  ActivityManager::requestActivities("", mine([this] {
    const Ref<Net::NetManager> net = Net::NetManager::instance;
    const Ref<Tarn::UTerrainManager> terrain = Tarn::UTerrainManager::instance;
    updateMapOver = true;
    if (!terrain) return;
    if (net && std::exchange(net->tryReconnect, false) && CommonVariable::initOver())
      terrain->updateTerrain();
    else
      terrain->startInit();
  }));
}

// --- The cover ---

void MainButtonUi::showCover(float colour, float panel) {
  fadeCover->object().setActive(true);
  fadeCover->color = {0, 0, 0, 1};
  loading->object().setActive(true);
  loading->opacity = panel;
  if (colour > 0) fadeCover->color.a = colour;
}

void MainButtonUi::fadeIn(Action callback) {
  HOTFIX(this, callback);
  updateMapOver = true;
  Tween::stop(fadeCover);
  Tween::stop(loading);
  fadeCover->color = {0, 0, 0, 1};
  Tarn::MsgManager::KeyMsgOver = true;  // the replies that waited for the town
  if (MainMenuManager::instance) MainMenuManager::instance->uid->setText(str("ID:", UserData::userId));
  OrlDebug::Log(str("==============> checl load time :", Clock::localMillis() - UserInfo::testtime));
  later(1, [=, this] {
    Tween::opacity(loading, 0, 1).then(mine([=, this] {
      OrlDebug::Log("===> to fade");
      Tween::opacity(fadeCover, 0, 1).then(mine([=, this] {
        if (!callback) hideCover();
        if (!UserData::IsVisitor) {
          MusicManager& music = MusicManager::GetInstance();
          music.PlayBkMusic("");
          music.ChangeBKValue(UserData::BGMSwitch ? UserData::BGMVulome : 0);
          music.ChangeSoundValue(UserData::CLIPSwitch ? UserData::CLIPVulome : 0);
          if (MainMenuManager::instance) MainMenuManager::instance->UpdateButton();
        }
        if (callback) callback();
      }));
    }));
  });
}

void MainButtonUi::hideCover() {
  fadeCover->object().setActive(false);
}

void MainButtonUi::fadeOut(Action callback) {
  HOTFIX(this, callback);
  Tween::stop(fadeCover);
  Tween::stop(loading);
  showCover(0, 0);
  fadeCover->color.a = 0;
  Tween::opacity(fadeCover, 1, 0.5f).then(mine([=, this] {
    Tween::opacity(loading, 1, 1).then([callback] {
      if (callback) callback();
    });
  }));
}

// --- Other players' towns ---

void MainButtonUi::updateMap(int playerId, Action callBack) {
  HOTFIX(this, playerId, callBack);
  updateMapOver = false;
  fadeOut(mine([=, this] {
    if (callBack) callBack();
    if (MainMenuManager::instance) MainMenuManager::instance->showVisit(playerId);
    if (ToastManager::Instance) ToastManager::Instance->DestoryOthers();
    updateMapOver = true;
    if (Tarn::UTerrainManager::instance) Tarn::UTerrainManager::instance->updateTerrain();
  }));
}

void MainButtonUi::onVisit(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  const auto reply = event.as<VisitPlayerRes>();
  if (!_instance || !reply->has_player()) return void(Tarn::MsgManager::KeyMsgOver = true);
  const auto player = std::make_shared<PlayerMsg>(reply->player());
  _instance->updateMap(player->playerid(), [player] {
    UserData::IsVisitor = player->playerid() != UserData::userId;
    UserData::TargetFriend = UserData::IsVisitor ? player : nullptr;
    if (UserInfo::instance) UserInfo::instance->updateInfo(UserData::IsVisitor ? player : nullptr, false);
  });
}

void MainButtonUi::onClickBackHome() {
  HOTFIX(this);
  if (!LoadExcelData::AddLockMessageDic(MSG::VisitPlayerReq)) return;
  VisitPlayerReq request;
  request.set_playerid(UserData::userId);
  Net::send(MSG::VisitPlayerReq, request);
}

// --- What is open ---

bool MainButtonUi::checkNoneWindow() {
  HOTFIX_VALUE(this);
  for (const auto& windows : {windowsGroup, frontWindowGroup, tipsGroup})
    for (const Ref<SceneObject>& window : windows->children())
      if (window->active()) return false;
  return true;
}

bool MainButtonUi::isMainUI() {
  HOTFIX_VALUE(this);
  return mainpanel->active() && !uiusing;
}

void MainButtonUi::Clear() {
  HOTFIX();
  _instance = nullptr;
  Window.clear();
}
