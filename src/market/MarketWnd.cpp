#include "market/MarketWnd.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "core/AssetsConf.h"
#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/item.h"
#include "core/tables/market.h"
#include "core/tables/production.h"
#include "core/tip.h"
#include "engine/assets.h"
#include "engine/group.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/lineRenderer.h"
#include "engine/text.h"
#include "game/Market.pb.h"
#include "main/MainButtonUi.h"
#include "market/MarketGood.h"
#include "market/MarketItem.h"
#include "market/MarketManager.h"
#include "market/MarketScene.h"
#include "market/MarketSceneUI.h"
#include "market/amounts.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "production/goToMaker.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/EffectsManager.h"
#include "ui/Help.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

MEMBERS(MarketWnd, BaseWindow, instance, currentGroupId, currentFurnitureId, requsetMainTime, currentGood,
        OnClose, HelpShuoMing, OnClickAllPrices, RequsetChangePriceButton, RequestMainMarket,
        UpdateButtonPriceChange, UpdateGoodsContent, AboveChangeGoodsNum, RequestChangeGoodsNum, UpdateRack,
        OnClickGetItem, UpdateCurveNode, UpdateCurve, updatebuttonNode, UpdateCurvetest, UpdateScore,
        OpenMarketScore, UpDateMarketScore, CloseMarketScore, OnClickUseScore, line, hasNode, aboveNode,
        nullNode, marketScoreEffect, rackNum, numNow, spacingx, halfHight, defaultPosition, TitleText,
        timeTxt, scoreTxt, dailyScoreTxt, goodsContent, scoreContent, scorePrefab, scoreNode, marketGoods,
        standPriceText, nowPriceText, rackText, totalText, changeTxt, maxFold, bigFold, smallFold, minFold,
        standPriceIcon, nowPriceIcon, totalIcon, changeUp, ChangeNode, fluctuationSpr, linePoint,
        LinePointParent, marketTimeCell, marketTimeParent, delayTime, currencyType, currentItemId,
        currentChgItemId, currentNum, ShowWindow, initListener, clearListener, onDataRes)

using Message::MessageEvent;
using Tarn::CommonVariable;
using Tarn::MsgManager;

Ref<MarketWnd> MarketWnd::instance;

namespace {

constexpr MSG::Id heard[] = {MSG::MarketMainShowRes, MSG::MarketItemPanelRes, MSG::MarketGoodsChangeRes,
                             MSG::MarketGroupLineRes, MSG::MarketScoreRes};

// The hall, from which the counter was opened, is still there.
bool inHall() {
  return MarketScene::instance && MarketScene::instance->object().active();
}

}  // namespace

void MarketWnd::created() {
  instance = this;
  initListener();
}

void MarketWnd::destroyed() {
  clearListener();
  requsetMainTime = -1;
}

// --- Opening and closing ---

void MarketWnd::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                           bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  if (callback) callback();  // says which counter
  BaseWindow::ShowWindow(type, needEffect, building, nullptr, FromMainUI, RequestCallback);
}

bool MarketWnd::opens(Ref<UBuilding>) {
  const auto row = FurnitureJsonData::getItemData(currentFurnitureId);
  TitleText->setText(row ? std::string(row->container_group_name) : "");
  if (MarketSceneUI::instance) MarketSceneUI::instance->ClosePopInfo();
  clearGoods();
  return true;
}

void MarketWnd::clearGoods() {
  marketScoreEffect->Plan->setActive(false);  // the cards may have led to the exchange
  showActions(nullptr);
  endCells(*goodsContent, 0);
  currentGood = nullptr;
  currentItemId = 0;
}

void MarketWnd::closed() {
  currentGood = nullptr;
}

void MarketWnd::OnClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindow(WindowType::MarketWnd, nullptr);
}

void MarketWnd::HelpShuoMing() {
  HOTFIX(this);
  using TipType = CommonVariable::TipType;
  showHelp(currencyType == ItemType::money ? TipType::helpMarketGold : TipType::helpMarketScore);
}

void MarketWnd::OnClickAllPrices() {
  HOTFIX(this);
  OnClose();
  MarketManager::open();
}

void MarketWnd::frame(float) {
  for (const auto& actions : {hasNode, aboveNode}) actions->need<Group>().interactable = knowsGood();
  constexpr int fromUtc = 8;
  const int64_t now = Net::Connection::now();
  timeTxt->setText(str((now / 3600 + fromUtc) % 24, "时", now / 60 % 60, "分"));
  if (requsetMainTime <= 0 || now <= requsetMainTime + delayTime) return;
  requsetMainTime = -1;
  askForPrices();
}

// --- The server ---

void MarketWnd::initListener() {
  HOTFIX();
  MsgManager::listen(heard, &onDataRes);
}

void MarketWnd::clearListener() {
  HOTFIX();
  MsgManager::unlisten(heard, &onDataRes);
}

void MarketWnd::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  const auto then = inNextFrame(instance);
  switch (msg) {
    case MSG::MarketMainShowRes:
      return then([res = messageEvent.as<MarketMainShowRes>()](MarketWnd& window) {
        window.UpdateScore({res, &res->scoreres()});
        requsetMainTime = Net::Connection::now();
      });
    case MSG::MarketItemPanelRes:
      return then(
          [res = messageEvent.as<MarketItemPanelRes>()](MarketWnd& window) { window.UpdateCurveNode(res); });
    case MSG::MarketGoodsChangeRes:
      return then([res = messageEvent.as<MarketGoodsChangeRes>()](MarketWnd& window) {
        if (MarketScene::instance) MarketScene::instance->UpdataFurnitureInfo(window.restocked);
        window.UpdateRack(res);
      });
    case MSG::MarketGroupLineRes:
      return then([res = messageEvent.as<MarketGroupLineRes>()](MarketWnd& window) {
        window.UpdateButtonPriceChange(res);
      });
    case MSG::MarketScoreRes:
      return then([res = messageEvent.as<MarketScoreRes>()](MarketWnd& window) {
        window.UpdateScore(res);
        window.UpDateMarketScore();
      });
  }
}

void MarketWnd::RequsetChangePriceButton(int groupId) {
  HOTFIX(this, groupId);
  if (!mayAsk(MSG::MarketGroupLineReq)) return;
  MarketGroupLineReq request;
  request.set_groupid(groupId);
  Net::send(request);
}

void MarketWnd::RequestMainMarket() {
  HOTFIX(this);
  if (mayAsk(MSG::MarketMainShowReq)) Net::send(MarketMainShowReq());
}

void MarketWnd::askForPrices() {
  if (group()) RequsetChangePriceButton(group());
}

void MarketWnd::askAgain() {
  askForPrices();
  RequestMainMarket();
}

// --- The goods ---

void MarketWnd::UpdateButtonPriceChange(Shared<const MarketGroupLineRes> res) {
  HOTFIX(this, res);
  if (!object().active() || res->group().groupid() != currentGroupId) return;
  UpdateGoodsContent(goodsOf(res->group()));
  requsetMainTime = Net::Connection::now();
}

// The one that the player has chosen stays so when its price has changed.
void MarketWnd::UpdateGoodsContent(std::vector<priceChange> PriceChangeList) {
  HOTFIX(this, PriceChangeList);
  if (!marketGoods) marketGoods = Assets::prefab(AssetsConf::resPath + marketGoodsPath);
  const int chosen = currentGood ? currentGood->GetItemID() : 0;
  int shown = 0;
  for (const priceChange& good : PriceChangeList) {
    SceneObject& cell = cellAt(*goodsContent, shown, *marketGoods);
    cell.setActive(true);
    cell.get<MarketGood>()->Init(good.itemId, good.price);
    ++shown;
  }
  endCells(*goodsContent, shown);
  if (!shown) return showActions(nullptr);
  MarketGood* cell = cellOf(chosen);
  (cell ? cell : goodsContent->child(0).get<MarketGood>())->Select(false);
}

MarketGood* MarketWnd::cellOf(int item) const {
  for (const Ref<SceneObject>& cell : goodsContent->children())
    if (MarketGood* good = cell->get<MarketGood>(); cell->active() && good->GetItemID() == item) return good;
  return nullptr;
}

bool MarketWnd::mayChange() {
  constexpr int changes = 16050000;
  if (!currentGood || restock.waits() || !mayAsk(currentGood->GetItemID() + changes)) return false;
  if (currentGood->islock) ToastManager::tip(Tip::goodsLocked);
  return !currentGood->islock && knowsGood();
}

// What the buttons would do is known only once the good's own panel has come.
bool MarketWnd::knowsGood() const {
  return currentGood && currentItemId == currentGood->GetItemID() && !restock.waits();
}

bool MarketWnd::changeGoods(int count) {
  MarketGoodsChangeReq request;
  request.set_itemid(currentGood->GetItemID());
  request.set_containerid(container());
  request.set_itemnum(count);
  if (!restock.send(request, {MSG::MarketItemPanelRes})) return false;
  currentGood->requestMarketItemPanelRes();  // what lies there then, also if the server refuses
  restocked = container();
  return true;
}

void MarketWnd::AboveChangeGoodsNum() {
  HOTFIX(this);
  if (!mayChange()) return;
  if (changeGoods(rackNum)) currentNum = 0;
}

void MarketWnd::RequestChangeGoodsNum(bool add) {
  HOTFIX(this, add);
  if (!mayChange()) return;
  if (changeGoods(add ? rackNum : 0)) currentNum = numNow;
}

void MarketWnd::UpdateRack(Shared<const MarketGoodsChangeRes> res) {
  HOTFIX(this, res);
  if (!object().active() || !cellOf(res->itemid())) return;
  if (res->itemnum() < 1) return ToastManager::tip(Tip::takenBack);
  currentChgItemId = res->itemid();
  if (currentNum < 1) Guide::did(Act::ShelfFilled);
  ToastManager::tip(currentNum < 1 ? Tip::putOn : Tip::restocked);
}

// Where it is made. The hall would hide that.
void MarketWnd::OnClickGetItem() {
  HOTFIX(this);
  if (!currentGood || currentGood->GetItemID() == -1) return;
  if (currentGood->islock) return ToastManager::tip(Tip::goodsLocked);
  const int item = currentGood->GetItemID();
  const auto recipe = SynthesisJsonData::getItemData(item);
  if (!recipe) return;
  OnClose();
  if (inHall()) MarketScene::instance->OnClickClose();
  goToMaker(recipe->F_building, item);
}

// --- The score ---

void MarketWnd::UpdateScore(Shared<const MarketScoreRes> res) {
  HOTFIX(this, res);
  const double score = res->scorenum();
  scoreTxt->setText(score <= 0 ? "0" : score < 1000 ? hundredthsText(score) : str(int64_t(score)));
  dailyScoreTxt->setText(usedText(res->scorelimituse(), res->scorelimitmax()));
}

void MarketWnd::OpenMarketScore() {
  HOTFIX(this);
  marketScoreEffect->Open(nullptr, false, nullptr);
  UpDateMarketScore();
}

void MarketWnd::UpDateMarketScore() {
  HOTFIX(this);
  int shown = 0;
  for (const auto& [id, row] : ItemJsonData::scoreDataDic) {
    SceneObject& cell = cellAt(*scoreContent, shown, *scorePrefab);
    cell.setActive(true);
    cell.get<MarketItem>()->init(row);
    ++shown;
  }
  endCells(*scoreContent, shown);
}

void MarketWnd::CloseMarketScore() {
  HOTFIX(this);
  marketScoreEffect->Close([] {}, false);
}

void MarketWnd::OnClickUseScore() {
  HOTFIX(this);
  OnClose();
  if (MainButtonUi::_instance) MainButtonUi::_instance->openExchangeWnd();
}
