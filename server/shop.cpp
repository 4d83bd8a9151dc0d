// The goods of shop buildings, which change by themselves and for a price.
#include "shop.h"

#include <algorithm>
#include <random>
#include <utility>

#include "calendar.h"
#include "core/tip.h"
#include "game/General.pb.h"
#include "game/Item.pb.h"
#include "items.h"
#include "lasting.h"
#include "orders.h"
#include "player.h"
#include "tables.h"
#include "tasks.h"
#include "town.h"

using namespace protocol;

namespace {

constexpr int64_t goodsStay = 2 * 3600 * 1000;  // milliseconds
constexpr int refreshesADay = 5, refreshModule = 1004;
enum Group { Goods = 1, Always, Heroes = 101, Pieces = 102 };

struct Shelf {
  std::vector<int> goods;
  std::vector<bool> sold;
  int64_t changes = 0;
  bool seen = false;  // since they changed last
};
LASTS(Shelf, goods, sold, changes, seen)
struct Shops {
  std::map<int, Shelf> shelves;  // by building
  int refreshes = 0;
  int64_t day = 0;
};
LASTS(Shops, shelves, refreshes, day)

void add(Shelf& shelf, int group, size_t count, int level, std::mt19937& chance) {
  std::vector<int> fitting;
  for (const auto& row : Tables::rows("t_shop"))
    if (row["F_Group"] == group && row["F_lv"] <= level) fitting.push_back(row["id"]);
  std::ranges::shuffle(fitting, chance);
  fitting.resize(std::min(count, fitting.size()));
  shelf.goods.insert(shelf.goods.end(), fitting.begin(), fitting.end());
}

bool sellsHeroes(Player& player, int building) {
  const auto& town = player.of<Standing>().buildings;
  const auto shop = town.find(building);
  return shop != town.end() && shop->second.type == BuildingType::rencaishichang;
}

void fill(Player& player, int building, Shelf& shelf, int64_t now) {
  const int level = player.of<Profile>().level;
  std::mt19937 chance{unsigned(now)};
  shelf = {.changes = now + goodsStay};
  if (sellsHeroes(player, building)) {
    add(shelf, Heroes, 1, level, chance);
    add(shelf, Pieces, 6, level, chance);
  } else {
    add(shelf, Always, 1, level, chance);  // bait, and newcomers learn with it, so it costs coins
    add(shelf, Goods, 10, level, chance);  // as many as the highest level shows
  }
  shelf.sold.resize(shelf.goods.size());
}

// None where the player has no shop. A shelf may be older than the tables.
Shelf* shelfOf(Player& player, int building, int64_t now) {
  if (!usable(player, building, BuildingType::shangdian) &&
      !usable(player, building, BuildingType::rencaishichang))
    return nullptr;
  Shelf& shelf = player.of<Shops>().shelves[building];
  const auto gone = [](int goods) { return Tables::row("t_shop", goods).is_null(); };
  if (shelf.changes <= now || std::ranges::any_of(shelf.goods, gone)) fill(player, building, shelf, now);
  shelf.sold.resize(shelf.goods.size());
  return &shelf;
}

// How often the player has refreshed them today.
int& refreshesOf(Player& player, int64_t now) {
  Shops& shops = player.of<Shops>();
  if (newDay(shops.day, now)) shops.refreshes = 0;
  return shops.refreshes;
}

void describe(Player& player, int building, const Shelf& shelf, ShopGoodsRes& out, int64_t now) {
  out.set_buildingid(building);
  for (size_t i = 0; i < shelf.goods.size(); ++i) {
    ShopGoodsInfo& info = *out.add_infos();
    info.set_goodsid(shelf.goods[i]);
    info.set_state(shelf.sold[i] ? 2 : 1);
  }
  out.set_nextrefreshtime(shelf.changes);
  out.set_refreshnum(refreshesOf(player, now));
  out.set_maxrefreshnum(refreshesADay);
  out.set_rediocost(1);
  out.set_redioreward(1);
}

// Only shops have a badge, talent markets don't.
void tellBadge(Player& player, Reply& reply) {
  constexpr int ofShops = 4;
  RedPointInfo& badge = *reply.push<RedPointRes>().add_infos();
  badge.set_type(ofShops);
  badge.set_show(std::ranges::any_of(player.of<Shops>().shelves, [&](const auto& entry) {
    return !entry.second.seen && !sellsHeroes(player, entry.first);
  }));
}

const bool shows = on<ShopGoodsReq>([](Player& player, const ShopGoodsReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  Shelf* shelf = shelfOf(player, request.buildingid(), now);
  if (!shelf) return tip(reply, Tip::buildingMissing);
  describe(player, request.buildingid(), *shelf, reply.send<ShopGoodsRes>(), now);
  if (!std::exchange(shelf->seen, true)) tellBadge(player, reply);
});

const bool sells = on<ShopGoodsBuyReq>([](Player& player, const ShopGoodsBuyReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  Shelf* shelf = shelfOf(player, request.buildingid(), now);
  if (!shelf) return tip(reply, Tip::buildingMissing);
  const size_t place = size_t(request.localtion()) - 1;
  if (place >= shelf->goods.size() || shelf->goods[place] != request.goodsid() || shelf->sold[place])
    return tip(reply, Tip::soldOut);
  const auto& row = Tables::row("t_shop", request.goodsid());
  if (!hasRoom(player, row["F_item_id"], row["F_number"])) return tip(reply, Tip::bagFull);
  if (!charge(player, costOf(row["F_purchase"]), reply)) return;
  shelf->sold[place] = true;
  auto& answer = reply.send<ShopGoodsBuyRes>();
  answer.set_buildingid(request.buildingid());
  answer.set_goodsid(request.goodsid());
  answer.set_goodsnum(row["F_number"]);
  answer.set_localtion(request.localtion());
  give(player, {{row["F_item_id"], row["F_number"]}}, reply);
  progress(player, Counted::Bought, request.goodsid(), 1, reply);
  describe(player, request.buildingid(), *shelf, reply.push<ShopGoodsRes>(), now);
});

const bool refreshes = on<UseNumBugReq>([](Player& player, const UseNumBugReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  int& done = refreshesOf(player, now);
  if (request.moduleid() != refreshModule) return;
  Shelf* shelf = shelfOf(player, request.buildingid(), now);
  if (!shelf) return tip(reply, Tip::buildingMissing);
  if (done >= refreshesADay) return tip(reply, Tip::limitReached);
  std::string price;
  for (const auto& row : Tables::rows("t_refresh_num"))
    if (row["F_type"] == refreshModule) price = row["F_cost"];
  if (!charge(player, costOf(price), reply)) return;
  ++done;
  fill(player, request.buildingid(), *shelf, now);
  shelf->seen = true;
  auto& answer = reply.send<UseNumBugRes>();
  answer.set_moduleid(request.moduleid());
  answer.set_num(request.num());
  answer.set_buildingid(request.buildingid());
  describe(player, request.buildingid(), *shelf, reply.push<ShopGoodsRes>(), now);
});

}  // namespace

void tellShopNews(Player& player, Reply& reply) {
  tellBadge(player, reply);
}

void watchShops(Player& player, Reply& reply) {
  const int64_t now = reply.server.millis();
  bool news = false;
  for (auto& [building, shelf] : player.of<Shops>().shelves)
    if (shelf.changes <= now) fill(player, building, shelf, now), news = true;
  if (news) tellBadge(player, reply);
}
