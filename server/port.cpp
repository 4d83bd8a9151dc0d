// The port: orders of several crates each. A full ship sails, and the next order comes after a while.
#include <utility>

#include "buffs.h"
#include "calendar.h"
#include "game/Exchange.pb.h"
#include "items.h"
#include "lasting.h"
#include "orders.h"
#include "ranks.h"
#include "scores.h"
#include "tables.h"
#include "tasks.h"

using namespace protocol;

namespace {

constexpr int port = BuildingType::gangkou, module = 34, freeRefreshes = 3, festival = 1, ranking = 2,
              pointsForAnOrder = 10;
constexpr int64_t sails = 60'000;  // milliseconds
constexpr size_t crates = 3;

// A full crate has been paid for, with its goods or with an item that stands for them.
struct Crate {
  Wish wish;
  bool full = false;
};
LASTS(Crate, wish, full)
struct Order {
  // Being empty is what marks the ship as away; there is no separate state.
  std::vector<Crate> crates;  // none while the ship is away
  int64_t next = 0;           // when it is back
};
LASTS(Order, crates, next)
struct Port {
  std::vector<Order> orders;
  int refreshes = 0;  // today
  int64_t day = 0;
};
LASTS(Port, orders, refreshes, day)

void load(Player& player, Order& order, unsigned seed) {
  std::mt19937 chance{seed};
  // Clears the return time as well, so a loaded order has 0 there and all its crates are open.
  order = {};
  for (const Wish& wish : wishes(player, crates, chance)) order.crates.push_back({wish});
}

// None where the player has no port.
Port* portOf(Player& player, int building, int64_t now) {
  const Standing::Building* place = usable(player, building, port);
  if (!place) return nullptr;
  Port& own = player.of<Port>();
  if (newDay(own.day, now)) own.refreshes = 0;
  // Orders added by a larger capacity start without crates and with a return time of 0, so the
  // loop below loads them at once. Resizing can move the orders: pointers to them from before this
  // call must not be used after it.
  own.orders.resize(size_t(capacityOf(*place)));
  // No timer brings the ships back. Each request loads those that are due, and the factor keeps
  // the seeds of orders loaded in the same millisecond apart.
  for (size_t i = 0; i < own.orders.size(); ++i)
    if (own.orders[i].crates.empty() && own.orders[i].next <= now)
      load(player, own.orders[i], unsigned(now + int64_t(i) * 7919));
  return &own;
}

// The buff counts in parts of 10000: 200 coins with a buff of 1500 make 230. It is looked up at
// each call, so what counts is the buff at the time of sailing.
int coinsFor(Player& player, const Wish& wish, int64_t now) {
  return wish.coins + wish.coins * buffOf(player, port, now, PaysMore) / 10000;
}

// The id counts from 1 and is not checked here. Callers have to go through portOf() first, and
// through orderOf() for an id from the client.
void describe(Player& player, int id, PortInfo& out, int64_t now) {
  enum State { Open = 1, Away = 2 };
  const Order& order = player.of<Port>().orders[size_t(id - 1)];
  out.set_id(id);
  out.set_state(order.crates.empty() ? Away : Open);
  out.set_cd(order.next);
  for (const Crate& crate : order.crates) {
    PortItem& item = *out.add_items();
    item.set_itemid(crate.wish.item);
    item.set_num(crate.wish.count);
    item.set_isfull(crate.full);
    listItems({{Bag::Coin, coinsFor(player, crate.wish, now)}, {Bag::Experience, crate.wish.experience}},
              *item.mutable_reward());
  }
}

// Accepts a null port, so that it can be wrapped around portOf() directly, and gives null for an
// id out of range.
Order* orderOf(Port* port, int id) {
  return port && id >= 1 && size_t(id) <= port->orders.size() ? &port->orders[size_t(id - 1)] : nullptr;
}

const bool lists = on<PortListReq>([](Player& player, const PortListReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  // Sent before the port is looked up: without one the client still gets an answer, with an empty
  // list.
  auto& answer = reply.send<PortListRes>();
  const Port* port = portOf(player, request.buildingid(), now);
  if (!port) return;
  for (size_t i = 1; i <= port->orders.size(); ++i) describe(player, int(i), *answer.add_infos(), now);
  answer.set_refreshnum(port->refreshes);
});

// A crate brings its experience at once, and its money when the ship sails.
const bool fills = on<PortGetReq>([](Player& player, const PortGetReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  Order* order = orderOf(portOf(player, request.buildingid(), now), request.portid());
  // An index of 0 wraps around to the largest size_t, so the comparison below refuses it too.
  const size_t place = size_t(request.index()) - 1;
  if (!order || place >= order->crates.size() || order->crates[place].full) return;
  Crate& crate = order->crates[place];
  std::map<int, int> price{{crate.wish.item, crate.wish.count}};
  // Another item can stand for the whole crate: one piece of it, whatever the count. The table has
  // to name it for this type of building.
  if (const int stands = request.repayoption()) {
    const auto& rows = Tables::rows("t_item_time_repay");
    const bool known = std::ranges::any_of(rows, [&](const auto& row) {
      return row["item_id"] == stands && row["building_id"] == std::to_string(::port);
    });
    if (!known) return;
    price = {{stands, 1}};
  }
  if (!charge(player, price, reply)) return;
  // Set before the order is described, so that the client sees the crate full.
  crate.full = true;
  describe(player, request.portid(), *reply.send<PortUpdataRes>().mutable_infos(), now);
  give(player, {{Bag::Experience, crate.wish.experience}}, reply);
});

// What is still missing is loaded from the warehouse.
const bool sends = on<PortSendReq>([](Player& player, const PortSendReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  Order* order = orderOf(portOf(player, request.buildingid(), now), request.portid());
  if (!order || order->crates.empty()) return;
  // Coins are summed for all crates, but experience just for those not yet full, as the full ones
  // gave theirs when they were filled. With 100, 120 and 80 coins, 5 experience each, no buff and
  // one crate full, the ship brings 300 coins and 10 experience.
  std::map<int, int> missing, reward;
  for (const Crate& crate : order->crates) {
    reward[Bag::Coin] += coinsFor(player, crate.wish, now);
    if (crate.full) continue;
    missing[crate.wish.item] += crate.wish.count;
    reward[Bag::Experience] += crate.wish.experience;
  }
  if (!charge(player, missing, reply)) return;
  *order = {{}, now + sails};
  // The crates are gone by now, so this reports the ship as away. The reward had to be added up
  // before.
  describe(player, request.portid(), *reply.send<PortUpdataRes>().mutable_infos(), now);
  give(player, reward, reply);
  addScore(player, festival, pointsForAnOrder, reply);
  addToRanking(player, ranking, pointsForAnOrder, reply.server);
  progress(player, Counted::Shipped, 0, 1, reply);
});

// From the fourth one of a day on it has a price, which stays at the table's last one.
std::map<int, int> priceOfRefresh(int number) {
  // The last row that fits wins, so the rows have to be in ascending order of F_num.
  std::string price;
  for (const auto& row : Tables::rows("t_refresh_num"))
    if (row["F_type"] == module && row["F_num"] <= number) price = row["F_cost"];
  return number > freeRefreshes ? costOf(price) : std::map<int, int>{};
}

const bool swaps = on<PortResetReq>([](Player& player, const PortResetReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  Port* port = portOf(player, request.buildingid(), now);
  Order* order = orderOf(port, request.portid());
  if (!order || order->crates.empty()) return;
  // The price is that of the refresh about to happen. It is counted after the payment, so a failed
  // one uses up none of the free ones.
  if (!charge(player, priceOfRefresh(port->refreshes + 1), reply)) return;
  ++port->refreshes;
  // Replaces the whole order, crates already full included.
  load(player, *order, unsigned(now));
  auto& answer = reply.send<PortResetRes>();
  describe(player, request.portid(), *answer.mutable_info(), now);
  answer.set_refreshnum(port->refreshes);
});

}  // namespace
