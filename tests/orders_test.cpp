// What trains, ships and neighbours order: a town that grows can always make it.
#include "server/orders.h"

#include "engine/time.h"
#include "game/Exchange.pb.h"
#include "net/msg.h"
#include "server/accounts.h"
#include "server/guide.h"
#include "server/items.h"
#include "server/player.h"
#include "server/tables.h"
#include "tests/support/otherPlayer.h"

using nlohmann::json;
using Type = BuildingType;
using Kind = Tarn::Ids::BUILDING_CODE;

// A town without workshops and materials. What it builds, it builds of what its trains bring.
class GrowingTown : public testing::Test {
 protected:
  Server server{{}};
  Account& account = server.of<Accounts>().addReady("xiaomai", "secret");
  Player& player = server.player(account.id);
  Bag& bag = player.of<Bag>();
  std::unique_ptr<OtherPlayer> client;
  std::set<int> tried;                     // goods that have been made at this level
  static constexpr int slow = -1'000'000;  // experience, so that no level comes by itself

  void SetUp() override {
    Clock::drive(1'790'000'000'000);
    server.of<Newcomers>().guided = false;
    account.gameToken = "token";
    client = std::make_unique<OtherPlayer>(server.game().port(), "token");
    client->news();
    beginAnew(player.of<Standing>());
    for (auto& [id, one] : player.of<Standing>().buildings)
      if (one.type == Type::gaotie || one.type == Type::kuaidizhan || one.type == Type::gangkou)
        one.state = Standing::Idle, one.level = 3;
    bag.items = {{Bag::Coin, {1e6}}};
    bag.capacity = 1'000'000;
  }

  int building(int type) {
    for (const auto& [id, one] : player.of<Standing>().buildings)
      if (one.type == type) return id;
    return 0;
  }
  void ask(const std::string& request, int type, const std::string& fields = "") {
    client->ask(request, str("buildingId: ", building(type), " ", fields));
  }
  template <class List>
  auto orders(MSG::Id answer, const std::string& request, int type) {
    ask(request, type);
    const auto infos = client->heard<List>(answer).back().infos();
    client->news();
    return std::vector(infos.begin(), infos.end());
  }
  auto trains() { return orders<protocol::TrainListRes>(MSG::TrainListRes, "TrainListReq", Type::gaotie); }

  // Whether one of them can be made, and all that goes into it likewise.
  bool makes(int item) {
    if (tried.contains(item)) return true;
    const json& recipe = Tables::row("t_synthesis", item);
    if (recipe.is_null() || !recipe.contains("F_building")) return false;
    for (const auto& [part, count] : costOf(recipe["F_cost"])) {
      if (part != Bag::Coin && !makes(part)) return false;
      bag.items[part].num += count;
    }
    const double before = bag.count(item);
    ask("BuildingSynthesisReq", recipe["F_building"], str("index: 1 synthesisId: ", item));
    client->news();
    Clock::advance(3600);
    ask("BuildingSynthesisCollectReq", recipe["F_building"], "index: 1");
    client->news();
    return bag.count(item) > before && tried.insert(item).second;
  }
  template <class Goods>
  void expectOnlyWhatItMakes(const Goods& goods) {
    for (const auto& one : goods)
      EXPECT_TRUE(makes(one.itemid()))
          << Tables::row("t_item", one.itemid())["F_name"] << " at level " << player.of<Profile>().level;
  }

  void loadTrains() {
    for (const auto& train : trains()) {
      expectOnlyWhatItMakes(train.items());
      for (int i = 0; i < train.items_size(); ++i) {
        bag.items[train.items(i).itemid()].num += train.items(i).num();
        ask("TrainGetReq", Type::gaotie, str("trainId: ", train.id(), " index: ", i + 1));
        client->news();
      }
    }
  }
  void unloadTrains() {
    for (const auto& train : trains())
      for (int i = 0; i < train.items_size(); ++i) {
        ask("TrainGetReq", Type::gaotie, str("trainId: ", train.id(), " index: ", i + 1));
        client->news();
      }
  }
  // All workshops for which there is enough. Gives how many are still to come.
  int build() {
    int missing = 0;
    for (const json& row : Tables::rows("t_building_unlock")) {
      const int type = row["F_building_id"];
      if (!isWorkshop(type) || building(type) || row["f_level"] > player.of<Profile>().level) continue;
      Reply reply(server);
      if (charge(player, costOf(row["F_build_start_cost"]), reply))
        player.of<Standing>().add({.type = type});
      else
        ++missing;
    }
    return missing;
  }
  void buildAll(int level) {
    player.of<Profile>() = {.level = level, .experience = slow};
    for (int material = 5001; material <= 5004; ++material) bag.items[material] = {1000};
    ASSERT_EQ(build(), 0);
  }
  static bool isWorkshop(int type) {
    return type != Type::gengdi && (kindOf(type) == Kind::FACTORY || kindOf(type) == Kind::BREEDING);
  }
};

TEST_F(GrowingTown, CanMakeWhateverIsOrdered) {
  int missing = 0;
  for (int level = 10; level <= 20; ++level) {
    player.of<Profile>() = {.level = level, .experience = slow};
    tried.clear();
    for (int round = 0; round < 4; ++round) {
      missing = build();
      loadTrains();
      Clock::advance(600);
      unloadTrains();
    }
    for (const auto& ship : orders<protocol::PortListRes>(MSG::PortListRes, "PortListReq", Type::gangkou))
      expectOnlyWhatItMakes(ship.items());
    for (const auto& order :
         orders<protocol::ExpressListRes>(MSG::ExpressListRes, "ExpressListReq", Type::kuaidizhan))
      expectOnlyWhatItMakes(order.cost());
  }
  EXPECT_EQ(missing, 0) << "workshops that it couldn't build until the end";
}

// Nobody can refuse a train.
TEST_F(GrowingTown, ItsTrainsAskForNoMoreThanTheyBring) {
  std::map<int, int> shop;
  for (const json& row : Tables::rows("t_shop"))
    shop[row["F_item_id"]] = costOf(row["F_purchase"])[Bag::Coin] / row["F_number"].get<int>();
  buildAll(20);
  int asked = 0, brought = 0;
  for (int round = 0; round < 5; ++round) {
    for (const auto& train : trains())
      for (const auto& wagon : train.items()) asked += sellingPrice(wagon.itemid()) * wagon.num();
    loadTrains();
    Clock::advance(600);
    for (const auto& train : trains())
      for (const auto& wagon : train.items()) brought += shop[wagon.itemid()] * wagon.num();
    unloadTrains();
  }
  EXPECT_LT(asked, brought);
}

TEST_F(GrowingTown, ItsTrainsGiveUpWhatIsTooDearForThem) {
  buildAll(36);
  trains();
  player.of<Profile>().level = 10;
  for (const auto& train : trains())
    for (const auto& wagon : train.items())
      EXPECT_LE(sellingPrice(wagon.itemid()) * wagon.num(), 140) << wagon.itemid();
}

TEST_F(GrowingTown, ItsTrainsGiveUpWhatItCannotMake) {
  buildAll(20);
  const int first = trains().front().items(0).itemid();
  bag.items[first].num += 6;
  ask("TrainGetReq", Type::gaotie, "trainId: 1 index: 1");
  client->news();

  std::erase_if(player.of<Standing>().buildings, [](const auto& one) { return isWorkshop(one.second.type); });
  for (const auto& train : trains())
    for (const auto& wagon : train.items())
      if (wagon.isfull())
        EXPECT_EQ(wagon.itemid(), first) << "what is loaded stays";
      else
        EXPECT_TRUE(makes(wagon.itemid())) << wagon.itemid();
}
