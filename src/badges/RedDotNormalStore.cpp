#include "badges/RedDotNormalStore.h"

#include <algorithm>

#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "building/UBuildingManager.h"
#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "engine/hotfix.h"
#include "main/MainMenuManager.h"
#include "social/TalkManager.h"
#include "task/Guide.h"
#include "task/RecommendTaskManager.h"

using Tarn::CommonVariable;
using Tarn::UserData;
using Data = RedDotDataMgr;
using Menu = MainMenuManager;
using Key = Pim::RedDotDefine;
using Type = Pim::RedDotType;

MEMBERS(RedDotNormalStore, Component, OnTaskRedDotLogicHandler, OnAchievementTaskRedDotLogicHandler,
        OnInventoryRedDotLogicHandler, OnTrainRedDotLogicHandler, OnHeroRedDotLogicHandler,
        OnBuildingRedDotLogicHandler, OnBuilding_GoundRedDotLogicHandler,
        OnBuilding_PaveMentRedDotLogicHandler, OnBuilding_FloorTileRedDotLogicHandler,
        OnBuilding_BreedRedDotLogicHandler, OnBuilding_FactoryRedDotLogicHandler,
        OnBuilding_DecorateRedDotLogicHandler, OnShopRedDotLogicHandler, OnWelfareRedDotLogicHandler,
        OnMailRedDotLogicHandler, OnNoticeRedDotLogicHandler, OnNewFriendRedDotLogicHandler,
        OnActivityRedDotLogicHandler, OnExpressRedDotLogicHandler, OnPortRedDotLogicHandler,
        OnDrawRedDotLogicHandler, OnStealRedDotLogicHandler, OnCommendTaskRedDotLogicHandler,
        OnBaseBtnRedDotLogicHandler, OnSignRedDotLogicHandler, OnUnLockDiKuaiRedDotLogicHandler,
        OnChargeRedDotLogicHandler)

namespace {

using Node = Pim::RedDotTreeNode;

int unseen(const Data::Seen& things) {
  return int(std::count_if(things.begin(), things.end(), [](const auto& thing) { return !thing.second; }));
}

// The first time a guide leads there, whatever waits.
bool guided(int group) {
  return Guide::guidelist.contains(group);
}

bool lit(const Ref<SceneObject>& mark) {
  return mark && mark->active();
}

void updateTips() {
  if (Menu::instance) Menu::instance->UpdateGuideTips();
}

}  // namespace

void RedDotNormalStore::created() {
  const auto badge = [](Key key, void (*rule)(Node*), Type type = Type::Normal, Key parent = Key::None) {
    Node node;
    node.node = key;
    node.redDotType = type;
    node.parentNode = parent;
    node.logicHander = rule;
    return node;
  };
  const auto tab = [&](Key key, void (*rule)(Node*)) {
    return badge(key, rule, Type::RedDotDataNum, Key::MainBuilding);
  };
  const auto message = [&](Key key, void (*rule)(Node*)) {
    return badge(key, rule, Type::Normal, Key::MainBaseBtn);
  };
  Pim::RedDotSystem::InitlizateRedDotTree({
      badge(Key::MainTask, &OnTaskRedDotLogicHandler),
      message(Key::MainAchieve, &OnAchievementTaskRedDotLogicHandler),
      badge(Key::MainInventory, &OnInventoryRedDotLogicHandler),
      badge(Key::MainTrain, &OnTrainRedDotLogicHandler),
      badge(Key::MainHero, &OnHeroRedDotLogicHandler),
      badge(Key::MainBuilding, &OnBuildingRedDotLogicHandler, Type::RedDotDataNum),
      tab(Key::BUilding_Gound, &OnBuilding_GoundRedDotLogicHandler),
      tab(Key::BUilding_PaveMent, &OnBuilding_PaveMentRedDotLogicHandler),
      tab(Key::BUilding_FloorTile, &OnBuilding_FloorTileRedDotLogicHandler),
      tab(Key::BUilding_Breed, &OnBuilding_BreedRedDotLogicHandler),
      tab(Key::BUilding_Factory, &OnBuilding_FactoryRedDotLogicHandler),
      tab(Key::BUilding_Decorate, &OnBuilding_DecorateRedDotLogicHandler),
      badge(Key::MainShop, &OnShopRedDotLogicHandler),
      badge(Key::MainWelfare, &OnWelfareRedDotLogicHandler),
      message(Key::MainMail, &OnMailRedDotLogicHandler),
      message(Key::MainNotice, &OnNoticeRedDotLogicHandler),
      badge(Key::MainNewFriend, &OnNewFriendRedDotLogicHandler),
      badge(Key::MainActivity, &OnActivityRedDotLogicHandler),
      badge(Key::MainExpress, &OnExpressRedDotLogicHandler),
      badge(Key::MainPort, &OnPortRedDotLogicHandler),
      badge(Key::MainDraw, &OnDrawRedDotLogicHandler),
      badge(Key::MainSteal, &OnStealRedDotLogicHandler),
      badge(Key::MainRecommendTask, &OnCommendTaskRedDotLogicHandler, Type::RedDotDataNum),
      badge(Key::MainBaseBtn, &OnBaseBtnRedDotLogicHandler),
      badge(Key::MainSign, &OnSignRedDotLogicHandler),
      badge(Key::MainUnLockDiKuai, &OnUnLockDiKuaiRedDotLogicHandler),
      badge(Key::MainChargeBtn, &OnChargeRedDotLogicHandler),
  });
}

void RedDotNormalStore::destroyed() {
  Pim::RedDotSystem::clearListener();
}

// --- Tasks ---

void RedDotNormalStore::OnTaskRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Task_isRead || !Data::Main_DailyProgress_isRead ||
                          !guided(CommonVariable::GUIDE_ENTRY::DAILYTASK_GUIDE);
}

void RedDotNormalStore::OnAchievementTaskRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_AchievementTask_isRead;
}

void RedDotNormalStore::OnCommendTaskRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  const Ref<RecommendTaskManager> tasks = RecommendTaskManager::instance;
  redNode->redDotCount = tasks && tasks->canRewardNum < 1 ? 0 : unseen(Data::Main_RecommendTaskDic);
}

// --- The warehouse, the shop and more land, which also have marks in the town ---

void RedDotNormalStore::OnInventoryRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive =
      !Data::Main_Invetroy_isUnEnought && UserData::level >= Menu::GetInventoryUnlockLevel();
  if (const auto house = UBuildingManager::building(CommonVariable::InventoryBuildingId))
    house->InventoryUp->setActive(redNode->redDotActive);
  updateTips();
}

void RedDotNormalStore::OnShopRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Shop_isRead;
  updateTips();
  const auto shop = UBuildingManager::building(CommonVariable::ShopBuildingId);
  if (shop && UserData::PlayerLevel() >= Menu::GetShopUnlockLevel())
    shop->ShopFlush->setActive(redNode->redDotActive);
}

void RedDotNormalStore::OnUnLockDiKuaiRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_UnLockDiKuai_isUnEnought;
  updateTips();
}

// --- The build menu ---

void RedDotNormalStore::OnBuildingRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotCount = unseen(Data::BUilding_GoundDic) + unseen(Data::BUilding_PaveMentDic) +
                         unseen(Data::BUilding_FloorTileDic) + unseen(Data::BUilding_BreedDic) +
                         unseen(Data::BUilding_FactoryDic) + unseen(Data::BUilding_DecorateDic);
}

void RedDotNormalStore::OnBuilding_GoundRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotCount = unseen(Data::BUilding_GoundDic);
}

void RedDotNormalStore::OnBuilding_PaveMentRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotCount = unseen(Data::BUilding_PaveMentDic);
}

void RedDotNormalStore::OnBuilding_FloorTileRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotCount = unseen(Data::BUilding_FloorTileDic);
}

void RedDotNormalStore::OnBuilding_BreedRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotCount = unseen(Data::BUilding_BreedDic);
}

void RedDotNormalStore::OnBuilding_FactoryRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotCount = unseen(Data::BUilding_FactoryDic);
}

void RedDotNormalStore::OnBuilding_DecorateRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotCount = unseen(Data::BUilding_DecorateDic);
}

// --- Heroes, trade and deliveries ---

void RedDotNormalStore::OnHeroRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Hero_isRead;
}

void RedDotNormalStore::OnDrawRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Draw_isRead;
}

void RedDotNormalStore::OnTrainRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Train_isRead || !guided(CommonVariable::GUIDE_ENTRY::TRAIN_GUIDE);
}

void RedDotNormalStore::OnPortRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Port_isRead || !guided(CommonVariable::GUIDE_ENTRY::PORT_GUIDE);
}

void RedDotNormalStore::OnExpressRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Express_isRead;
}

void RedDotNormalStore::OnStealRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Steal_isRead;
  if (Menu::instance) Menu::instance->UpdateShake();
}

// --- Letters, friends and activities ---

void RedDotNormalStore::OnMailRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Mail_isRead;
}

void RedDotNormalStore::OnNoticeRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Notice_isRead;
}

void RedDotNormalStore::OnNewFriendRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_FriendApply_isRead;
}

void RedDotNormalStore::OnBaseBtnRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  const Ref<TalkManager> chat = TalkManager::instance;
  redNode->redDotActive = !Data::Main_Activity_isRead || !Data::Main_AchievementTask_isRead ||
                          !Data::Main_Mail_isRead || !Data::Main_Notice_isRead ||
                          !Data::Main_FriendApply_isRead ||
                          (chat && (lit(chat->BtnRedDot) || lit(chat->BtnWordsRedDot)));
}

void RedDotNormalStore::OnActivityRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Activity_isRead;
}

void RedDotNormalStore::OnWelfareRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Welfare_isRead;
}

void RedDotNormalStore::OnSignRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Sign_Month_isRead || !Data::Main_Sign_OnLine_isRead;
}

void RedDotNormalStore::OnChargeRedDotLogicHandler(Node* redNode) {
  HOTFIX(redNode);
  redNode->redDotActive = !Data::Main_Charge_isRead;
}
