#include "market/MarketSceneUI.h"

#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/OrlDebug.h"
#include "core/timeText.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Market.pb.h"
#include "main/MainButtonUi.h"
#include "market/MarketBuildMenu.h"
#include "market/MarketFurniturePopInfo.h"
#include "market/MarketJarManager.h"
#include "market/MarketLogsManager.h"
#include "market/MarketScene.h"
#include "market/amounts.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/send.h"
#include "task/Guide.h"
#include "ui/EffectsManager.h"
#include "ui/Help.h"

MEMBERS(MarketSceneUI, ServerView, instance, ShouYinTaiGetNum, refreshTime, marketLogs, marketJar, buildMenu,
        popInfo, menuNode, GemText, timeText, InitListener, ClearListener, InitUI, OpenMarketJar, OpenPopInfo,
        ClosePopInfo, OpenMarketLogs, CloseMarketLogs, OpenBuildMenu, OnCloseBuildMenu, OnClickUseScore,
        OnClickOpenMonthlyCard, HelpShuoMing, UpdateGetVideoButton, UpDateActivityTime, UpdateLimitTime,
        onDataRes)

using Message::MessageEvent;
using Tarn::CommonVariable;
using Tarn::MsgManager;

Ref<MarketSceneUI> MarketSceneUI::instance;

namespace {

constexpr MSG::Id heard[] = {MSG::MarketSellRecordRes, MSG::MarketScoreRes,    MSG::MallScoreBaseShowRes,
                             MSG::MarketMainShowRes,   MSG::MarketGetScoreRes, MSG::MarketFurnitureCreateRes};

}  // namespace

void MarketSceneUI::created() {
  instance = this;
  InitListener();
}

void MarketSceneUI::destroyed() {
  ClearListener();
}

void MarketSceneUI::frame(float) {
  UpdateLimitTime();
}

void MarketSceneUI::InitUI() {
  HOTFIX(this);
  for (SceneObject* panel :
       {&marketJar->object(), &marketLogs->object(), &buildMenu->object(), &popInfo->object()})
    panel->setActive(false);
  menuNode->setActive(true);
  askAgain();
}

void MarketSceneUI::askAgain() {
  Net::send(MarketScoreReq());
}

// --- The server ---

void MarketSceneUI::InitListener() {
  HOTFIX(this);
  MsgManager::listen(heard, this);
}

void MarketSceneUI::ClearListener() {
  HOTFIX(this);
  MsgManager::unlisten(heard, this);
}

void MarketSceneUI::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  const auto then = [this](auto action) { Loom::QueueOnMainThread(mine(std::move(action))); };
  switch (msg) {
    case MSG::MarketSellRecordRes:
      return Loom::QueueOnMainThread(
          mine([this, res = messageEvent.as<MarketSellRecordRes>()] { marketLogs->init(res); }));
    case MSG::MarketMainShowRes: {
      const auto res = messageEvent.as<MarketMainShowRes>();
      return then([=, this] { marketJar->Init({res, &res->scoreres()}); });
    }
    case MSG::MarketScoreRes: {
      const auto res = messageEvent.as<MarketScoreRes>();
      return then([=, this] {
        showScore(*res);
        marketJar->Init(res);
      });
    }
    case MSG::MarketGetScoreRes:
      return then([this] { marketJar->RequestMallScoreBaseShowReq(); });
    case MSG::MallScoreBaseShowRes: {
      const auto res = messageEvent.as<MallScoreBaseShowRes>();
      return then([=, this] { UpDateActivityTime(res); });
    }
    case MSG::MarketFurnitureCreateRes: {
      const auto res = messageEvent.as<MarketFurnitureCreateRes>();
      return then([=, this] {
        if (!MarketScene::instance) return;
        MarketScene::instance->InitFurniture({res, &res->info()});
        MarketScene::instance->SortAllObjects();
        if (buildMenu->object().active()) buildMenu->Hide();
        Guide::did(Act::FurnitureBuilt);
      });
    }
  }
}

void MarketSceneUI::showScore(const MarketScoreRes& res) {
  const double score = res.scorenum();
  GemText->setText(score > 0 && score < 1 ? hundredthsText(score) : str(int64_t(score)));
  ShouYinTaiGetNum = res.reward().empty() ? 0 : float(res.reward(0).num());
}

void MarketSceneUI::UpDateActivityTime(Shared<const MallScoreBaseShowRes> res) {
  HOTFIX(this, res);
  refreshTime = res->scorerefreshtime();
  OrlDebug::Log(str("the market's score counts until ", refreshTime));
  UpdateLimitTime();
}

void MarketSceneUI::UpdateLimitTime() {
  HOTFIX(this);
  const int64_t left = refreshTime / 1000 - Net::Connection::now();
  timeText->setText(left >= 1 ? largestPart(left) : "---");
}

// --- The panels ---

void MarketSceneUI::OpenMarketJar() {
  HOTFIX(this);
  marketJar->Show();
}

void MarketSceneUI::OpenPopInfo(Ref<MarketFurniture> furniture) {
  HOTFIX(this, furniture);
  popInfo->Show(furniture);
}

void MarketSceneUI::ClosePopInfo() {
  HOTFIX(this);
  if (popInfo->object().active()) popInfo->Close();
}

void MarketSceneUI::OpenMarketLogs() {
  HOTFIX(this);
  menuNode->setActive(false);
  marketLogs->Open();
}

void MarketSceneUI::CloseMarketLogs() {
  HOTFIX(this);
  marketLogs->effect->Close(mine([this] {
                              Guide::did(Act::LogsClosed);
                              menuNode->setActive(true);
                            }),
                            false);
}

void MarketSceneUI::OpenBuildMenu() {
  HOTFIX(this);
  menuNode->setActive(false);
  buildMenu->Show();
}

void MarketSceneUI::OnCloseBuildMenu() {
  HOTFIX(this);
  menuNode->setActive(true);
}

void MarketSceneUI::OnClickUseScore() {
  HOTFIX(this);
  Guide::asked(Act::ScoreUsed);
  if (MainButtonUi::_instance) MainButtonUi::_instance->openExchangeWnd();
}

void MarketSceneUI::OnClickOpenMonthlyCard() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->OpenMonthlyCard();
}

void MarketSceneUI::HelpShuoMing() {
  HOTFIX(this);
  using TipType = CommonVariable::TipType;
  showHelp(CommonVariable::channel == "tolvan" ? TipType::helpMarketScore : TipType::helpMarketGold);
}

void MarketSceneUI::UpdateGetVideoButton(int num) {
  HOTFIX(this, num);
  marketJar->UpdateGetVideoButton(num);
}
