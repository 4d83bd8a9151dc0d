/*
 * Answers what a player holds, sells to him, and moves items in and out of his Bag. A purchase is
 * read with costOf, paid through charge and handed out through give, and a failed charge ends it
 * before anything is given. Changes are told by tellCounts, which sends the new totals and joins
 * them to the news at the end of reply.pushes. give goes on from there to vouchers, experience and
 * tasks. Expired items still count until takeExpired is called.
 */
#include "items.h"

#include "core/tip.h"
#include "game/General.pb.h"
#include "game/Item.pb.h"
#include "heroes.h"
#include "lasting.h"
#include "player.h"
#include "tables.h"
#include "tasks.h"

using namespace protocol;

LASTS(Bag::Held, num, expiry)
LASTS(Bag, items, capacity, added)

namespace {

// An id without a row gives null, on which value() would throw, so null is asked first and takes
// no room.
bool takesRoom(const nlohmann::json& item) {
  return !item.is_null() && item.value("occupation_warehouse", 0) == 1;
}

// Recycling vouchers become cloud coins as soon as there are enough of them.
void recycle(Player& player, Reply& reply) {
  // With a cost of 10 vouchers for 3 coins, 25 vouchers make 2 rounds: 20 are charged, 6 coins
  // come and 5 vouchers stay. Only the first pair of F_cost is used, so it must name one.
  const auto& recipe = Tables::row("t_synthesis", Bag::CloudCoin);
  const auto [voucher, each] = *costOf(recipe["F_cost"]).begin();
  const int times = int(player.of<Bag>().count(voucher)) / each;
  if (times < 1) return;
  const std::map<int, int> coins{{Bag::CloudCoin, int(recipe["F_number"]) * times}};
  charge(player, {{voucher, each * times}}, reply);
  give(player, coins, reply);
  show(reply, 4, coins);
}

// What is paid and what comes for it is one piece of news.
ItemChangeRes& newsIn(Reply& reply) {
  // Only the very last push is looked at. A tip or pop-up in between starts a new message, which
  // keeps the news in order.
  auto* last = reply.pushes.empty() ? nullptr : dynamic_cast<ItemChangeRes*>(reply.pushes.back().get());
  return last ? *last : reply.push<ItemChangeRes>();
}

// Only the ids matter here; the numbers sent are totals from the bag. That is why takeExpired can
// pass zeros.
void tellCounts(Player& player, const std::map<int, int>& items, Reply& reply) {
  const Bag& bag = player.of<Bag>();
  ItemChangeRes& change = newsIn(reply);
  for (const auto& [id, count] : items) {
    ItemInfo& info = *change.add_items();
    info.set_itemid(id);
    info.set_num(bag.count(id));
    if (const auto held = bag.items.find(id); held != bag.items.end())
      info.set_exprietime(held->second.expiry);
  }
}

const bool counts = on<ItemNumReq>([](Player& player, const ItemNumReq& request, Reply& reply) {
  auto& answer = reply.send<ItemNumRes>();
  answer.set_itemid(request.itemid());
  answer.set_num(int(player.of<Bag>().count(request.itemid())));
  const auto& items = player.of<Bag>().items;
  if (const auto held = items.find(request.itemid()); held != items.end())
    answer.set_exprietime(held->second.expiry);
});

const bool buys = on<BuyItemsReq>([](Player& player, const BuyItemsReq& request, Reply& reply) {
  std::map<int, int> wanted, price;
  // 100 entries of at most 9999 keep the sum for one item below a million, well within an int.
  if (request.items_size() > 100) return tip(reply, Tip::notSold);
  for (const BuyItemInfo& item : request.items()) {
    const auto& row = Tables::row("t_item", item.itemid());
    const std::string each = row.is_null() ? "" : row.value("value", "");
    if (each.empty() || item.num() < 1 || item.num() > 9999) return tip(reply, Tip::notSold);
    // An item named twice adds up, 3 and 4 to 7, and so does its price, so charge judges the whole
    // purchase at once.
    wanted[item.itemid()] += item.num();
    for (const auto& [id, count] : costOf(each)) price[id] += count * item.num();
  }
  if (!charge(player, price, reply)) return;
  give(player, wanted, reply);
  // Whoever asked looks at the counts when it hears of the purchase.
  reply.first = std::exchange(reply.pushes, {});
  reply.send<BuyItemsRes>();
});

}  // namespace

// A newcomer can try everything, and has room for more.
Bag::Bag() {
  // Each kind that takes room brings capacity for its own 12, so these don't eat into the 108:
  // five such kinds make 168. A row without F_type counts as type 0 and is included.
  constexpr int each = 12, more = 108;
  capacity = more;
  items[Jewel] = {300, 0};
  items[Coin] = {20000, 0};
  items[CloudCoin] = {2000, 0};
  for (const auto& row : Tables::rows("t_item"))
    if (const int type = row.value("F_type", 0); type <= 6 || type > 1000) {
      items[row["id"]] = {each, 0};
      if (takesRoom(row)) capacity += each;
    }
}

double Bag::count(int id) const {
  const auto held = items.find(id);
  return held == items.end() ? 0 : held->second.num;
}

std::map<int, int> costOf(const std::string& text) {
  std::map<int, int> cost;
  for (size_t at = 0; at < text.size();) {
    // A piece ends at the next semicolon or at the end of the text. In "7;1=2" the first equals
    // sign lies behind the first piece, so "7" is skipped.
    const size_t end = std::min(text.find(';', at), text.size()), equals = text.find('=', at);
    // atoi stops at the first character that is no digit, so nothing needs cutting out. Ids that
    // come again add up: "1=2;1=3" gives 5.
    if (equals < end) cost[std::atoi(text.c_str() + at)] += std::atoi(text.c_str() + equals + 1);
    at = end + 1;
  }
  return cost;
}

int sellingPrice(int item) {
  const auto& row = Tables::row("t_item", item);
  return row.is_null() ? 0 : costOf(row.value("F_sell", ""))[Bag::Coin];
}

void give(Player& player, const std::map<int, int>& items, Reply& reply) {
  constexpr int heroCard = 21;
  for (const auto& [id, count] : items) {
    const auto& row = Tables::row("t_item", id);
    // Hero cards never enter the bag here; they go to hire with the hero that F_parameter names.
    if (!row.is_null() && row.value("F_type", 0) == heroCard)
      hire(player, row["F_parameter"], count, reply);
    else
      player.of<Bag>().items[id].num += count;
  }
  tellCounts(player, items, reply);
  // This comes after tellCounts, so the lower voucher count joins the same message behind the
  // higher one. recycle calls give again, but with cloud coins only, so it ends there.
  if (items.contains(Bag::Voucher)) recycle(player, reply);
  if (const auto experience = items.find(Bag::Experience); experience != items.end())
    gainExperience(player, experience->second, reply);
  for (const auto& [id, count] : items) {
    if (count <= 0) continue;
    // Each gain is counted twice, once for the item and once for its type.
    progress(player, Counted::Gained, id, count, reply);
    const auto& row = Tables::row("t_item", id);
    if (!row.is_null()) progress(player, Counted::GainedOfType, row.value("F_type", 0), count, reply);
  }
}

// Everything goes straight into the bag, without hiring, recycling or experience.
void giveBack(Player& player, const std::map<int, int>& items, Reply& reply) {
  for (const auto& [id, count] : items) player.of<Bag>().items[id].num += count;
  tellCounts(player, items, reply);
}

bool hasRoom(Player& player, int item, int more) {
  const Bag& bag = player.of<Bag>();
  double used = more;
  // With room for 108 and 100 used, 8 more fit and 9 don't. What takes no room fits even into a
  // full warehouse.
  for (const auto& [id, held] : bag.items)
    if (takesRoom(Tables::row("t_item", id))) used += held.num;
  return !takesRoom(Tables::row("t_item", item)) || used <= bag.capacity + bag.added;
}

void takeExpired(Player& player, Reply& reply) {
  const int64_t now = reply.server.millis() / 1000;
  std::map<int, int> expired;
  // The entry stays with nothing in it and no expiry, so it isn't found expired again.
  for (auto& [id, held] : player.of<Bag>().items)
    if (held.expiry > 0 && held.expiry <= now) held = {}, expired[id] = 0;
  if (!expired.empty()) tellCounts(player, expired, reply);
}

void show(Reply& reply, int type, const std::map<int, int>& items) {
  auto& shown = reply.push<ItemShowRes>();
  shown.set_showtype(type);
  for (const auto& [id, count] : items) {
    ItemInfo& info = *shown.add_items();
    info.set_itemid(id);
    info.set_num(count);
  }
}

bool charge(Player& player, const std::map<int, int>& items, Reply& reply) {
  Bag& bag = player.of<Bag>();
  // All is checked before anything is taken, so a failed charge leaves the bag as it was. A
  // negative count is refused, as subtracting it would add items.
  for (const auto& [id, count] : items)
    if (count < 0 || bag.count(id) < count) {
      auto& news = reply.push<TipRes>();
      news.set_id(Tip::lacks);
      const auto& item = Tables::row("t_item", id);  // what somebody has asked for may have left the tables
      news.add_parameters(item.is_null() ? "" : item.value("F_name", ""));
      return false;
    }
  for (const auto& [id, count] : items) bag.items[id].num -= count;
  tellCounts(player, items, reply);
  return true;
}

void tip(Reply& reply, int id) {
  reply.push<TipRes>().set_id(id);
}
