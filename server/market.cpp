// The farm market: what its counters sell, who buys, and what becomes of the income.
#include "market.h"

#include <algorithm>
#include <chrono>
#include <deque>

#include "buffs.h"
#include "building/BuildingType.h"
#include "calendar.h"
#include "core/chance.h"
#include "core/tip.h"
#include "game/Item.pb.h"
#include "game/Market.pb.h"
#include "goodsPrices.h"
#include "items.h"
#include "lasting.h"
#include "player.h"
#include "tables.h"
#include "tasks.h"
#include "videos.h"

using namespace protocol;
using nlohmann::json;

LASTS(Counter, item, num, max, next)

namespace {

constexpr int jade = 13, points = 10001;  // the last two are items
constexpr int64_t usualWait = 20'000;     // ms
constexpr size_t remembered = 50;         // sales

struct Market {
  std::map<int, Counter> counters;
  GoodsSold sold;
  std::deque<MarketSellItem> sales;  // the latest one first
  int saleCount = 0;
  double saleSum = 0;

  double jade = 0, waiting = 0;  // collected, and still in the cash register
  int64_t day = 0;
  double earnedToday = 0;
  int moreToday = 0, moreRoom = 0;  // by cards, and by videos
  int month = 0, converted = 0;     // points of this month, which ends ahead of that day

  Market() {
    constexpr int sells = 2;  // container_group_type
    for (const json& row : Tables::rows("t_market_container"))
      if (row.value("initial", 0) && row.value("container_group_type", 0) == sells) counters[row["id"]];
  }
};
LASTS(Market, counters, sold, sales, saleCount, saleSum, jade, waiting, day, earnedToday, moreToday, moreRoom,
      month, converted)

int dailyLimit(Player& player) {
  return 500 + 50 * player.of<Profile>().level + player.of<Market>().moreToday;
}
int registerRoom(Player& player) {
  return 200 + 20 * player.of<Profile>().level;
}

// What counts for one day only begins anew.
void startDay(Market& market, int64_t time) {
  if (newDay(market.day, time)) market.earnedToday = market.moreToday = market.moreRoom = 0;
}

// --- Customers ---

// The dearer, the fewer.
int64_t nextCustomer(const Market& market, int item, int64_t time) {
  const double dear = priceOf(market.sold, item, time) / usualPrice(item);
  return time + int64_t(double(usualWait) * dear * dear);
}

void serve(Player& player, Counter& counter, Reply& reply) {
  Market& market = player.of<Market>();
  const int64_t time = counter.next;
  startDay(market, time);
  const double more = 1 + buffOf(player, BuildingType::nongmaoshichang, time, PaysMore) / 1e4;
  const double price = hundredths(priceOf(market.sold, counter.item, time) * more);
  const double allowed = dailyLimit(player) - market.earnedToday;
  const double room = registerRoom(player) + market.moreRoom - market.waiting;
  const int bought = std::min({chance(1, 3), counter.num, int(std::min(allowed, room) / price)});
  if (bought < 1) {  // nobody comes until tomorrow, or until there is room for the money
    counter.next = allowed < price ? endOfDay(time) : reply.server.millis() + usualWait;
    return;
  }
  const int item = counter.item;
  const double paid = hundredths(price * bought);
  market.waiting = hundredths(market.waiting + paid);
  market.earnedToday = hundredths(market.earnedToday + paid);
  market.saleSum = hundredths(market.saleSum + paid);
  ++market.saleCount;
  MarketSellItem& sale = market.sales.emplace_front();
  sale.set_sellitemid(item);
  sale.set_sellitemnum(bought);
  sale.set_sellitemscore(paid);
  sale.set_selldate(int(time / 1000));
  if (market.sales.size() > remembered) market.sales.pop_back();
  noteSale(market.sold, item, time, bought);
  counter.num -= bought;
  counter.next = nextCustomer(market, item, time);
  if (!counter.num) counter = {};
  progress(player, Counted::Sold, item, bought, reply);
}

// --- What is on sale ---

int groupOf(int container) {
  const json& row = Tables::row("t_market_container", container);
  return row.is_null() ? 0 : row.value("container_group", 0);
}

// Without a container, the one that sells the item already, or else an empty one of its group.
std::pair<int, Counter*> counterFor(Player& player, int container, int item, Reply& reply) {
  auto& counters = serveCustomers(player, reply);
  std::pair<int, Counter*> found;
  for (auto& [id, counter] : counters) {
    if (container ? id != container : groupOf(id) != goodsGroup(item)) continue;
    if (container || counter.item == item) return {id, &counter};
    if (!found.second && !counter.item) found = {id, &counter};
  }
  return found;
}

int capacityOf(int container) {
  return Tables::row("t_market_container", container).value("capacity", 0);
}

void describe(const Market& market, int group, int64_t now, MarketGroup& out) {
  out.set_groupid(group);
  for (const json& row : Tables::rows("t_market_container"))
    if (row["container_group"] == group) out.set_groupname(row["container_group_name"]);
  for (const int item : goodsOf(group)) {
    out.add_itemid(item);
    out.add_pricechange(priceOf(market.sold, item, now) - usualPrice(item));
  }
}

const bool listsGroup =
    on<MarketGroupLineReq>([](Player& player, const MarketGroupLineReq& request, Reply& reply) {
      serveCustomers(player, reply);
      if (goodsOf(request.groupid()).empty()) return;
      describe(player.of<Market>(), request.groupid(), reply.server.millis(),
               *reply.send<MarketGroupLineRes>().mutable_group());
    });

const bool showsItem =
    on<MarketItemPanelReq>([](Player& player, const MarketItemPanelReq& request, Reply& reply) {
      constexpr int hours = 24, fromUtc = 8;
      constexpr int64_t anHour = 3'600'000;
      const int item = request.itemid();
      if (!goodsGroup(item)) return;
      const auto [container, counter] = counterFor(player, request.containerid(), item, reply);
      const Market& market = player.of<Market>();
      const int64_t now = reply.server.millis();
      auto& panel = reply.send<MarketItemPanelRes>();
      panel.set_itemid(item);
      panel.set_pricecurrency(jade);
      panel.set_pricebase(usualPrice(item));
      panel.set_pricenow(priceOf(market.sold, item, now));
      panel.set_pricemax(highestPrice(item));
      panel.set_pricemin(lowestPrice(item));
      for (int64_t hour = now / anHour - hours + 1; hour <= now / anHour; ++hour) {
        auto& point = *panel.add_itemmoney();
        point.set_hour(int((hour + fromUtc) % 24));
        point.set_price(priceOf(market.sold, item, hour * anHour));
      }
      if (!counter) return;
      panel.set_nummax(capacityOf(container));
      panel.set_containeritemid(counter->item);
      if (counter->item == item) panel.set_numnow(counter->num);
    });

// Puts goods on a counter, up to the number that it is to hold, or takes them back. What it has sold until
// now makes way.
const bool changesGoods =
    on<MarketGoodsChangeReq>([](Player& player, const MarketGoodsChangeReq& request, Reply& reply) {
      const int item = request.itemid();
      const auto [container, counter] = counterFor(player, request.containerid(), item, reply);
      if (!counter) return tip(reply, Tip::noFreeCounter);
      if (!goodsGroup(item) || goodsGroup(item) != groupOf(container)) return;
      if (unlockLevel(item) > player.of<Profile>().level) return tip(reply, Tip::goodsLocked);

      const bool same = counter->item == item, takes = request.itemnum() < 1;
      if (takes && !same) return tip(reply, Tip::soldOut);
      const int wanted = std::min(request.itemnum(), capacityOf(container)) - (same ? counter->num : 0);
      const int added = takes ? 0 : std::min(wanted, int(player.of<Bag>().count(item)));
      if (!takes && added < 1 && wanted > 0) return tip(reply, Tip::noneHeld);
      const Counter before = *counter;
      const bool clears = before.num > 0 && (takes || !same);
      if (clears && !hasRoom(player, before.item, before.num - added)) return tip(reply, Tip::bagFull);

      if (added > 0 && !charge(player, {{item, added}}, reply)) return;
      if (clears) {
        *counter = {};
        giveBack(player, {{before.item, before.num}}, reply);
        show(reply, 2, {{before.item, before.num}});
      }
      if (added > 0) {
        const int64_t now = reply.server.millis();
        counter->item = item;
        counter->num += added;
        counter->max = capacityOf(container);
        if (!counter->next) counter->next = nextCustomer(player.of<Market>(), item, now);
      }
      auto& answer = reply.send<MarketGoodsChangeRes>();
      answer.set_itemid(item);
      answer.set_itemnum(counter->num);
    });

// --- The income ---

void describe(Player& player, MarketScoreRes& out, Reply& reply) {
  constexpr int forMoreRoom = 100;  // videos
  serveCustomers(player, reply);
  Market& market = player.of<Market>();
  startDay(market, reply.server.millis());
  while (useVideo(player, forMoreRoom)) market.moreRoom += registerRoom(player) / 2;
  out.set_scoreid(jade);
  out.set_scorenum(market.jade);
  out.set_scorelimituse(market.earnedToday);
  out.set_scorelimitmax(dailyLimit(player));
  out.set_scorerefreshtime(endOfDay(reply.server.millis()));
  out.set_scorestoragelimitmax(registerRoom(player));
  out.set_scorestoragelimitbuff(market.moreRoom);
  if (market.waiting <= 0) return;
  ItemInfo& income = *out.add_reward();
  income.set_itemid(jade);
  income.set_num(market.waiting);
}

const bool showsAll = on<MarketMainShowReq>([](Player& player, const MarketMainShowReq&, Reply& reply) {
  auto& all = reply.send<MarketMainShowRes>();
  describe(player, *all.mutable_scoreres(), reply);
  for (const int group : goodsGroups())
    describe(player.of<Market>(), group, reply.server.millis(), *all.add_group());
});

const bool showsScore = on<MarketScoreReq>([](Player& player, const MarketScoreReq&, Reply& reply) {
  describe(player, reply.send<MarketScoreRes>(), reply);
});

const bool collects = on<MarketGetScoreReq>([](Player& player, const MarketGetScoreReq&, Reply& reply) {
  serveCustomers(player, reply);
  Market& market = player.of<Market>();
  market.jade = hundredths(market.jade + std::exchange(market.waiting, 0));
  reply.send<MarketGetScoreRes>();
});

const bool tellsSales = on<MarketSellRecordReq>([](Player& player, const MarketSellRecordReq&, Reply& reply) {
  serveCustomers(player, reply);
  const Market& market = player.of<Market>();
  auto& record = reply.send<MarketSellRecordRes>();
  for (const MarketSellItem& sale : market.sales) *record.add_marketsellitem() = sale;
  record.set_count(market.saleCount);
  record.set_sum(market.saleSum);
});

// --- Points of the makers' shop for jade, so many a month ---

constexpr int jadeEach = 100, pointsEach = 10, monthly = 3000;

int nextMonth(int64_t now) {  // its first day
  using namespace std::chrono;
  const year_month_day today{sys_days(days(dayOf(now)))};
  return sys_days(today.year() / today.month() / 1 + months(1)).time_since_epoch().count();
}

Market& thisMonth(Player& player, int64_t now) {
  Market& market = player.of<Market>();
  if (isAnother(monthOf(now), monthOf(beginOf(market.month - 1))))
    market.month = nextMonth(now), market.converted = 0;
  return market;
}

const bool showsPoints =
    on<MallScoreBaseShowReq>([](Player& player, const MallScoreBaseShowReq&, Reply& reply) {
      describePoints(player, reply.send<MallScoreBaseShowRes>(), reply.server.millis());
    });

const bool converts =
    on<MallScoreConvertReq>([](Player& player, const MallScoreConvertReq& request, Reply& reply) {
      Market& market = thisMonth(player, reply.server.millis());
      const int wanted = request.mallscore();
      const double price = double(wanted) * jadeEach / pointsEach;
      if (wanted < 1) return;
      if (wanted > monthly - market.converted) return tip(reply, Tip::limitReached);
      if (price > market.jade) return tip(reply, Tip::noneHeld);
      market.jade = hundredths(market.jade - price);
      market.converted += wanted;
      reply.send<MallScoreConvertRes>();
      give(player, {{points, wanted}}, reply);
    });

}  // namespace

std::map<int, Counter>& serveCustomers(Player& player, Reply& reply) {
  auto& counters = player.of<Market>().counters;
  const auto comes = [](const auto& one) { return one.second.next ? one.second.next : INT64_MAX; };
  for (;;) {
    const auto first = std::ranges::min_element(counters, {}, comes);
    if (first == counters.end() || comes(*first) > reply.server.millis()) return counters;
    serve(player, first->second, reply);
  }
}

// Who would have come tomorrow comes now.
void allowMoreJade(Player& player, int more, Reply& reply) {
  const int64_t now = reply.server.millis();
  for (auto& [id, counter] : serveCustomers(player, reply))
    if (counter.item) counter.next = std::min(counter.next, now + usualWait);
  startDay(player.of<Market>(), now);
  player.of<Market>().moreToday += more;
  describe(player, reply.push<MarketScoreRes>(), reply);
}

void describePoints(Player& player, MallScoreBaseShowRes& state, int64_t now) {
  const Market& market = thisMonth(player, now);
  state.set_mallscore(int(player.of<Bag>().count(points)));
  state.set_itemnum(market.jade);
  state.set_limituse(monthly - market.converted);
  state.set_limitall(monthly);
  state.set_sellitemscore(jadeEach);
  state.set_getmallscore(pointsEach);
  state.set_scorerefreshtime(beginOf(nextMonth(now)));
}
