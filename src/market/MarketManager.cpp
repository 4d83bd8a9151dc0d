#include "market/MarketManager.h"

#include "building/UBuilding.h"
#include "core/AssetsConf.h"
#include "core/CommonVariable.h"
#include "core/LoadExcelData.h"
#include "core/Loom.h"
#include "core/TimeUtils.h"
#include "core/cooldown.h"
#include "core/timeText.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "engine/lineRenderer.h"
#include "engine/text.h"
#include "game/Market.pb.h"
#include "game/Vedio.pb.h"
#include "main/MainButtonUi.h"
#include "market/MarketButton.h"
#include "market/MarketGood.h"
#include "market/MarketJarManager.h"
#include "market/MarketLogsManager.h"
#include "market/MarketScene.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "startup/AdManager.h"
#include "task/Guide.h"
#include "ui/EffectsManager.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

MEMBERS(MarketManager, MarketWnd, instance, currentButton, open, UpdateButtonContent, UpdateCurve,
        updatebuttonNode, OpenMarketScore, RequestMallScoreBaseShowReq, UpDateActivityTime, OpenMarketJar,
        OpenMarketLogs, CloseMarketLogs, buttonContent, marketButton, activityTime, marketLogs, MarketJar,
        OnClose, initListener, clearListener, onDataRes, UpdateButtonPriceChange, UpdateScore,
        CloseMarketScore, OnClickUseScore)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<MarketManager> MarketManager::instance;

namespace {

constexpr MSG::Id heard[] = {MSG::MarketMainShowRes,    MSG::MarketItemPanelRes, MSG::MarketGoodsChangeRes,
                             MSG::MarketGroupLineRes,   MSG::MarketScoreRes,     MSG::MarketSellRecordRes,
                             MSG::MallScoreBaseShowRes, MSG::RewardAdNumRes};

}  // namespace

void MarketManager::created() {
  instance = this;
  initListener();
}

void MarketManager::destroyed() {
  clearListener();
}

// --- Opening and closing ---

// The main screen has no number for it.
void MarketManager::open() {
  HOTFIX();
  constexpr const char* own = "Prefab/UI/Market/MarketManager.prefab";
  if (!MarketWnd::instance) return;
  if (!instance) {
    auto outside = copyOutside(*Assets::prefab(AssetsConf::resPath + own));
    outside->setActive(false);
    MarketWnd::instance->object().parent()->adopt(std::move(outside));
  }
  instance->ShowWindow(WindowType::Market, true, nullptr, nullptr, false, nullptr);
}

bool MarketManager::opens(Ref<UBuilding>) {
  endCells(*buttonContent, 0);
  clearGoods();
  for (SceneObject* panel : {&marketLogs->object(), &MarketJar->object()}) panel->setActive(false);
  currentButton = nullptr;
  return true;
}

// The counter's window may have asked for the groups a moment ago, and its answer come too early.
void MarketManager::appears() {
  LoadExcelData::RemoveLockMessageDic(MSG::MarketMainShowReq);
}

void MarketManager::stands() {
  Guide::explain(Tarn::CommonVariable::GUIDE_ENTRY::MARKET_GUIDE);
}

// Any counter may have got goods.
void MarketManager::closed() {
  currentButton = nullptr;
  currentGood = nullptr;
  if (MarketScene::instance && MarketScene::instance->object().active())
    MarketScene::instance->requestSceneData();
}

void MarketManager::OnClose() {
  HOTFIX(this);
  HideWindow(true, nullptr, false);
}

// --- The server ---

void MarketManager::initListener() {
  HOTFIX();
  MsgManager::listen(heard, &onDataRes);
}

void MarketManager::clearListener() {
  HOTFIX();
  MsgManager::unlisten(heard, &onDataRes);
}

void MarketManager::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  const auto then = [](auto action) {
    inNextFrame(instance)([action](MarketManager& window) {
      if (window.object().active()) action(window);
    });
  };
  switch (msg) {
    case MSG::MarketMainShowRes:
      return then([res = messageEvent.as<MarketMainShowRes>()](MarketManager& window) {
        window.UpdateButtonContent(res);
      });
    case MSG::MarketItemPanelRes:
      return then([res = messageEvent.as<MarketItemPanelRes>()](MarketManager& window) {
        window.UpdateCurveNode(res);
      });
    case MSG::MarketGoodsChangeRes:
      return then(
          [res = messageEvent.as<MarketGoodsChangeRes>()](MarketManager& window) { window.UpdateRack(res); });
    case MSG::MarketGroupLineRes:
      return then([res = messageEvent.as<MarketGroupLineRes>()](MarketManager& window) {
        window.UpdateButtonPriceChange(res);
      });
    case MSG::MarketScoreRes:
      return then([res = messageEvent.as<MarketScoreRes>()](MarketManager& window) {
        window.UpdateScore(res);
        window.UpDateMarketScore();
      });
    case MSG::MarketSellRecordRes:
      return then([res = messageEvent.as<MarketSellRecordRes>()](MarketManager& window) {
        window.marketLogs->init(res);
      });
    case MSG::MallScoreBaseShowRes:
      return then([res = messageEvent.as<MallScoreBaseShowRes>()](MarketManager& window) {
        window.UpDateActivityTime(res);
      });
    case MSG::RewardAdNumRes:
      return then([res = messageEvent.as<RewardAdNumRes>()](MarketManager& window) {
        constexpr int forMoreRoom = AdManager::AdModule::MarketJarEndScoreUp;
        if (res->num_size() && res->adid_size() && res->adid(0).moduleid() == forMoreRoom)
          window.MarketJar->UpdateGetVideoButton(res->num(0));
      });
  }
}

void MarketManager::askAgain() {
  MarketWnd::askAgain();
  RequestMallScoreBaseShowReq();
}

int MarketManager::group() const {
  return currentButton ? currentButton->groupid : 0;
}

// --- Groups ---

void MarketManager::UpdateButtonContent(Shared<const MarketMainShowRes> res) {
  HOTFIX(this, res);
  if (!marketButton) marketButton = Assets::prefab(AssetsConf::assetPath + marketButtonPath);
  int shown = 0;
  for (const MarketGroup& group : res->group()) {
    SceneObject& tab = cellAt(*buttonContent, shown, *marketButton);
    tab.setActive(true);
    tab.get<MarketButton>()->Init(group);
    ++shown;
  }
  endCells(*buttonContent, shown);
  if (!currentButton && shown) buttonContent->child(0).get<MarketButton>()->Select();
  UpdateScore({res, &res->scoreres()});
  requsetMainTime = Net::Connection::now();
}

void MarketManager::UpdateButtonPriceChange(Shared<const MarketGroupLineRes> res) {
  HOTFIX(this, res);
  if (!currentButton || currentButton->groupid != res->group().groupid()) return;
  currentButton->UpdatePriceChangeList(res->group());
  UpdateGoodsContent(currentButton->priceChange);
  requsetMainTime = Net::Connection::now();
}

// The last hours, each with its mark.
void MarketManager::UpdateCurve(Shared<const MarketItemPanelRes> res) {
  HOTFIX(this, res);
  constexpr int most = 8;
  const int count = std::min(res->itemmoney_size(), most), from = res->itemmoney_size() - count;
  drawCurve(*res, count, float(spacingx) / most);
  for (int i = 0; i < count; ++i) markPoint(i, line->points[size_t(i)], res->itemmoney(from + i).hour());
}

void MarketManager::updatebuttonNode() {
  HOTFIX(this);
  if (!currentGood) return showActions(nullptr);
  showActions(numNow >= 1 ? &*hasNode : currentGood->GetItemNum() >= 1 ? &*aboveNode : &*nullNode);
}

// --- The score and the sales ---

void MarketManager::UpdateScore(Shared<const MarketScoreRes> res) {
  HOTFIX(this, res);
  MarketWnd::UpdateScore(res);
  MarketJar->Init(res);
}

void MarketManager::OpenMarketScore() {
  HOTFIX(this);
  MarketWnd::OpenMarketScore();
  Guide::did(Act::ScoreOpened);
}

void MarketManager::CloseMarketScore() {
  HOTFIX(this);
  marketScoreEffect->Close([] { Guide::did(Act::ScoreClosed); }, false);
}

void MarketManager::OnClickUseScore() {
  HOTFIX(this);
  Guide::asked(Act::ScoreUsed);
  MarketWnd::OnClickUseScore();
}

void MarketManager::RequestMallScoreBaseShowReq() {
  HOTFIX(this);
  if (mayAsk(MSG::MallScoreBaseShowReq)) Net::send(MallScoreBaseShowReq());
}

void MarketManager::UpDateActivityTime(Shared<const MallScoreBaseShowRes> res) {
  HOTFIX(this, res);
  const DateTime end = TimeUtils::LongTimeStampToDateTime(res->scorerefreshtime());
  activityTime->setText(str("本期活动截止时间 ", end.tm_year + 1900, "年", end.tm_mon + 1, "月", end.tm_mday,
                            "日", end.tm_hour, ":", twoDigits(end.tm_min), ":", twoDigits(end.tm_sec)));
}

void MarketManager::OpenMarketJar() {
  HOTFIX(this);
  MarketJar->Show();
}

void MarketManager::OpenMarketLogs() {
  HOTFIX(this);
  marketLogs->Open();
}

void MarketManager::CloseMarketLogs() {
  HOTFIX(this);
  marketLogs->effect->Close([] { Guide::did(Act::LogsClosed); }, false);
}
