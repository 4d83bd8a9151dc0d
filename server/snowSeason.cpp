// The snow season: three groups, each with tasks that pay its own token, a ranking of who has earned most of
// it, and a shop that takes it.
#include "snowSeason.h"

#include <algorithm>

#include "core/tip.h"
#include "game/ActivityMsg.pb.h"
#include "items.h"
#include "minigames.h"
#include "nodes.h"
#include "ranks.h"
#include "tasks.h"

using namespace protocol;

namespace {

constexpr int cauldron = 3;  // an activity, too

struct Goods {
  int item, price;
};
struct Group {
  int node;
  const char *page, *name;
  int token;
  int daily, term;  // lists of tasks
  std::vector<Goods> goods;

  int shop() const { return node + 3; }
  int ranking() const { return node + 4; }
};
const Group groups[] = {{810,
                         "snowseason_eating",
                         "冰雪美食",
                         21,
                         81,
                         82,
                         {{8201, 80}, {8001, 15}, {5001, 6}, {5011, 25}, {3101, 4}}},
                        {820,
                         "snowseason_living",
                         "暖冬小屋",
                         22,
                         83,
                         84,
                         {{8202, 80}, {8002, 15}, {5002, 6}, {5012, 25}, {5021, 20}}},
                        {830,
                         "snowseason_playing",
                         "雪地乐园",
                         23,
                         85,
                         86,
                         {{8201, 80}, {8012, 30}, {5003, 6}, {5013, 25}, {5022, 20}}}};

void describe(const Group& group, size_t index, ActivityNodeShopInfo& out) {
  constexpr int ofTheGame = 1;
  out.set_shopgoodsid(int(index) + 1);
  out.set_itemid(group.goods[index].item);
  out.set_type(ofTheGame);
  Item& price = *out.add_price();
  price.set_itemid(group.token);
  price.set_num(group.goods[index].price);
}

bool add(const Group& group) {
  const std::string name = group.name;
  const auto tasks = [](int list) {
    return [list](Player& player, ActivityNodeFunctionInfo& out, Reply& reply) {
      listTasks(player, list, *out.mutable_tasklist(), reply);
    };
  };
  return showsOn(group.page, group.node, {snowSeason, name, group.token}, nullptr) &&
         showsOn("task_daily", group.node + 1, {group.node, name}, tasks(group.daily)) &&
         showsOn("task_term", group.node + 2, {group.node, name}, tasks(group.term)) &&
         showsOn("exchangebonus", group.shop(), {group.node, name},
                 [&group](Player&, ActivityNodeFunctionInfo& out, Reply&) {
                   auto& shop = *out.mutable_shop();
                   shop.set_activitynodeid(group.shop());
                   for (size_t i = 0; i < group.goods.size(); ++i) describe(group, i, *shop.add_goods());
                 }) &&
         showsOn("rankbonus", group.ranking(), {group.node, name + "排行"},
                 [&group](Player& player, ActivityNodeFunctionInfo& out, Reply& reply) {
                   tellRanking(player, group.ranking(), *out.mutable_scorerank(), reply.server);
                 });
}

const bool offered = showsOn("snowseason", snowSeason, nullptr) && std::ranges::all_of(groups, add) &&
                     showsOn("game", groups[0].node + 5, {groups[0].node, "东北大锅"},
                             [](Player& player, ActivityNodeFunctionInfo& out, Reply& reply) {
                               out.set_gameid(cauldron);
                               tellMiniGame(player, cauldron, *out.mutable_smallgamebase(), reply);
                             });

const bool sells =
    on<ActivityNodeShopBuyReq>([](Player& player, const ActivityNodeShopBuyReq& request, Reply& reply) {
      constexpr int most = 99;
      const auto group = std::ranges::find(groups, request.activitynodeid(), &Group::shop);
      const int row = request.shopgoodsid(), number = request.buynum();
      if (group == std::end(groups) || row < 1 || row > int(group->goods.size())) return;
      if (number < 1 || number > most) return;
      const auto& [item, price] = group->goods[size_t(row) - 1];
      auto& answer = reply.send<ActivityNodeShopBuyRes>();
      answer.set_activitynodeid(group->shop());
      describe(*group, size_t(row) - 1, *answer.mutable_shopgoods());
      if (!hasRoom(player, item, number)) return tip(reply, Tip::bagFull);
      if (!charge(player, {{group->token, price * number}}, reply)) return;
      give(player, {{item, number}}, reply);
      show(reply, 1, {{item, number}});
    });

}  // namespace

bool isOfSnowSeason(int list, bool daily) {
  return std::ranges::any_of(groups,
                             [=](const Group& group) { return list == (daily ? group.daily : group.term); });
}

void rankTokens(Player& player, const std::map<int, int>& gained, Server& server) {
  for (const Group& group : groups)
    if (const auto tokens = gained.find(group.token); tokens != gained.end())
      addToRanking(player, group.ranking(), tokens->second, server);
}
