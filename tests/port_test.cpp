// The port: crates are loaded, ships sail, and the next orders come.
#include "badges/RedDotDataMgr.h"
#include "core/tables/item.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Exchange.pb.h"
#include "inventory/InventoryManager.h"
#include "logistics/PortBonusPoints.h"
#include "logistics/PortManager.h"
#include "logistics/PortTaskitem.h"
#include "net/msg.h"
#include "server/items.h"
#include "server/scores.h"
#include "tests/support/spending.h"
#include "toast/GetItem.h"
#include "toast/ToastManager.h"

class Port : public InTown {
 protected:
  static constexpr int jewel = 1, coin = 2, standIn = 8012;
  Bag& bag = player.of<Bag>();

  void visit() {
    const Ref<UBuilding> building = UBuildingManager::buildingforTypeDic.at(BuildingType::gangkou);
    goTo(building);
    tap(*building);
    frames(2);
  }
  static SceneObject& window() { return PortManager::instance->object(); }
  static PortTaskitem& order(int id) {
    return *window().findDeep("taskListNode")->findDeep("content")->child(id - 1).get<PortTaskitem>();
  }
  static SceneObject& part(int id, const char* name) { return *order(id).object().findDeep(name); }
  static SceneObject& crate(int id, int slot) { return part(id, "costNode").child(slot - 1); }
  static std::string label(const SceneObject& crate) { return crate.child(1).get<Text>()->text(); }
  const protocol::PortItem& wanted(int id, int slot) { return order(id).getInfo()->items(slot - 1); }
  // As many as each open order asks for, and not one more.
  void stock(int id) {
    std::map<int, int> needed;
    for (const auto& item : order(id).getInfo()->items()) needed[item.itemid()] += item.num();
    for (const auto& [item, count] : needed) command(str("item ", item, " ", count - int(bag.count(item))));
  }
};

TEST_F(Port, LoadsCratesAndSails) {
  visit();
  ASSERT_TRUE(order(1).getInfo());
  picture("port");
  stock(1);
  const int item = wanted(1, 1).itemid();
  const double coins = bag.count(coin);
  click(crate(1, 1));
  frames(0.5f);
  picture("port_fill");
  click("btnFill");
  frames(0.5f);
  EXPECT_EQ(bag.count(item), 0);
  EXPECT_EQ(label(crate(1, 1)), "已装满");
  EXPECT_FALSE(seen("fillBlank")) << "the next touch must reach the window";
  EXPECT_EQ(bag.count(coin), coins) << "money comes when the ship sails";

  int reward = 0;
  for (const auto& crate : order(1).getInfo()->items()) reward += int(crate.reward(0).num());
  click(&part(1, "btnGo"));
  frames(0.3f);
  picture("port_sails");
  frames(1);
  EXPECT_EQ(bag.count(coin), coins + reward);
  EXPECT_TRUE(part(1, "cdNode").active());
  EXPECT_THAT(part(1, "cdtimeText").get<Text>()->text(), testing::StartsWith("下次刷新还需 0时0分5"));
  picture("port_away");
  EXPECT_TRUE(until([] { return part(1, "taskNode").active(); }, 70)) << "the next order comes by itself";
}

TEST_F(Port, OffersWhatIsMissing) {
  visit();
  const int item = wanted(2, 1).itemid(), needed = int(wanted(2, 1).num());
  command(str("item ", item, " ", 1 - int(bag.count(item))));
  click(crate(2, 1));
  click("btnFill");
  frames(0.5f);
  picture("port_missing");
  click("Buy");
  frames(0.5f);
  EXPECT_EQ(bag.count(item), needed);
  click("btnFill");
  frames(0.5f);
  EXPECT_EQ(label(crate(2, 1)), "已装满");

  const double tickets = bag.count(standIn), goods = bag.count(wanted(2, 2).itemid());
  click(crate(2, 2));
  click("repayBtn");
  frames(0.5f);
  EXPECT_EQ(bag.count(standIn), tickets - 1);
  EXPECT_EQ(bag.count(wanted(2, 2).itemid()), goods);
  EXPECT_EQ(label(crate(2, 2)), "已装满");
}

TEST_F(Port, DoesNotSailHalfEmpty) {
  visit();
  const double coins = bag.count(coin);
  command(str("item ", wanted(1, 3).itemid(), " ", -int(bag.count(wanted(1, 3).itemid()))));
  click(&part(1, "btnGo"));
  frames(1);
  EXPECT_EQ(bag.count(coin), coins);
  EXPECT_TRUE(part(1, "taskNode").active());
  EXPECT_TRUE(seen("材料不足")) << "what is missing can be bought";
  picture("port_lacks");
  click("Buy");
  frames(1);
  click(&part(1, "btnGo"));
  frames(1);
  EXPECT_TRUE(part(1, "cdNode").active());
}

TEST_F(Port, SwapsOrdersThreeTimesForNothing) {
  visit();
  const auto left = [] { return window().findDeep("leftRefreshTimes")->get<Text>()->text(); };
  for (const char* rest : {"2", "1", "0"}) {
    const auto before = order(1).getInfo()->SerializeAsString();
    click(&part(1, "btnRefresh"));
    frames(0.5f);
    click("确定");
    frames(0.5f);
    EXPECT_EQ(left(), rest);
    EXPECT_NE(order(1).getInfo()->SerializeAsString(), before);
  }
  const double jewels = bag.count(jewel);
  click(&part(1, "btnRefresh"));
  frames(0.5f);
  picture("port_refresh");
  click("刷新");
  frames(0.5f);
  EXPECT_EQ(bag.count(jewel), jewels - 8);
  command(str("item 1 ", -int(bag.count(jewel))));
  click(&part(1, "btnRefresh"));
  frames(0.5f);
  click("刷新");
  frames(0.5f);
  EXPECT_TRUE(seen("宝石不足"));
}

// The third free one is still under way when he wants another.
TEST_F(Port, CallsNoFourthSwapFree) {
  visit();
  const auto swapsForNothing = [this](int id) {
    click(&part(id, "btnRefresh"));
    frames(0.4f);
    const bool free = bool(seen("是否刷新当前任务？本次免费"));
    if (free) click("确定");
    frames(0.4f);
    return free;
  };
  EXPECT_TRUE(swapsForNothing(1) && swapsForNothing(1));
  server.setDelay(1.5);
  EXPECT_TRUE(swapsForNothing(1));
  EXPECT_FALSE(swapsForNothing(2));
  EXPECT_TRUE(seen("8")) << "its price";
}

TEST_F(Port, MoneyFliesWhenTheShipSails) {
  const auto flies = [] { return !ToastManager::Instance->object().inChildren<GetItem>().empty(); };
  visit();
  const auto held = bag.items;
  for (const auto& crate : order(1).getInfo()->items()) bag.items[crate.itemid()].num = 0;
  click(&part(1, "btnGo"));
  frames(0.5f);
  EXPECT_FALSE(flies()) << "another ship has taken the goods";
  bag.items = held;
  click(&part(1, "btnGo"));
  EXPECT_TRUE(until(flies, 5));
}

TEST_F(Port, PaysForTheScoreOfItsFestival) {
  visit();
  stock(1);
  click(&part(1, "btnGo"));
  frames(2);
  const Ref<SceneObject> point = window().findDeep("bonusProcNode")->find("bonusList")->child(0);
  EXPECT_FLOAT_EQ(window().findDeep("scoreProgress")->get<Image>()->fillAmount, 1 / 3.f);
  // Held, it says what it brings.
  const Vec2 at = Canvas::all().front()->toScreen(point->worldPosition().xy());
  Input::touch(0, TouchPhase::Began, at);
  frames(1);
  picture("port_score_held");
  EXPECT_TRUE(seen("x500"));
  Input::touch(0, TouchPhase::Ended, at);
  frames(0.5f);
  EXPECT_FALSE(seen("x500"));
  const double coins = bag.count(coin);
  click(point);
  frames(0.5f);
  EXPECT_EQ(bag.count(coin), coins + 500);
  picture("port_score");
}

TEST_F(Port, StepsOfItsFestivalAreClaimedOneAfterTheOtherOnASlowLine) {
  constexpr int festival = 1;
  server.serve([&] {
    Reply reply(server);
    addScore(player, festival, 30, reply);
  });
  visit();
  const double coins = bag.count(coin), standIns = bag.count(standIn);
  const auto steps = window().inChildren<PortBonusPoints>();
  server.setDelay(2);
  for (const size_t step : {0, 1}) click(steps[step]->object()), frames(0.5f);
  frames(4);
  EXPECT_EQ(bag.count(coin), coins + 500);
  EXPECT_EQ(bag.count(standIn), standIns + 2);
}

TEST_F(Port, ItsBadgeFollowsTheStore) {
  visit();
  for (const auto& [item, held] : std::map(bag.items))
    if (item > 1000 && held.num > 0) command(str("item ", item, " ", -int(held.num)));
  EXPECT_TRUE(RedDotDataMgr::Main_Port_isRead);
  stock(2);
  EXPECT_FALSE(RedDotDataMgr::Main_Port_isRead);
}

TEST_F(Port, IsOpenWhileItsFestivalLasts) {
  const auto digits = [] {
    std::string text;
    for (const Ref<SceneObject>& digit : window().findDeep("time")->children())
      if (const Ref<SceneObject> number = digit->find("digit")) text += number->get<Text>()->text();
    return text;
  };
  command("activity 1 4 60");
  visit();
  EXPECT_TRUE(seen("港口贸易节尚未开启，敬请期待"));
  EXPECT_EQ(digits(), "------");
  picture("port_closed");
  click("close");
  frames(1);

  command("activity 1 2 90");
  visit();
  EXPECT_TRUE(seen("未开启"));
  EXPECT_EQ(digits(), "000001");
  picture("port_announced");
  ASSERT_TRUE(until([] { return bool(seen("进行中")); }, 95)) << "it opens by itself";

  frames(1);
  command("activity 2 0 60");
  click("btnRank");
  frames(0.5f);
  EXPECT_TRUE(seen("当前排行榜活动未开启"));
}

namespace {

void visitPort(SpendsOnce& town) {
  town.visit(BuildingType::gangkou);
}
SceneObject& inFirstOrder(const char* name) {
  return *PortManager::instance->object()
              .findDeep("taskListNode")
              ->findDeep("content")
              ->child(0)
              .findDeep(name);
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(
    Port, SpendsOnce,
    testing::Values(SpendingButton{"Load", MSG::PortGetReq, visitPort, "港口",
                                   [](SpendsOnce& town) {
                                     town.click(inFirstOrder("costNode").child(0));
                                     if (town.seen("btnFill")) town.click("btnFill");
                                   }},
                    SpendingButton{"Sail", MSG::PortSendReq, visitPort, "港口",
                                   [](SpendsOnce& town) { town.click(inFirstOrder("btnGo")); }},
                    SpendingButton{"Swap", MSG::PortResetReq, visitPort, "港口",
                                   [](SpendsOnce& town) {
                                     town.click(inFirstOrder("btnRefresh"));
                                     town.frames(0.3f);
                                     if (town.seen("确定")) town.click("确定");
                                   }},
                    SpendingButton{"BuyWhatIsMissing", MSG::BuyItemsReq,
                                   [](SpendsOnce& town) {
                                     visitPort(town);
                                     const auto& order = *inFirstOrder("btnGo").inParents<PortTaskitem>();
                                     const int item = order.getInfo()->items(0).itemid();
                                     town.command(
                                         str("item ", item, " ", -InventoryManager::inquireAmount(item)));
                                   },
                                   "港口",
                                   [](SpendsOnce& town) {
                                     town.click(inFirstOrder("btnGo"));
                                     town.frames(0.3f);
                                     if (town.seen("Buy")) town.click("Buy");
                                   }},
                    SpendingButton{"Claim", MSG::ScoreRewardReq,
                                   [](SpendsOnce& town) {
                                     visitPort(town);
                                     town.click(inFirstOrder("btnGo"));
                                     town.frames(2);
                                   },
                                   "港口",
                                   [](SpendsOnce& town) {
                                     const auto steps =
                                         PortManager::instance->object().findDeep("bonusProcNode");
                                     town.click(steps->find("bonusList")->child(0));
                                   }}),
    SpendsOnce::name);
