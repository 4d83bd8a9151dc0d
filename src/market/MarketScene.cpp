#include "market/MarketScene.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/cooldown.h"
#include "core/tables/market.h"
#include "engine/hotfix.h"
#include "game/Market.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "market/MarketConfig.h"
#include "market/MarketSceneUI.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "task/Guide.h"
#include "ui/WindowManager.h"
#include "ui/wanted.h"

MEMBERS(MarketScene, BaseWindow, instance, furnitureDic, Furnitures, sceneUI, furnitureContent, OnClickClose,
        InitListener, ClearListener, requestSceneData, requestFurnitureData, RequestMainMarket,
        RequestMallScoreBaseShowReq, UpdateSceneInfo, LoadFurnitures, InitFurniture, UpdateFurnitureList,
        UpdataFurnitureInfo, SortAllObjects, SortObjects, OpenMarketJar, OpenFurniturePopInfo, showing,
        needToShow, Clear, ShowWindow, HideWindow, OnDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<MarketScene> MarketScene::instance;

namespace {

constexpr MSG::Id heard[] = {MSG::MarketSceneAllRes, MSG::MarketFurnitureOneRes, MSG::ItemUseRes};

// A record shares the reply that it came in.
template <class Reply>
MarketFurniture::Record recordOf(const std::shared_ptr<const Reply>& reply) {
  return {reply, &reply->info()};
}

}  // namespace

void MarketScene::destroyed() {
  ClearListener();
}

void MarketScene::Clear() {
  HOTFIX();
  furnitureDic.clear();
  instance = nullptr;
}

// --- Opening and closing ---

void MarketScene::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                             bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  instance = this;
  showing = needToShow = true;
  want(type);
  InitListener();
  requestSceneData();
  sceneUI->InitUI();
  initCallback = mine([=, this] {
    needToShow = false;
    showing = isWanted(type);
    if (showing) BaseWindow::ShowWindow(type, needEffect, building, callback, FromMainUI, nullptr);
  });
}

void MarketScene::stands() {
  if (!showing) return;
  if (MainMenuManager::instance) MainMenuManager::instance->lendCurrency(object());
  askForScores();
  Guide::explain(Tarn::CommonVariable::GUIDE_ENTRY::MARKET_GUIDE);
}

// Also while it still waits for the server.
void MarketScene::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
  showing = needToShow = false;
  BaseWindow::HideWindow(needEffect, std::move(callback), ControlBtn);
}

bool MarketScene::closes() {
  if (MainMenuManager::instance) MainMenuManager::instance->returnCurrency(object());
  return true;
}

void MarketScene::OnClickClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindow(WindowType::Market, nullptr);
}

// --- The server ---

void MarketScene::InitListener() {
  HOTFIX(this);
  MsgManager::listen(heard, {this, &MarketScene::OnDataRes});
}

void MarketScene::ClearListener() {
  HOTFIX(this);
  MsgManager::unlisten(heard, {this, &MarketScene::OnDataRes});
}

void MarketScene::OnDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  switch (msg) {
    case MSG::MarketSceneAllRes: {
      const auto reply = messageEvent.as<MarketSceneAllRes>();
      return Loom::QueueOnMainThread(mine([=, this] { UpdateSceneInfo(reply); }));
    }
    case MSG::MarketFurnitureOneRes:
      return Loom::QueueOnMainThread(mine(
          [this, record = recordOf(messageEvent.as<MarketFurnitureOneRes>())] { InitFurniture(record); }));
    case MSG::ItemUseRes:  // a card: counters sell again that had to wait for tomorrow
      if (showing) requestSceneData();
  }
}

void MarketScene::requestSceneData() {
  HOTFIX(this);
  Net::send(MarketSceneAllReq());
}

void MarketScene::requestFurnitureData() {
  HOTFIX(this);
  Net::send(MarketFurnitureListReq());
}

void MarketScene::RequestMainMarket() {
  HOTFIX(this);
  if (mayAsk(MSG::MarketMainShowReq)) Net::send(MarketMainShowReq());
}

void MarketScene::RequestMallScoreBaseShowReq() {
  HOTFIX(this);
  if (mayAsk(MSG::MallScoreBaseShowReq)) Net::send(MallScoreBaseShowReq());
}

void MarketScene::askAgain() {
  requestSceneData();
  askForScores();
}

void MarketScene::askForScores() {
  RequestMallScoreBaseShowReq();
  RequestMainMarket();
}

// --- The furniture ---

void MarketScene::UpdateSceneInfo(Shared<const MarketSceneAllRes> msaRes) {
  HOTFIX(this, msaRes);
  LoadFurnitures(msaRes->furnitures());
  if (needToShow && initCallback) initCallback();
}

void MarketScene::LoadFurnitures(
    const google::protobuf::RepeatedPtrField<MarketFurnitureInfo>& furnitureInfos) {
  HOTFIX(this, furnitureInfos);
  for (const MarketFurnitureInfo& record : furnitureInfos)
    InitFurniture(std::make_shared<MarketFurnitureInfo>(record));
  SortAllObjects();
}

Ref<MarketFurniture> MarketScene::furnitureOf(const MarketFurnitureInfo& record) {
  if (const auto* known = furnitureDic.get(record.furnitureid()); known && *known) return *known;
  const auto row = FurnitureJsonData::getItemData(record.furnitureid());
  const Ref<SceneObject> prefab =
      MarketConfig::LoadFUPrefab(record.containergroup(), str("FU_", row->container_state_empty));
  if (!prefab) return nullptr;
  SceneObject& made = copy(*prefab, &*furnitureContent);
  return furnitureDic[record.furnitureid()] = made.need<MarketFurniture>();
}

void MarketScene::InitFurniture(MarketFurniture::Record furnitureInfo) {
  HOTFIX(this, furnitureInfo);
  constexpr float behindAll = -9999999;
  const auto row = FurnitureJsonData::getItemData(furnitureInfo->furnitureid());
  if (!row) return;
  const Ref<MarketFurniture> piece = furnitureOf(*furnitureInfo);
  if (!piece) return;
  const Cell cell{furnitureInfo->x(), furnitureInfo->y()};
  Vec3 center;
  const Vec2 place =
      MarketConfig::GetLocalPosition(cell.x, cell.y, row->container_size_x, row->container_size_y, center);
  piece->object().setPosition({place.x, place.y, 0});
  piece->Init(furnitureInfo, cell,
              row->container_group_type == MarketFurniture::Background ? behindAll : center.z);
}

void MarketScene::UpdateFurnitureList(Shared<const MarketFurnitureListRes> mflRes) {
  HOTFIX(this, mflRes);
  for (const auto& [id, piece] : furnitureDic) {
    const auto told = std::ranges::find(mflRes->infos(), id, &MarketFurnitureInfo::furnitureid);
    if (piece)
      piece->UpdateRefreshTime(told == mflRes->infos().end() ? nullptr
                                                             : MarketFurniture::Record{mflRes, &*told});
  }
  if (needToShow && initCallback) initCallback();
}

void MarketScene::UpdataFurnitureInfo(int id) {
  HOTFIX(this, id);
  if (const auto* piece = furnitureDic.get(id); piece && *piece) (*piece)->UpdateTime(true);
}

void MarketScene::SortAllObjects() {
  HOTFIX(this);
  std::vector<Ref<MarketFurniture>> list;
  for (const auto& [id, piece] : furnitureDic)
    if (piece) list.push_back(piece);
  SortObjects(std::move(list));
}

// The hall comes first.
void MarketScene::SortObjects(std::vector<Ref<MarketFurniture>> list) {
  HOTFIX(this, list);
  std::ranges::stable_sort(list, {}, &MarketFurniture::Index);
  for (size_t i = 0; i < list.size(); ++i) list[i]->object().setSiblingIndex(int(i) + 1);
}

void MarketScene::OpenMarketJar() {
  HOTFIX(this);
  sceneUI->OpenMarketJar();
}

void MarketScene::OpenFurniturePopInfo(Ref<MarketFurniture> furniture) {
  HOTFIX(this, furniture);
  sceneUI->OpenPopInfo(furniture);
}
