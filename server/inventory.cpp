// What can be done with things in the warehouse: selling, opening, and exchanging them.
#include "calendar.h"
#include "core/chance.h"
#include "core/tip.h"
#include "game/ActivityMsg.pb.h"
#include "game/Item.pb.h"
#include "game/Market.pb.h"
#include "items.h"
#include "lasting.h"
#include "market.h"
#include "tables.h"
#include "tasks.h"

using namespace protocol;
using nlohmann::json;

namespace {

enum Type { ScoreCard = 15, Piece = 1001, Coupon = 1002, Box = 2003, Choice = 2004 };

bool is(const json& item, Type type) {
  return !item.is_null() && item.value("F_type", 0) == type;
}

const bool sells = on<ItemSellReq>([](Player& player, const ItemSellReq& request, Reply& reply) {
  const json& row = Tables::row("t_item", request.itemid());
  const std::string price = row.is_null() ? "" : row.value("F_sell", "");
  if (price.empty() || request.num() < 1 || !charge(player, {{request.itemid(), request.num()}}, reply))
    return;
  std::map<int, int> earned = costOf(price);
  for (auto& [id, count] : earned) count *= request.num();
  give(player, earned, reply);
  progress(player, Counted::Sold, request.itemid(), request.num(), reply);
});

// --- Boxes and packs ---

std::vector<json> contents(const json& box) {
  std::vector<json> all;
  for (const json& content : Tables::rows("t_item_random"))
    if (content["F_group"] == box.value("F_parameter", 0)) all.push_back(content);
  return all;
}

const json& drawn(const std::vector<json>& from) {
  int weights = 0;
  for (const json& one : from) weights += one.value("f_weight", 1);
  int place = chance(1, weights);
  return *std::ranges::find_if(from,
                               [&](const json& one) { return (place -= one.value("f_weight", 1)) <= 0; });
}

// A box gives one of its things by chance each time, a pack the one that the player has chosen, and a card
// lets the market earn more today.
const bool opens = on<ItemUseReq>([](Player& player, const ItemUseReq& request, Reply& reply) {
  const json& row = Tables::row("t_item", request.itemid());
  const int times = request.itemnum();
  if (is(row, ScoreCard)) {
    if (times < 1 || times > 9999 || !charge(player, {{request.itemid(), times}}, reply)) return;
    auto& used = reply.send<ItemUseRes>();
    used.set_itemid(request.itemid());
    used.set_itemnum(times);
    return allowMoreJade(player, row.value("F_parameter", 0) * times, reply);
  }
  if (!is(row, Box) && !is(row, Choice)) return;
  std::vector<json> inside = contents(row);
  if (is(row, Choice))
    std::erase_if(inside, [&](const json& one) {
      return !request.options_size() || one["F_item"] != request.options(0);
    });
  if (inside.empty() || times < 1 || times > 9999 || !charge(player, {{request.itemid(), times}}, reply))
    return;
  std::map<int, int> gained;
  for (int i = 0; i < times; ++i) {
    const json& thing = drawn(inside);
    gained[thing["F_item"]] += thing.value("f_num", 1);
  }
  auto& answer = reply.send<ItemUseRes>();
  answer.set_itemid(request.itemid());
  answer.set_itemnum(times);
  *answer.mutable_options() = request.options();
  give(player, gained, reply);
  show(reply, 1, gained);
});

// --- Pieces that become a whole, so many a day and in all ---

struct Exchanged {
  std::map<int, int> today, ever;  // by piece
  int64_t day = 0;
};
LASTS(Exchanged, today, ever, day)

Exchanged& exchanged(Player& player, const Reply& reply) {
  Exchanged& done = player.of<Exchanged>();
  if (newDay(done.day, reply.server.millis())) done.today.clear();
  return done;
}

const bool tellsLimits =
    on<ActivityItemInfoReq>([](Player& player, const ActivityItemInfoReq& request, Reply& reply) {
      const json& rule = Tables::row("t_activity_swap_shop", request.imteid());
      if (rule.is_null()) return;
      Exchanged& done = exchanged(player, reply);
      const int daily = rule.value("limit_day_num", 0), all = rule.value("limit_num", 0);
      auto& limits = reply.send<ActivityItemInfoRes>();
      limits.set_imteid(request.imteid());
      limits.set_dailytotal(daily);
      limits.set_dailyremaining(std::max(daily - done.today[request.imteid()], 0));
      limits.set_alltotal(all);
      limits.set_allremaining(std::max(all - done.ever[request.imteid()], 0));
    });

const bool exchanges =
    on<ActivityItemExchangeReq>([](Player& player, const ActivityItemExchangeReq& request, Reply& reply) {
      const json& rule = Tables::row("t_activity_swap_shop", request.imteid());
      const int times = request.num();
      if (rule.is_null() || times < 1 || times > 9999) return;
      Exchanged& done = exchanged(player, reply);
      int &today = done.today[request.imteid()], &ever = done.ever[request.imteid()];
      const int daily = rule.value("limit_day_num", 0), all = rule.value("limit_num", 0);
      if ((daily && today + times > daily) || (all && ever + times > all))
        return tip(reply, Tip::limitReached);
      if (!charge(player, {{request.imteid(), rule["num"].get<int>() * times}}, reply)) return;
      today += times;
      ever += times;
      reply.send<ActivityItemExchangeRes>();
      const std::map<int, int> whole{{rule["itemId"], times}};
      give(player, whole, reply);
      show(reply, 1, whole);
    });

// --- Coupons of the makers' shop ---

const bool converts = on<MallCouponConvertReq>([](Player& player, const MallCouponConvertReq& request,
                                                  Reply& reply) {
  const json& row = Tables::row("t_item", request.itemid());
  if (!is(row, Coupon) || request.num() < 1 || !charge(player, {{request.itemid(), request.num()}}, reply))
    return;
  auto& answer = reply.send<MallCouponConvertRes>();
  answer.set_couponid(row.value("F_parameter", 0));
  answer.set_num(request.num());
});

}  // namespace
