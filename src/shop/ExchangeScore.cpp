#include "shop/ExchangeScore.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/LoadExcelData.h"
#include "core/Loom.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/parse.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/inputField.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/Market.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "shop/ExchangeGoodsManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/EffectsManager.h"
#include "ui/ExtendButton.h"

MEMBERS(ExchangeScore, ServerView, mallScore, exchangeNum, totalNum, initListener, clearListener, clear, Open,
        Close, RequestMallScoreBaseShowReq, Init, maxNum, updateSellNum, onEditChange, OnClickSellScore,
        RequestExchangeScore, effect, exNum, month, ratio, gameText, ScoreText, btnAdd, btnDec, btnSell,
        btnMax, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;
using Tarn::UserData;

void ExchangeScore::created() {
  initListener();
}

void ExchangeScore::destroyed() {
  clearListener();
}

void ExchangeScore::initListener() {
  HOTFIX();
  MsgManager::listen({MSG::MallScoreBaseShowRes, MSG::MallScoreConvertRes}, &onDataRes);
}

void ExchangeScore::clearListener() {
  HOTFIX();
  MsgManager::unlisten({MSG::MallScoreBaseShowRes, MSG::MallScoreConvertRes}, &onDataRes);
}

void ExchangeScore::clear() {
  HOTFIX();
  mallScore = 0;
}

void ExchangeScore::Open() {
  HOTFIX(this);
  totalNum = 0;
  effect->Open(nullptr, false, mine([this] {
                 askAgain();
                 Guide::did(Act::ScoreOpened);
               }));
}

void ExchangeScore::Close() {
  HOTFIX(this);
  effect->Close([] { Guide::did(Act::ScoreClosed); }, false);
}

// --- The server ---

void ExchangeScore::RequestMallScoreBaseShowReq() {
  HOTFIX(this);
  if (mayAsk(MSG::MallScoreBaseShowReq)) Net::send(MallScoreBaseShowReq());
}

void ExchangeScore::RequestExchangeScore() {
  HOTFIX(this);
  if (!mayAsk(MSG::MallScoreConvertReq)) return;
  MallScoreConvertReq request;
  request.set_mallscore(exchangeNum);
  convert.send(request, {MSG::MallScoreBaseShowRes});  // until it tells what is left
}

void ExchangeScore::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  const auto onPanel = [](auto step) {
    Loom::QueueOnMainThread([step] {
      if (ExchangeGoodsManager::instance) step(*ExchangeGoodsManager::instance->scoreNode);
    });
  };
  if (msg == MSG::MallScoreBaseShowRes) {
    const auto reply = messageEvent.as<MallScoreBaseShowRes>();
    onPanel([reply](ExchangeScore& panel) { panel.Init(reply); });
  } else if (msg == MSG::MallScoreConvertRes) {
    onPanel([](ExchangeScore& panel) {
      LoadExcelData::RemoveLockMessageDic(MSG::MallScoreBaseShowReq);
      panel.RequestMallScoreBaseShowReq();
      ToastManager::tip(Tip::exchanged);
    });
  }
}

void ExchangeScore::Init(Shared<const MallScoreBaseShowRes> res) {
  HOTFIX(this, res);
  mallScore = res->mallscore();
  ScoreText->setText(str(mallScore));
  gameText->setText(digits(res->itemnum()));
  month->setText(str("本月可兑换：", res->limituse(), "/", res->limitall()));
  ratio->setText(str(res->sellitemscore(), " 玉晶石=", res->getmallscore(), " 云积分"));
  if (ExchangeGoodsManager::instance) ExchangeGoodsManager::instance->shopCoinNum->setText(str(mallScore));
  const float most = float(res->itemnum()) / float(res->sellitemscore()) * float(res->getmallscore());
  const int before = totalNum;
  const bool all = exchangeNum >= before;
  totalNum = res->sellitemscore() > 0 ? int(std::clamp(std::floor(most), 0.0f, 2e9f)) : 0;
  if (totalNum != before) meansAnew(btnSell->object());  // whoever taps on means the exchange before
  all ? maxNum() : onEditChange();                       // a part that the player has chosen stays
}

// --- The amount ---

void ExchangeScore::maxNum() {
  HOTFIX(this);
  exchangeNum = totalNum;
  updateSellNum(0);
}

void ExchangeScore::updateSellNum(int delta) {
  HOTFIX(this, delta);
  exchangeNum = int(std::clamp<int64_t>(int64_t(exchangeNum) + delta, 0, totalNum));
  btnSell->interactable = btnDec->interactable = exchangeNum >= 1;
  btnAdd->interactable = btnMax->interactable = exchangeNum < totalNum;
  exNum->setText(str(exchangeNum));
}

// A text that is no number changes no amount. Nothing is exchanged until the player sees it again.
void ExchangeScore::onEditChange() {
  HOTFIX(this);
  const std::string text = trimmed(exNum->text());
  btnSell->interactable = bool(wholeNumber(text));
  btnMax->interactable = true;
  if (!btnSell->interactable) return;
  std::string number = text;
  std::erase_if(number, [](char letter) { return letter < '0' || letter > '9'; });
  exchangeNum = wholeNumber(number).value_or(std::numeric_limits<int>::max());
  updateSellNum(0);
}

void ExchangeScore::OnClickSellScore() {
  HOTFIX(this);
  if (!UserData::WxUnionId.empty() && UserData::MiniShopTag) return RequestExchangeScore();
  if (ExchangeGoodsManager::instance) ExchangeGoodsManager::instance->callToMiniprogramAuth();
}
