// What is sold for money: the goods with their limits, the orders, and the notices of the channel that an
// order has been paid. The goods themselves stand in charge.json.
#include <nlohmann/json.hpp>
#include <random>

#include "calendar.h"
#include "cards.h"
#include "core/tip.h"
#include "game/Item.pb.h"
#include "game/Pay.pb.h"
#include "items.h"
#include "lasting.h"
#include "passes.h"
#include "tables.h"
#include "videos.h"

using namespace protocol;
using nlohmann::json;

namespace {

// The values of payType in charge.json. Anything above 0 is the number of the item that the goods
// cost, which exchanges charges.
enum Kind { Video = -1, Money = 0 };

struct Bought {
  int64_t period = 0;
  // Counts only within the period above; left sets it back to 0 when another begins.
  int count = 0;
};
LASTS(Bought, period, count)
struct Purchases {
  std::map<int, Bought> bought;  // by goods
  // exchanges puts it on the list it pushes. It isn't among the fields given to LASTS.
  std::string asks;              // the tag of the window that asked last
};
LASTS(Purchases, bought)

struct Order {
  int player = 0, goods = 0;
  std::string tag, proof;  // only the channel gets the proof
  bool paid = false;
};
LASTS(Order, player, goods, tag, proof, paid)
struct Orders {
  std::map<std::string, Order> all;
};
LASTS(Orders, all)

const json& goods() {
  static const json rows = Tables::file("server/charge.json");
  return rows;
}
const json& goodsOf(int id) {
  // Stays null, which is how callers recognise an unknown id. It is static because a reference to
  // it is returned.
  static const json none;
  for (const json& row : goods())
    if (row["id"] == id) return row;
  return none;
}

// Gives what remains of the limit, and also clears the count when the day or week has changed, so
// it must run before the count is used. Goods without such a cycle have period 0 throughout, and
// their limit holds for good. With a limit of 3 and 2 bought, 1 is left.
int left(Player& player, const json& row, int64_t now) {
  enum { weekly = 3, daily = 6 };
  const int cycle = row.value("limitCycle", 0);
  const int64_t period = cycle == daily ? dayOf(now) : cycle == weekly ? weekOf(now) : 0;
  Bought& bought = player.of<Purchases>().bought[row["id"]];
  if (turnsTo(period, bought.period)) bought.count = 0;
  return row.value("limitNum", 0) - bought.count;
}

bool sells(Player& player, const json& row, int64_t now) {
  // A limit of 0 means none. That has to be tested on its own, since left would give 0 or less for
  // such goods.
  return mayHavePass(player, row["id"], now) && (row.value("limitNum", 0) == 0 || left(player, row, now) > 0);
}

// Checks nothing itself: each caller has asked sells just before, which for limited goods also
// brings the count into the current period. It counts the purchase, gives the items, and lets the
// cards and passes pick out their own ids.
void deliver(Player& player, const json& row, Reply& reply) {
  ++player.of<Purchases>().bought[row["id"]].count;
  give(player, costOf(row["reward"]), reply);
  bringCard(player, row["id"], reply);
  bringPass(player, row["id"], reply);
}

// For what the window itself says nothing of.
void present(Player& player, const json& row, Reply& reply) {
  deliver(player, row, reply);
  show(reply, 1, costOf(row["reward"]));
}

void describe(Player& player, int module, const std::string& tag, PayOrdersListRes& out, int64_t now) {
  out.set_hash(tag);
  for (const json& row : goods()) {
    if (row["moduleId"] != module) continue;
    PayOrderModelDTO& model = *out.add_ordermodels();
    model.set_data(row.dump());
    model.set_limitnumnow(left(player, row, now));
  }
}

const bool lists = on<PayOrdersListReq>([](Player& player, const PayOrdersListReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  player.of<Purchases>().asks = request.hash();
  auto& list = reply.send<PayOrdersListRes>();
  // The window asks anew when a video has been seen.
  for (const json& row : goods())
    if (row["moduleId"] == request.moduleid() && row.value("payType", 0) == Video &&
        useVideo(player, row["type"]) && sells(player, row, now))
      present(player, row, reply);
  // Comes after the loop so that the numbers left already include what a video has just brought.
  describe(player, request.moduleid(), request.hash(), list, now);
});

// Free goods need no order.
const bool opens =
    on<PayOrderTryTolvanReq>([](Player& player, const PayOrderTryTolvanReq& request, Reply& reply) {
      const json& row = goodsOf(request.payordermodelid());
      if (row.is_null() || row.value("payType", 0) != Money) return tip(reply, Tip::notSold);
      if (!sells(player, row, reply.server.millis())) return tip(reply, Tip::limitReached);
      auto& answer = reply.send<PayOrderTryTolvanRes>();
      answer.set_payordermodelid(request.payordermodelid());
      answer.set_hash(request.hash());
      // Goods without a price are delivered on the spot. No order is made, so the answer carries
      // no order number, and a new list follows with the limit as it is now.
      if (row.value("moneyYuan", 0.0) <= 0) {
        present(player, row, reply);
        return describe(player, row["moduleId"], request.hash(), reply.push<PayOrdersListRes>(),
                        reply.server.millis());
      }
      std::random_device chance;
      auto& orders = reply.server.of<Orders>().all;
      // The number of orders so far keeps two of the same millisecond apart. It works because
      // orders are not removed here, not even paid ones.
      const std::string id = "T" + std::to_string(reply.server.millis()) + std::to_string(orders.size());
      Order& order = orders[id];
      order = {player.id, request.payordermodelid(), request.hash()};
      // Joins four random numbers as text. The proof goes out as attachinfo and must come back as
      // "extra" in the channel's notice, where credits compares the two.
      for (int i = 0; i < 4; ++i) order.proof += std::to_string(chance());
      answer.set_orderplayerid(id);
      answer.set_attachinfo(order.proof);
    });

const bool tells = on<PayOrderStateReq>([](Player& player, const PayOrderStateReq& request, Reply& reply) {
  auto& answer = reply.send<PayOrderStateRes>();
  answer.set_hash(request.hash());
  auto& orders = reply.server.of<Orders>().all;
  for (const std::string& id : request.orderid()) {
    const auto order = orders.find(id);
    // Unknown orders and those of other players are left out without a word.
    if (order == orders.end() || order->second.player != player.id) continue;
    PayOrderState& state = *answer.add_orderlist();
    state.set_code(order->second.paid ? 0 : 1);
    state.set_orderplayerid(id);
    state.set_payordermodelid(order->second.goods);
  }
});

// The channel says what the player pays. It may say so twice; the player gets the goods once. For what is
// refused here it takes nothing.
const bool credits =
    Server::web("/orlith/game/pay/tolvan/pay", [](Server& server, const WebRequest& request) -> WebAnswer {
      // With exceptions turned off, a body that isn't JSON gives a discarded value, which is no
      // object and so ends in 400.
      const json notice = json::parse(request.body, nullptr, false);
      if (!notice.is_object()) return {"{}", 400};
      auto& orders = server.of<Orders>().all;
      const auto found = orders.find(notice.value("orderId", ""));
      if (found == orders.end()) return {"{}", 404};
      Order& order = found->second;
      const json& row = goodsOf(order.goods);
      // The amount is held against the price in charge.json as it is when the notice comes; the
      // order itself doesn't keep one.
      if (notice.value("extra", "") != order.proof || notice.value("amount", 0.0) != row["moneyYuan"])
        return {"{}", 403};
      Player& player = server.player(order.player);
      // Has to come before the limit is checked. For goods with a limit of 1, a repeated notice
      // would otherwise find nothing left and be refused, although the first one was accepted and
      // delivered.
      if (order.paid) return {"{}"};
      // Another order for it, opened at the same time, has been paid before.
      if (!sells(player, row, server.millis()))
        return {json{{"refused", "这件商品不能再买了，没有扣款。"}}.dump()};
      // Set only once nothing can refuse the order any more; a refused one stays unpaid, and
      // PayOrderStateReq goes on reporting code 1 for it.
      order.paid = true;
      // The channel is asking here, not the player, so there is no reply to him to write into.
      // This one only gathers what deliver and the lines below push, and the loop passes it on to
      // his game connection.
      Reply reply(server);
      deliver(player, row, reply);
      auto& entered = reply.push<PayOrderEnterRes>();
      entered.set_payordermodelid(order.goods);
      entered.set_orderplayerid(found->first);
      entered.set_hash(order.tag);
      for (const auto& message : reply.pushes) server.game().push(player, *message);
      return {"{}"};
    });

// What costs items is had at once.
const bool exchanges =
    on<ShopSwapMountBuyReq>([](Player& player, const ShopSwapMountBuyReq& request, Reply& reply) {
      const int64_t now = reply.server.millis();
      const json& row = goodsOf(request.mount());
      const int currency = row.is_null() ? 0 : row.value("payType", 0);
      // An unknown id has been turned into 0 above, so it is refused here together with goods for
      // money and for videos.
      if (currency <= 0) return tip(reply, Tip::notSold);
      if (!sells(player, row, now)) return tip(reply, Tip::limitReached);
      // The last test before delivery, so that a purchase refused for its limit costs nothing. The
      // price stands as text in charge.json. If charge fails, nothing is delivered and no answer
      // is sent from here.
      if (!charge(player, {{currency, std::atoi(row["moneyGame"].get<std::string>().c_str())}}, reply))
        return;
      auto& answer = reply.send<ShopSwapMountBuyRes>();
      answer.set_moduleid1(row["moduleId"]);
      answer.set_mount(request.mount());
      answer.set_num(1);
      deliver(player, row, reply);
      // Pushed after the delivery so that the window shows the lowered limit, under the tag it
      // last asked with.
      describe(player, row["moduleId"], player.of<Purchases>().asks, reply.push<PayOrdersListRes>(), now);
    });

}  // namespace
