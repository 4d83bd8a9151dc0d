#include "shop/PayWindow.h"

#include "core/CommonVariable.h"
#include "core/JsonHelper.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "core/tables/shop.h"
#include "core/tip.h"
#include "engine/bridge.h"
#include "engine/hotfix.h"
#include "game/Pay.pb.h"
#include "inventory/InventoryManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "startup/EventManager.h"
#include "toast/ask.h"

MEMBERS(PayWindow, BaseWindow, requestDataList, onClickCharge,
        (requestPay, void(int), void(Shared<const PayOrderTryTolvanRes>)), checkOrderState, updateOrdateState,
        updateGoodsList, orderCheckData, onDataRes)

using Message::MessageEvent;
using Tarn::CommonVariable;
using Tarn::MsgManager;

namespace {

constexpr MSG::Id heard[] = {MSG::PayOrdersListRes, MSG::PayOrderTryTolvanRes, MSG::PayOrderStateRes};
constexpr MSG::Id ofOrders[] = {MSG::PayOrderEnterRes, MSG::PayOrderStateRes};

// One box replaces another. So what comes while the player still reads waits behind it, and goes with it.
using Waiting = std::vector<std::function<void()>>;
std::weak_ptr<Waiting> unread;

void tellInTurn(const std::string& text, const std::function<void()>& then) {
  if (const auto waiting = unread.lock()) return waiting->push_back([=] { tellInTurn(text, then); });
  const auto behind = std::make_shared<Waiting>();
  unread = behind;
  tellPlayer(text, [=] {
    unread.reset();
    if (then) then();
    for (const auto& tell : *behind) tell();
  });
}

}  // namespace

void PayWindow::thank(const Action& then) {
  announce(Tip::paid, 0, then);
}

void PayWindow::announce(int tip, int goods, const Action& then) {
  const auto text = TipJsonData::getItemData(tip);
  if (!text) return;
  std::string said = text->F_des;
  if (const auto row = ChargeJsonData::getItemData(goods))
    for (const auto& [item, count] : row->Reward())
      said += str("\n", InventoryManager::getItemNameByID(item), " x", count);
  tellInTurn(said, then);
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
    if (!isMine(reply)) return;
    order.answered();
    if (!reply->orderplayerid().empty() && takesOrders()) requestPay(reply);
  } else if (msg == MSG::PayOrderStateRes) {
    const auto reply = messageEvent.as<PayOrderStateRes>();
    if (isMine(reply)) updateOrdateState(reply);
  }
}

void PayWindow::requestDataList() {
  HOTFIX(this);
  PayOrdersListReq request;
  request.set_channel(CommonVariable::channel);
  request.set_moduleid(module);
  request.set_hash(tag());
  Net::send(request);
}

// --- From the press to the money ---

void PayWindow::onClickCharge(int payId) {
  HOTFIX(this, payId);
  if (mayAsk(MSG::PayOrderTryTolvanReq)) requestPay(payId);
}

void PayWindow::requestPay(int payId) {
  HOTFIX(this, payId);
  PayOrderTryTolvanReq request;
  request.set_payordermodelid(payId);
  request.set_paytype("tolvan");
  request.set_hash(tag());
  if (order.send(request))
    OrlDebug::Log(str("===============> check model id ", payId, " ", request.paytype()));
}

void PayWindow::requestPay(Shared<const PayOrderTryTolvanRes> order) {
  HOTFIX(this, order);
  constexpr int asked = 10;
  orderCheckData[order->orderplayerid()] = asked;
  unconfirmed[order->orderplayerid()] = this;
  // The phone says nothing of how it went; the server knows. A window that has been closed hears of it, too,
  // but needn't ask.
  EventManager::addPayCallback(mine([this] {
    checkOrder.stop();
    if (active()) checkOrder = checkOrderState();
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
    Net::send(request);
    nlohmann::ordered_json open;
    for (const auto& [order, left] : orderCheckData) open[order] = left;
    OrlDebug::Log("============> on request pay callback :" + JsonHelper::ToJsonStr(open));
    co_await seconds(pause);
    for (const std::string& order : request.orderid())
      if (const auto open = orderCheckData.find(order); open != orderCheckData.end() && --open->second < 0)
        orderCheckData.erase(order);
  }
}

void PayWindow::updateOrdateState(Shared<const PayOrderStateRes> reply) {
  HOTFIX(this, reply);
  std::vector<int> paid;  // goods
  for (const PayOrderState& order : reply->orderlist()) {
    if (order.code() != 0) continue;
    orderCheckData.erase(order.orderplayerid());
    if (unconfirmed.erase(order.orderplayerid())) paid.push_back(order.payordermodelid());
  }
  if (!paid.empty()) onPaid(paid);
}

void PayWindow::onPaid(const std::vector<int>& goods) {
  for (const int one : goods) announce(Tip::paid, one);
  requestDataList();
  MusicManager::play(Sound::payDone);
}

// --- Without a window that asks ---

void PayWindow::listenForOrders() {
  MsgManager::listen(ofOrders, &hearOfOrders);
  askForOrders();
}

void PayWindow::askForOrders() {
  if (unconfirmed.empty()) return;
  PayOrderStateReq request;
  for (const auto& [order, window] : unconfirmed) request.add_orderid(order);
  Net::send(request);
}

void PayWindow::hearOfOrders(MSG msg, const MessageEvent& messageEvent) {
  const auto confirm = [](const auto& order) {
    const auto known = unconfirmed.extract(order.orderplayerid());
    if (!known) return;
    const Ref<PayWindow> window = known.mapped();
    window ? window->onPaid({order.payordermodelid()}) : announce(Tip::paid, order.payordermodelid());
  };
  if (msg == MSG::PayOrderEnterRes) return confirm(*messageEvent.as<PayOrderEnterRes>());
  const auto reply = messageEvent.as<PayOrderStateRes>();
  if (!reply->hash().empty()) return;  // a window has asked
  for (const PayOrderState& order : reply->orderlist())
    if (order.code() == 0) confirm(order);
}
