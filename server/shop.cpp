// The goods of shop buildings, which change by themselves and for a price.
#include <utility>

#include "game/Item.pb.h"
#include "items.h"
#include "tables.h"
#include "tasks.h"

using namespace protocol;

namespace {

constexpr int64_t goodsStay = 2 * 3600 * 1000;  // milliseconds
constexpr int goodsShown = 8, refreshesADay = 5, refreshModule = 1004;

struct Shelf {
  std::vector<int> goods;
  std::vector<bool> sold;
  int64_t changes = 0;
};
struct Shops {
  std::map<int, Shelf> shelves;  // by building
  int refreshes = 0;
  int64_t day = 0;
};

void fill(Shelf& shelf, int64_t now) {
  const auto& rows = Tables::rows("t_shop");
  shelf = {{}, std::vector<bool>(goodsShown), now + goodsStay};
  for (int i = 0; i < goodsShown; ++i) shelf.goods.push_back(rows[(now / 1000 + i * 7) % rows.size()]["id"]);
}

Shelf& shelfOf(Player& player, int building, int64_t now) {
  Shelf& shelf = player.of<Shops>().shelves[building];
  if (shelf.changes <= now) fill(shelf, now);
  return shelf;
}

// How often the player has refreshed them today.
int& refreshesOf(Player& player, int64_t now) {
  Shops& shops = player.of<Shops>();
  if (const int64_t today = now / 86400000; std::exchange(shops.day, today) != today) shops.refreshes = 0;
  return shops.refreshes;
}

void describe(Player& player, int building, ShopGoodsRes& out, int64_t now) {
  const Shelf& shelf = shelfOf(player, building, now);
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

const bool shows = on<ShopGoodsReq>([](Player& player, const ShopGoodsReq& request, Reply& reply) {
  describe(player, request.buildingid(), reply.send<ShopGoodsRes>(), reply.server.millis());
});

const bool sells = on<ShopGoodsBuyReq>([](Player& player, const ShopGoodsBuyReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  Shelf& shelf = shelfOf(player, request.buildingid(), now);
  const size_t place = size_t(request.localtion() - 1);
  if (place >= shelf.goods.size() || shelf.goods[place] != request.goodsid() || shelf.sold[place]) return;
  const auto& row = Tables::row("t_shop", request.goodsid());
  if (!charge(player, costOf(row["F_purchase"]), reply)) return;
  shelf.sold[place] = true;
  auto& answer = reply.send<ShopGoodsBuyRes>();
  answer.set_buildingid(request.buildingid());
  answer.set_goodsid(request.goodsid());
  answer.set_goodsnum(row["F_number"]);
  answer.set_localtion(request.localtion());
  give(player, {{row["F_item_id"], row["F_number"]}}, reply);
  progress(player, Counted::Bought, request.goodsid(), 1, reply);
  describe(player, request.buildingid(), reply.push<ShopGoodsRes>(), now);
});

const bool refreshes = on<UseNumBugReq>([](Player& player, const UseNumBugReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  int& done = refreshesOf(player, now);
  if (request.moduleid() != refreshModule || done >= refreshesADay) return;
  std::string price;
  for (const auto& row : Tables::rows("t_refresh_num"))
    if (row["F_type"] == refreshModule) price = row["F_cost"];
  if (!charge(player, costOf(price), reply)) return;
  ++done;
  fill(player.of<Shops>().shelves[request.buildingid()], now);
  auto& answer = reply.send<UseNumBugRes>();
  answer.set_moduleid(request.moduleid());
  answer.set_num(request.num());
  answer.set_buildingid(request.buildingid());
  describe(player, request.buildingid(), reply.push<ShopGoodsRes>(), now);
});

const bool swaps =
    on<ShopSwapMountBuyReq>([](Player& player, const ShopSwapMountBuyReq& request, Reply& reply) {
      const auto& row = Tables::row("t_activity_swap_shop", request.mount());
      if (row.is_null() || request.num() < 1 || request.num() > 999) return;
      if (!charge(player, {{Bag::Jewel, row.value("num", 1) * request.num()}}, reply)) return;
      auto& answer = reply.send<ShopSwapMountBuyRes>();
      answer.set_moduleid1(request.moduleid1());
      answer.set_moduleid2(request.moduleid2());
      answer.set_mount(request.mount());
      answer.set_num(request.num());
      give(player, {{row["itemId"], request.num()}}, reply);
    });

}  // namespace
