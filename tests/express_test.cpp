// The express station: orders on the small map, and the van that brings them.
#include "logistics/Express.h"

#include "badges/RedDotDataMgr.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Exchange.pb.h"
#include "logistics/ExpressCell.h"
#include "net/msg.h"
#include "server/guide.h"
#include "server/items.h"
#include "tests/support/otherPlayer.h"
#include "tests/support/spending.h"

class ExpressStation : public InTown {
 protected:
  static constexpr int jewel = 1, coin = 2;
  Bag& bag = player.of<Bag>();

  void visit() {
    const Ref<UBuilding> building = UBuildingManager::buildingforTypeDic.at(BuildingType::kuaidizhan);
    goTo(building);
    tap(*building);
    frames(2);
  }
  static SceneObject& window() { return Express::instance->object(); }
  static SceneObject& part(const char* name) { return *window().findDeep(name); }
  static std::string text(const char* name) { return part(name).get<Text>()->text(); }
  static Ref<ExpressCell> cell(int id) {
    for (ExpressCell* one : part("taskCellBase").inChildren<ExpressCell>())
      if (one->getInfo()->id() == id) return one;
    return nullptr;
  }
  static Ref<ExpressCell> chosen() {
    for (ExpressCell* one : part("taskCellBase").inChildren<ExpressCell>())
      if (one->object().findDeep("secTag")->active()) return one;
    return nullptr;
  }
  void stock(const protocol::ExpressInfo& order) {
    for (const auto& item : order.cost())
      command(str("item ", item.itemid(), " ", int(item.num()) - int(bag.count(item.itemid()))));
  }
};

TEST_F(ExpressStation, DeliversAnOrder) {
  visit();
  ASSERT_TRUE(chosen());
  EXPECT_TRUE(seen("今日剩余可发送次数:20次"));
  picture("express");
  const auto order = chosen()->getInfo();
  stock(*order);
  const double coins = bag.count(coin);
  click("accept");
  frames(0.5f);
  EXPECT_EQ(bag.count(coin), coins + order->reward(0).num());
  for (const auto& item : order->cost()) EXPECT_EQ(bag.count(item.itemid()), 0);
  picture("express_reward");
  click("收下");
  frames(6);
  EXPECT_EQ(text("deliveryText"), "派送中");
  EXPECT_TRUE(part("car").active());
  EXPECT_NEAR(part("delivingProgress").get<Image>()->fillAmount, 0.35f, 0.11f);
  EXPECT_TRUE(seen("今日剩余可发送次数:19次"));
  picture("express_van");
  click("accept");
  frames(0.3f);
  EXPECT_TRUE(seen("正在派送中"));
  frames(18);
  EXPECT_EQ(text("deliveryText"), "派送");
  EXPECT_FALSE(part("car").active());
  EXPECT_EQ(cell(order->id())->getInfo()->state(), 1);
  EXPECT_TRUE(until([&] { return cell(order->id())->getInfo()->state() == 0; }, 40)) << "another one comes";
}

// The list has come at the login, before anybody has looked at the map.
TEST_F(ExpressStation, ItsOrdersStandInTheirPlacesAtOnce) {
  server.setDelay(3);
  visit();
  ASSERT_TRUE(cell(1));
  const Vec3 at = cell(1)->object().position();
  frames(4);
  EXPECT_EQ(cell(1)->object().position(), at);
}

TEST_F(ExpressStation, ItsCustomersLiveInHouses) {
  visit();
  for (int id = 1; const Ref<ExpressCell> order = cell(id); ++id) {
    const auto at = [&](const auto& one) {
      return one.second.x == order->getInfo()->buildingx() && one.second.y == order->getInfo()->buildingy();
    };
    const auto& town = player.of<Standing>().buildings;
    const auto home = std::ranges::find_if(town, at);
    ASSERT_NE(home, town.end()) << id;
    EXPECT_NE(home->second.type, 2203) << "rails";
    EXPECT_EQ(home->second.state, Standing::Idle) << home->second.type;
  }
}

// What the station offers in a hundred towns that have just opened it.
class NewStations : public ExpressStation {
 protected:
  std::vector<protocol::ExpressListRes> offers;

  void SetUp() override {
    server.of<Newcomers>().guided = true;
    for (int town = 0; town < 100; ++town) {
      server.setAhead(town * 100);
      Account& account = server.of<Accounts>().addReady(str("newcomer", town), "secret");
      account.gameToken = str("token ", town);
      OtherPlayer newcomer(server.game().port(), account.gameToken);
      newcomer.news();
      newcomer.ask("ExpressListReq", str("buildingId: ", settle(server.player(account.id), town)));
      offers.push_back(newcomer.heard<protocol::ExpressListRes>(MSG::ExpressListRes).at(0));
    }
    server.of<Newcomers>().guided = false;
    ExpressStation::SetUp();
  }
  // The player has built a little, and opened the station.
  int settle(Player& newcomer, int town) {
    std::lock_guard hold(server.lock());
    Standing& standing = newcomer.of<Standing>();
    for (int i = 0; i < 4; ++i)
      standing.add({.type = 101 + i, .x = 40 + (town * 7 + i * 11) % 24, .y = 40 + (town * 5 + i * 7) % 24});
    for (auto& [id, one] : standing.buildings)
      if (one.type == BuildingType::kuaidizhan) return one.state = Standing::Idle, id;
    return 0;
  }
};

// Not even when the wheat for it has been sown, and another order stands in front.
TEST_F(NewStations, ShowTheOrderThatALessonPointsAt) {
  command(str("item 1001 ", -int(bag.count(1001))));
  visit();
  for (const auto& offer : offers) {
    push(offer);
    const SceneObject& first = cell(1)->object();
    const auto hits = Input::interfaceUnder(first.inParents<Canvas>()->toScreen(first.worldRect().center()));
    EXPECT_TRUE(!hits.empty() && hits.front()->isInside(first)) << offer.ShortDebugString();
  }
  picture("express_new");
}

TEST_F(ExpressStation, OffersWhatIsMissing) {
  visit();
  const auto order = cell(2)->getInfo();
  click(cell(2)->object());
  const int item = order->cost(0).itemid();
  command(str("item ", item, " ", -int(bag.count(item))));
  click("accept");
  frames(0.5f);
  picture("express_missing");
  click("Buy");
  frames(1);
  EXPECT_EQ(bag.count(item), order->cost(0).num());
}

TEST_F(ExpressStation, TheWaitAfterADiscardedOrderCanBeBoughtOff) {
  visit();
  const Ref<ExpressCell> first = chosen();
  const int id = first->getInfo()->id();
  click("btnDelete");
  frames(0.5f);
  ASSERT_EQ(cell(id)->getInfo()->state(), 1);
  click(cell(id)->object());
  frames(0.5f);
  EXPECT_THAT(text("cdTip"), testing::StartsWith("下一个订单出现还有1分2"));
  EXPECT_EQ(text("speedupCost"), "2");
  picture("express_wait");
  const double jewels = bag.count(jewel);
  click("speedUpBtn");
  frames(0.5f);
  EXPECT_EQ(bag.count(jewel), jewels - 2);
  EXPECT_EQ(cell(id)->getInfo()->state(), 0);
}

// It takes the place of what he reads, just as the finger comes down.
TEST_F(ExpressStation, NobodySendsAnOrderThatHasJustCome) {
  visit();
  const auto read = chosen()->getInfo();
  stock(*read);
  frames(1.5f);
  protocol::ExpressListRes next;
  next.set_remaintimes(20);
  *next.add_infos() = *read;
  server.game().push(player, next);
  ASSERT_TRUE(until([&] { return chosen()->getInfo() != read; }, 1));
  const double coins = bag.count(coin);
  tapOn(middleOf(part("accept")), 1);
  frames(1);
  EXPECT_EQ(bag.count(coin), coins);
  click("accept");
  frames(1);
  EXPECT_GT(bag.count(coin), coins);
}

// The server says nothing about an order that has gone, and the game would wait for it.
TEST_F(ExpressStation, DeliversTheNextAfterADiscardedOrder) {
  visit();
  stock(*chosen()->getInfo());
  server.setDelay(1.5);
  click("btnDelete");
  click("accept");
  frames(4);
  EXPECT_TRUE(part("accept").get<Button>()->interactable);
}

TEST_F(ExpressStation, AVanFarOffTheMapTakesNoMemory) {
  visit();
  protocol::ExpressListRes orders;
  *orders.add_infos() = *chosen()->getInfo();
  protocol::ExpressDestination& away = *orders.mutable_destination();
  away.set_x(100'000);
  away.set_cdstart(Net::Connection::now() * 1000);
  away.set_cdend(away.cdstart() + 60'000);
  push(orders);
  EXPECT_TRUE(part("car").active());
  EXPECT_LT(part("deliverNode").childCount(), 1000);
}

TEST_F(ExpressStation, ItsMapCanBePainted) {
  visit();
  Express::instance->brushMap();
  picture("express_painted");
  EXPECT_GT(part("tilebase").childCount(), 1000);
}

TEST_F(ExpressStation, ItsBadgeFollowsTheStore) {
  visit();
  EXPECT_FALSE(RedDotDataMgr::Main_Express_isRead);
  for (const auto& [item, held] : std::map(bag.items))
    if (item > 1000 && held.num > 0) command(str("item ", item, " ", -int(held.num)));
  EXPECT_TRUE(RedDotDataMgr::Main_Express_isRead);
}

namespace {

void visitExpress(SpendsOnce& town) {
  town.visit(BuildingType::kuaidizhan);
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(
    Express, SpendsOnce,
    testing::Values(SpendingButton{"Deliver", MSG::ExpressGetReq, visitExpress, "accept"},
                    SpendingButton{"Discard", MSG::ExpressResetReq, visitExpress, "btnDelete"},
                    SpendingButton{"BuyTime", MSG::BuildingAccelerateReq,
                                   [](SpendsOnce& town) {
                                     visitExpress(town);
                                     const Ref<ExpressCell> chosen = Express::instance->object()
                                                                         .findDeep("taskCellBase")
                                                                         ->inChildren<ExpressCell>()
                                                                         .at(0);
                                     Express::instance->selectCell(chosen);
                                     town.click("btnDelete");
                                     town.frames(1);
                                     Express::instance->selectCell(chosen);
                                     town.frames(0.5f);
                                   },
                                   "speedUpBtn"}),
    SpendsOnce::name);
