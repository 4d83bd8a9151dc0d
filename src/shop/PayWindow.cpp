#include "shop/PayWindow.h"

#include "core/CommonVariable.h"
#include "core/JsonHelper.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "core/tables/shop.h"
#include "engine/bridge.h"
#include "engine/hotfix.h"
#include "engine/time.h"
#include "game/Pay.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "startup/EventManager.h"
#include "toast/ask.h"

MEMBERS(PayWindow, BaseWindow, requestDataList, onClickCharge,
        (requestPay, void(int), void(std::shared_ptr<const PayOrderTryTolvanRes>)), checkOrderState,
        updateOrdateState, updateGoodsList, orderCheckData, onDataRes)

using Message::MessageEvent;
using Tarn::CommonVariable;
using Tarn::MsgManager;

namespace {

constexpr MSG::Id heard[] = {MSG::PayOrdersListRes, MSG::PayOrderTryTolvanRes, MSG::PayOrderStateRes,
                             MSG::PayOrderEnterRes, MSG::TipRes};

}  // namespace

void PayWindow::thank(Action then) {
  if (const auto tip = TipJsonData::getItemData(Tip::paid)) tellPlayer(tip->F_des, std::move(then));
}

void PayWindow::created() {
  MsgManager::listen(heard, this);
}

void PayWindow::destroyed() {
  MsgManager::unlisten(heard, this);
}

std::string PayWindow::tag() const {
  return std::to_string(object().number());
}

void PayWindow::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  const auto isMine = [this](const auto& reply) { return reply->hash() == tag(); };
  if (msg == MSG::PayOrdersListRes) {
    const auto reply = messageEvent.as<PayOrdersListRes>();
    if (isMine(reply)) updateGoodsList(reply);
  } else if (msg == MSG::PayOrderTryTolvanRes) {
    const auto reply = messageEvent.as<PayOrderTryTolvanRes>();
    if (isMine(reply)) awaited = 0;
    if (isMine(reply) && !reply->orderplayerid().empty()) requestPay(reply);
  } else if (msg == MSG::PayOrderStateRes) {
    const auto reply = messageEvent.as<PayOrderStateRes>();
    if (isMine(reply)) updateOrdateState(reply);
  } else if (msg == MSG::PayOrderEnterRes) {
    const auto reply = messageEvent.as<PayOrderEnterRes>();
    if (isMine(reply)) onEntered(reply->payordermodelid());
  } else if (msg == MSG::TipRes) {
    awaited = 0;  // it may say why there is no order
  }
}

void PayWindow::requestDataList() {
  HOTFIX(this);
  PayOrdersListReq request;
  request.set_channel(CommonVariable::channel);
  request.set_moduleid(module);
  request.set_hash(tag());
  Net::send(MSG::PayOrdersListReq, request);
}

// --- From the press to the money ---

void PayWindow::onClickCharge(int payId) {
  HOTFIX(this, payId);
  if (mayAsk(MSG::PayOrderTryTolvanReq)) requestPay(payId);
}

// On a slow line the player may press again; each order would be paid.
void PayWindow::requestPay(int payId) {
  HOTFIX(this, payId);
  constexpr double patience = 10;
  if (Time::realNow < awaited) return;
  awaited = Time::realNow + patience;
  PayOrderTryTolvanReq request;
  request.set_payordermodelid(payId);
  request.set_paytype("tolvan");
  request.set_hash(tag());
  OrlDebug::Log(str("===============> check model id ", payId, " ", request.paytype()));
  Net::send(MSG::PayOrderTryTolvanReq, request);
}

void PayWindow::requestPay(std::shared_ptr<const PayOrderTryTolvanRes> order) {
  HOTFIX(this, order);
  constexpr int asked = 10;
  orderCheckData[order->orderplayerid()] = asked;
  // The phone says nothing of how it went; the server knows.
  EventManager::addPayCallback(mine([this] {
    checkOrder.stop();
    checkOrder = checkOrderState();
  }));
  const auto goods = ChargeJsonData::getItemData(order->payordermodelid());
  if (!goods) return;
  Phone::current().call("com.Orlith.Velmora.brakmoor.OrlAndroidFrame", "requestPay",
                        {JsonHelper::ToJsonStr({{"name", std::string(goods->name)},
                                                {"amount", goods->moneyYuan},
                                                {"gameName", "雾岭传说"},
                                                {"backUrl", CommonVariable::payBackUrl},
                                                {"orderId", order->orderplayerid()},
                                                {"extra", order->attachinfo()}})});
}

Routine PayWindow::checkOrderState() {
  HOTFIX_ROUTINE(this);
  constexpr float pause = 2;
  while (!orderCheckData.empty()) {
    PayOrderStateReq request;
    request.set_hash(tag());
    for (const auto& [order, left] : orderCheckData) request.add_orderid(order);
    Net::send(MSG::PayOrderStateReq, request);
    nlohmann::ordered_json open;
    for (const auto& [order, left] : orderCheckData) open[order] = left;
    OrlDebug::Log("============> on request pay callback :" + JsonHelper::ToJsonStr(open));
    co_await seconds(pause);
    for (const std::string& order : request.orderid())
      if (const auto open = orderCheckData.find(order); open != orderCheckData.end() && --open->second < 0)
        orderCheckData.erase(order);
  }
}

void PayWindow::updateOrdateState(std::shared_ptr<const PayOrderStateRes> reply) {
  HOTFIX(this, reply);
  std::vector<int> paid;  // goods
  for (const PayOrderState& order : reply->orderlist()) {
    if (order.code() != 0) continue;
    orderCheckData.erase(order.orderplayerid());
    paid.push_back(order.payordermodelid());
  }
  if (!paid.empty()) onPaid(paid);
}

void PayWindow::onPaid(const std::vector<int>& /*goods*/) {
  thank();
  requestDataList();
}

void PayWindow::onEntered(int goods) {
  thank();
  const auto row = ChargeJsonData::getItemData(goods);
  if (row && row->limitNum > 0) requestDataList();
  MusicManager::play(Sound::payDone);
}
