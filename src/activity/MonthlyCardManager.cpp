/*
 * Shows the monthly card's state, its daily items and its buffs, and sells the card. askAgain
 * requests the goods and then the card: the goods give updateGoodsList the price and the id that
 * tryPay needs, while MonthlyCardInfoRes goes through onDataRes to UpdateInfos, which stores the
 * expiry and fills the lists. A purchase or a collected reward leads to a new request, so the
 * card's state comes from the server. In each frame UpdateTime works on the stored endTime, isEnd
 * and runs.
 */
#include "activity/MonthlyCardManager.h"

#include <algorithm>

#include "activity/MonthlyCardItems.h"
#include "building/UBuilding.h"
#include "core/DataDicConventer.h"
#include "core/OrlDebug.h"
#include "core/tables/shop.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Buff.pb.h"
#include "game/Pay.pb.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/send.h"
#include "ui/fillCells.h"

MEMBERS(MonthlyCardManager, PayWindow, instance, InitListener, ClearListener, onClickClose,
        requestMonthlyCardInfo, requestPayState, tryPay, getDailyReward, InitUI, UpdateInfos, UpdateTime,
        bonusContent, baseBuffContent, recommendBuffContent, btnGet, btnBuy, timeNode, mainTip, dailyTip,
        timeText, buyPrice, cardGoodsId, showing, isEnd, endTime, updateGoodsList, onDataRes)
KNOWN_AS(MonthlyCardManager, updateChargeInfo, MonthlyCardManager::updateGoodsList)
KNOWN_AS(MonthlyCardManager, OnDataRes, MonthlyCardManager::onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<MonthlyCardManager> MonthlyCardManager::instance;

namespace {

constexpr MSG::Id heard[] = {MSG::MonthlyCardInfoRes, MSG::MonthlyGetRewardRes};

template <class Cell>
void fill(SceneObject& row, const std::vector<int>& ids) {
  fillCells(row, ids, [](SceneObject& cell, int id) { cell.get<Cell>()->Init(id); });
}

}  // namespace

void MonthlyCardManager::created() {
  module = CHARGE_TYPE::MONTHLYCARD;
  instance = this;
  PayWindow::created();
  InitListener();
}

void MonthlyCardManager::destroyed() {
  PayWindow::destroyed();
  ClearListener();
}

void MonthlyCardManager::InitListener() {
  HOTFIX(this);
  MsgManager::listen(heard, static_cast<PayWindow*>(this));
}

void MonthlyCardManager::ClearListener() {
  HOTFIX(this);
  MsgManager::unlisten(heard, static_cast<PayWindow*>(this));
}

// --- Opening and closing ---

bool MonthlyCardManager::opens(Ref<UBuilding>) {
  // The reset is for a window that is not showing yet. With showing set, the result is false and
  // the card on display keeps its texts and its time.
  if (!showing) InitUI();
  return !showing;
}

void MonthlyCardManager::stands() {
  showing = true;
}

void MonthlyCardManager::InitUI() {
  HOTFIX(this);
  for (const auto& row : {bonusContent, baseBuffContent, recommendBuffContent}) endCells(*row, 0);
  btnGet->setActive(false);
  btnBuy->setActive(false);
  timeNode->setActive(false);
  for (const auto& text : {mainTip, dailyTip, timeText}) text->setText("");
  isEnd = false;
  endTime = 0;
}

void MonthlyCardManager::onClickClose() {
  HOTFIX(this);
  close();
}

// --- The server ---

void MonthlyCardManager::requestMonthlyCardInfo() {
  HOTFIX();
  Net::send(MonthlyCardInfoReq());
}

// The price comes first: the button that names it appears with the card.
void MonthlyCardManager::askAgain() {
  requestPayState();
  requestMonthlyCardInfo();
}

void MonthlyCardManager::requestPayState() {
  HOTFIX(this);
  requestDataList();
}

void MonthlyCardManager::tryPay() {
  HOTFIX(this);
  requestPay(cardGoodsId);
}

void MonthlyCardManager::getDailyReward() {
  HOTFIX(this);
  gift.send(MonthlyGetRewardReq(), {MSG::MonthlyGetRewardRes});
}

void MonthlyCardManager::updateGoodsList(Shared<const PayOrdersListRes> reply) {
  HOTFIX(this, reply);
  constexpr int card = 6;
  // Goods of other modules or types are passed over. If several rows match, the last one sets both
  // the price and the id, so the two stay a pair.
  for (const PayOrderModelDTO& model : reply->ordermodels()) {
    const auto row = DataDicConventer::convertData<ChargeJsonData>(model.data());
    if (!row || row->moduleId != module) continue;
    row->init();
    if (row->type != card) continue;
    buyPrice->setText(row->moneyGame);
    cardGoodsId = row->id;
  }
}

void MonthlyCardManager::onPaid(const std::vector<int>& goods) {
  // Payments for other goods change nothing here. For the card the buy button goes at once, before
  // the server's new state arrives and showState decides about it again.
  if (std::ranges::find(goods, cardGoodsId) == goods.end()) return;
  btnBuy->setActive(false);
  thank();
  requestMonthlyCardInfo();
}

void MonthlyCardManager::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  if (msg == MSG::MonthlyCardInfoRes) {
    const auto card = messageEvent.as<MonthlyCardInfoRes>();
    UpdateInfos(card);
  } else if (msg == MSG::MonthlyGetRewardRes) {
    // The content of this reply is not read; the list requested here brings the new state of the
    // daily items.
    requestMonthlyCardInfo();
  } else {
    PayWindow::onDataRes(msg, messageEvent);
  }
}

// --- The card ---

void MonthlyCardManager::UpdateInfos(Shared<const MonthlyCardInfoRes> reply) {
  HOTFIX(this, reply);
  enum { recommended = 1, granted = 3 };
  if (!object().active()) return;
  endTime = reply->expire();
  // Sets isEnd and runs, which UpdateTime reads at the end of this method together with the new
  // endTime.
  showState(*reply);
  std::vector<int> buffs, best;
  for (const auto& [id, row] : MonthlyCardJsonData::dataDic) {
    if (row->F_group == recommended) best.push_back(id);
    // A buff of this group is listed if the server names its F_buff_id; the recommended rows above
    // need no such match.
    if (row->F_group == granted && std::ranges::count(reply->buffids(), row->F_buff_id)) buffs.push_back(id);
  }
  OrlDebug::Log(str("=========> check buffList:", buffs.size(), " ", best.size()));
  fill<MCBuffItem>(*baseBuffContent, buffs);
  fill<MCRBuffItem>(*recommendBuffContent, best);
  fillCells(*bonusContent, reply->items(), [](SceneObject& cell, const auto& gift) {
    cell.get<MCBonusItem>()->Init(gift.itemid(), gift.num());
  });
  UpdateTime();
}

void MonthlyCardManager::showState(const MonthlyCardInfoRes& card) {
  enum { none, running, over };
  // A state outside 0 to 2 leaves the buttons, the texts, isEnd and runs as they were.
  if (card.state() < none || card.state() > over) return;
  const bool waits = card.state() == running &&
                     std::ranges::any_of(card.items(), [](const auto& item) { return item.state() == 0; });
  isEnd = card.state() == over;
  runs = card.state() == running;
  btnBuy->setActive(card.state() == none);
  btnGet->setActive(waits);
  mainTip->setText(card.state() == none ? "购买月卡" : "每日福利");
  dailyTip->setText(card.state() == none ? "每日可领取" : isEnd ? "已过期" : waits ? "" : "已领取");
  dailyTip->object().setActive(true);
}

void MonthlyCardManager::UpdateTime() {
  HOTFIX(this);
  // endTime is in milliseconds, now() in seconds: with endTime 90500 and now 30, 60 seconds are
  // left.
  const int64_t left = endTime / 1000 - Net::Connection::now();
  if (left < 1 && isEnd) dailyTip->setText("已过期");
  timeText->setText(timeLeft(left));
  timeNode->setActive(left >= 1);
  constexpr int64_t late = -1;  // the server's clock may be a little behind
  // Clearing runs makes this one request and not one in each frame. showState sets it again if the
  // server still calls the card running, and then another request may follow.
  if (left < late && std::exchange(runs, false)) requestMonthlyCardInfo();
}

std::string MonthlyCardManager::timeLeft(int64_t seconds) {
  constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
  if (seconds < 1) return "";
  std::string text;
  int parts = 0;
  const auto add = [&](int64_t count, const char* unit) {
    if (count > 0) text += str(count, unit);
    return count > 0;
  };
  // Days and hours count as parts, and with both present the rest is dropped: 93784 seconds give 1
  // day and 2 hours. With one or none, minutes and seconds follow: 3784 seconds give 1 hour, 3
  // minutes and 4 seconds. Units of zero are left out.
  parts += add(seconds / day, " 天");
  parts += add(seconds % day / hour, "小时");
  if (parts > 1) return text;
  add(seconds % hour / minute, "分钟");
  add(seconds % minute, "秒");
  return text;
}
