// The express station: orders of neighbours in the town. One van is on its way at a time.
#include <algorithm>
#include <utility>

#include "buffs.h"
#include "buildings.h"
#include "calendar.h"
#include "core/tip.h"
#include "game/BuildingMsg.pb.h"
#include "game/Exchange.pb.h"
#include "items.h"
#include "lasting.h"
#include "orders.h"
#include "tables.h"
#include "tasks.h"

using namespace protocol;

namespace {

constexpr int station = BuildingType::kuaidizhan, aDay = 20;
constexpr int64_t nextOrder = 45'000, afterDiscard = 90'000, drive = 20'000;  // milliseconds

// An empty cost marks an order that is waiting for its successor; wait brings it into this state
// and fill out of it.
struct Order {
  std::map<int, int> cost, reward;
  int x = 0, y = 0, hero = 0;  // the customer
  int64_t next = 0;            // when another one comes; 0 for an open order
};
LASTS(Order, cost, reward, x, y, hero, next)
struct Station {
  std::vector<Order> orders;
  // The van is on its way while cdend lies in the future; nothing has to clear this afterwards.
  ExpressDestination run;
  int sent = 0;  // today
  int64_t day = 0;
};
LASTS(Station, orders, run, sent, day)

// How free a place is on the station's map, from 0 to 1. A head there takes the room of so many cells.
float roomAt(const Standing::Building& home, const Station& own, const Standing::Building& from,
             const Order& order) {
  constexpr float width = 8, height = 16;
  // Distance is taken along the two diagonals of the grid, and the greater share counts. From (10,
  // 10) to (12, 13) it is 5 / 8 in the sum and 1 / 16 in the difference, so 0.625; from 1 on, two
  // heads don't touch.
  const auto apart = [&](int x, int y) {
    return std::max(float(std::abs(home.x + home.y - x - y)) / width,
                    float(std::abs(home.x - home.y - x + y)) / height);
  };
  float least = std::min(apart(from.x, from.y), 1.f);
  // The order itself is told apart by its address, so it must be an element of own.orders. An x of
  // 0 stands for an order without a customer.
  for (const Order& other : own.orders)
    if (&other != &order && other.x) least = std::min(least, apart(other.x, other.y));
  return least;
}

using Homes = std::vector<const Standing::Building*>;

// Not too far from the station.
Homes homesAround(Player& player, const Standing::Building& from) {
  // Counted in cells along x and y separately: 24 in both directions at once is still near enough.
  // Types from 8000 on are no homes.
  constexpr int far = 24, decorations = 8000;
  Homes homes;
  for (const auto& building : player.of<Standing>().buildings) {
    const Standing::Building& one = building.second;
    const bool lived = one.state == Standing::Idle && one.type != station &&
                       one.type != BuildingType::weijiesuodikuai && one.type != BuildingType::gengdi &&
                       one.type != BuildingType::guidao && one.type < decorations;
    if (lived && std::max(std::abs(one.x - from.x), std::abs(one.y - from.y)) <= far) homes.push_back(&one);
  }
  return homes;
}

// Where no other head stands in the way. The one that newcomers are led to is the lowest, in front of
// whatever comes later.
void chooseCustomer(Player& player, const Station& own, const Standing::Building& from, Order& order,
                    bool isTaught, std::mt19937& chance) {
  Homes homes = homesAround(player, from);
  // The order then keeps 0 for x and y, and takes no room on the map.
  if (homes.empty()) return;
  const auto height = [](auto* home) { return std::pair(home->y - home->x, home->x + home->y); };
  const auto room = [&](auto* home) { return roomAt(*home, own, from, order); };
  // max returns the first of several equals, so the shuffle lets chance decide among homes with
  // the same room.
  std::ranges::shuffle(homes, chance);
  const Standing::Building& home =
      isTaught ? *std::ranges::min(homes, {}, height) : *std::ranges::max(homes, {}, room);
  order.x = home.x;
  order.y = home.y;
}

void fill(Player& player, const Station& own, const Standing::Building& from, Order& order, unsigned seed) {
  constexpr int firstHero = 101, heroes = 12;
  // The first two of a new station; newcomers are handed the goods with the lesson.
  static const std::vector<Wish> first[] = {{wishFor(1001, 4)}, {wishFor(1002, 3)}};
  // Worked out from the address, so the order has to lie in own.orders.
  const size_t place = size_t(&order - own.orders.data());
  // Must be read before the order is cleared below. A place filled for the first time has 0 in
  // next; later ones still carry the time that wait has set, and so get ordinary wishes.
  const bool isNew = !order.next && place < std::size(first);
  std::mt19937 chance{seed};
  order = {};
  for (const Wish& wish : isNew ? first[place] : wishes(player, 1 + chance() % 3, chance)) {
    order.cost[wish.item] = wish.count;
    order.reward[Bag::Coin] += wish.coins;
    order.reward[Bag::Experience] += wish.experience;
  }
  // Three orders in four show a hero, numbered 101 to 112; the rest keep 0.
  if (chance() % 4) order.hero = firstHero + int(chance() % heroes);
  chooseCustomer(player, own, from, order, isNew && place == 0, chance);
}

// None where the player has no such station.
Station* stationOf(Player& player, int building, int64_t now) {
  const Standing::Building* place = usable(player, building, station);
  if (!place) return nullptr;
  Station& own = player.of<Station>();
  if (newDay(own.day, now)) own.sent = 0;
  // Added places are empty with next at 0, so the loop below fills them at once.
  own.orders.resize(size_t(capacityOf(*place)));
  for (size_t i = 0; i < own.orders.size(); ++i)
    if (Order& order = own.orders[i]; order.cost.empty() && order.next <= now)
      fill(player, own, *place, order, unsigned(now + int64_t(i) * 7919));
  return &own;
}

Order* orderOf(Station* own, int id) {
  // Ids begin at 1. A missing station and an id out of range both give null, so callers need a
  // single test.
  return own && id >= 1 && size_t(id) <= own->orders.size() ? &own->orders[size_t(id - 1)] : nullptr;
}

void describe(int id, const Order& order, ExpressInfo& out) {
  enum State { Open = 0, Waiting = 1 };
  out.set_id(id);
  out.set_state(order.cost.empty() ? Waiting : Open);
  out.set_cd(order.next);
  out.set_buildingx(order.x);
  out.set_buildingy(order.y);
  out.set_showheromodelid(order.hero);
  listItems(order.cost, *out.mutable_cost());
  listItems(order.reward, *out.mutable_reward());
}

// Those of the privilege are used up last.
template <class Answer>
void tellRest(Player& player, const Station& own, Answer& out, int64_t now) {
  // With 10 more a day and 22 sent, 0 ordinary and 20 + 10 - 22 = 8 extra ones remain; with 5
  // sent, it is 15 and the full 10. Without the privilege, -1 is told instead of a number.
  const int more = buffOf(player, station, now, GivesMore);
  out.set_remaintimes(std::max(aDay - own.sent, 0));
  out.set_vipremaintimes(more ? std::clamp(aDay + more - own.sent, 0, more) : -1);
  if (own.run.cdend() > now) *out.mutable_destination() = own.run;
}

void list(Player& player, int building, ExpressListRes& out, int64_t now) {
  const Station* own = stationOf(player, building, now);
  if (!own) return;
  for (size_t i = 0; i < own->orders.size(); ++i) describe(int(i) + 1, own->orders[i], *out.add_infos());
  tellRest(player, *own, out, now);
}

// Leaves x and y alone, so the customer's place still counts in roomAt until fill chooses another.
void wait(Order& order, int64_t until) {
  order.cost.clear();
  order.reward.clear();
  order.hero = 0;
  order.next = until;
}

const bool lists = on<ExpressListReq>([](Player& player, const ExpressListReq& request, Reply& reply) {
  list(player, request.buildingid(), reply.send<ExpressListRes>(), reply.server.millis());
});

const bool delivers = on<ExpressGetReq>([](Player& player, const ExpressGetReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  Station* own = stationOf(player, request.buildingid(), now);
  Order* order = orderOf(own, request.expressid());
  if (!order || order->cost.empty()) return;
  if (own->run.cdend() > now) return tip(reply, Tip::delivering);
  if (own->sent >= aDay + buffOf(player, station, now, GivesMore)) return tip(reply, Tip::noDeliveries);
  // Comes after all other tests, so that a refused delivery costs nothing.
  if (!charge(player, order->cost, reply)) return;
  ++own->sent;
  own->run.set_cdstart(now);
  own->run.set_cdend(now + drive);
  own->run.set_x(order->x);
  own->run.set_y(order->y);
  // Copied because wait empties the order, while the reward is given only after the answer is
  // filled in.
  const auto reward = order->reward;
  wait(*order, now + nextOrder);
  auto& answer = reply.send<ExpressGetRes>();
  describe(request.expressid(), *order, *answer.mutable_infos());
  tellRest(player, *own, answer, now);
  give(player, reward, reply);
  show(reply, 1, reward);
  progress(player, Counted::Delivered, 0, 1, reply);
});

const bool discards = on<ExpressResetReq>([](Player& player, const ExpressResetReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  Order* order = orderOf(stationOf(player, request.buildingid(), now), request.expressid());
  if (!order || order->cost.empty()) return;
  // Throwing an order away costs 90 seconds of waiting, twice as long as after a delivery. It
  // neither counts as sent nor touches the van.
  wait(*order, now + afterDiscard);
  describe(request.expressid(), *order, *reply.send<ExpressResetRes>().mutable_infos());
});

const bool hurries = speedsUp([](Player& player, const BuildingAccelerateReq& request, Reply& reply) {
  constexpr int express = 21;
  const int64_t now = reply.server.millis();
  Order* order = orderOf(stationOf(player, request.id(), now), request.index());
  // No order of a station here: false leaves the request to other features.
  if (!order) return false;
  // With next set to now, the list below finds the wait over and fills the place, so the client
  // sees the new order straight away. Unpaid, the order goes on waiting, but the request still
  // counts as taken.
  if (payForTime(player, request, express, order->next - now, reply)) order->next = now;
  list(player, request.id(), reply.push<ExpressListRes>(), now);
  return true;
});

}  // namespace
