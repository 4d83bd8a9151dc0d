// The snow season: its groups, their tasks, and what these earn.
#include "activity/SnowSeasonManager.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "server/items.h"
#include "server/tasks.h"
#include "tests/support/spending.h"

class SnowSeason : public InTown {
 protected:
  static constexpr int haws = 21, eatingShop = 813;

  void open() {
    click("btnSnowSeason");
    ASSERT_TRUE(until([] { return bool(seen("种植小麦8次")); }, 5));
    frames(1);
  }
  double held(int item) { return player.of<Bag>().count(item); }
  void buy(int node, int goods, int number) {
    protocol::ActivityNodeShopBuyReq request;
    request.set_activitynodeid(node);
    request.set_shopgoodsid(goods);
    request.set_buynum(number);
    Net::send(request);
    frames(0.5f);
  }
};

TEST_F(SnowSeason, TasksEarnWhatTheShopAndTheRankingTake) {
  open();
  picture("snow_eating");
  EXPECT_TRUE(seen("当前糖葫芦 0"));
  EXPECT_TRUE(seen("5/5")) << "the mini game's vitality";
  click("领取");  // he has logged in
  frames(2);
  EXPECT_EQ(held(haws), 10);
  EXPECT_TRUE(seen("当前糖葫芦 10"));
  EXPECT_TRUE(seen("已领取"));
  click("排行");
  frames(1);
  EXPECT_TRUE(seen("本期得到20个糖葫芦就能上榜"));

  Reply reply(server);
  progress(player, Counted::Fished, 0, 30, reply);
  click("赛季任务");
  frames(1);
  EXPECT_TRUE(seen("(30/30)"));
  click("领取");
  frames(2);
  EXPECT_EQ(held(haws), 70);
  EXPECT_TRUE(seen("糖葫芦:70")) << "what he has earned";
  EXPECT_TRUE(seen("活动结束后，奖励会用邮件寄来"));
  picture("snow_rank");

  click("兑换");
  frames(0.5f);
  click("btnShop");
  frames(1.5f);
  picture("snow_shop");
  const double before = held(8001);
  click("糖葫芦x15");
  frames(1);
  EXPECT_EQ(held(haws), 55);
  EXPECT_EQ(held(8001), before + 1);
  command(str("item ", haws, " -55"));
  EXPECT_TRUE(seen("当前糖葫芦 0"));
}

TEST_F(SnowSeason, ShopCountsNothingBeforeItKnowsItsCoin) {
  command(str("item ", haws, " 7"));
  open();
  const auto counted = [] { return seen("coinNum")->get<Text>()->text(); };
  server.setDelay(1.5f);
  click("btnShop");
  frames(1);
  EXPECT_EQ(counted(), "");
  EXPECT_TRUE(until([&] { return counted() == "7"; }, 5)) << counted();
}

TEST_F(SnowSeason, ShopSellsOnlyWhatIsPaid) {
  player.of<Bag>().items[haws].num = 30;
  const double before = held(8001);
  for (const auto& [node, goods, number] : {std::array{eatingShop, 2, 3},
                                            {eatingShop, 2, 0},
                                            {eatingShop, 2, -1},
                                            {eatingShop, 99, 1},
                                            {eatingShop, 0, 1},
                                            {812, 2, 1}})
    buy(node, goods, number);
  EXPECT_EQ(held(haws), 30);
  EXPECT_EQ(held(8001), before);
  buy(eatingShop, 2, 2);
  EXPECT_EQ(held(haws), 0);
  EXPECT_EQ(held(8001), before + 2);
}

TEST_F(SnowSeason, ALateAnswerIsForTheGroupThatWasChosen) {
  open();
  server.setDelay(1);
  click("暖冬小屋");
  frames(0.4f);
  click("雪地乐园");
  const Ref<SceneObject> tasks = seen("otherGroup")->findDeep("tasks")->find("view/content");
  ASSERT_TRUE(until([&] { return tasks->child(0).active(); }, 10));
  EXPECT_FALSE(seen("完成快递订单3次")) << "a task of the group before";
}

TEST_F(SnowSeason, OpensWithFoodAgain) {
  open();
  click("暖冬小屋");
  frames(1);
  EXPECT_TRUE(seen("完成快递订单3次"));
  EXPECT_TRUE(seen("当前雪花 0"));
  EXPECT_FALSE(seen("东北大锅"));
  picture("snow_living");
  click("close");
  frames(1);
  EXPECT_FALSE(seen("暖冬小屋"));
  open();
  EXPECT_FALSE(seen("完成快递订单3次"));
}

TEST_F(SnowSeason, EachListBeginsAtItsTop) {
  open();
  ScrollView& list = *seen("种植小麦8次")->inParents<ScrollView>();
  server.setDelay(1);
  click("赛季任务");
  list.toEnd();  // he still looks at the old one
  frames(2);
  EXPECT_FLOAT_EQ(list.position().y, 1);
  list.toEnd();
  ASSERT_FLOAT_EQ(list.position().y, 0);
  click("close");
  frames(1);
  open();
  EXPECT_FLOAT_EQ(list.position().y, 1);
}

INSTANTIATE_TEST_SUITE_P(SnowShop, SpendsOnce,
                         testing::Values(SpendingButton{
                             "Buy", MSG::ActivityNodeShopBuyReq,
                             [](SpendsOnce& town) {
                               town.command("item 21 100");
                               town.click("btnSnowSeason");
                               town.until([&] { return bool(town.seen("种植小麦8次")); }, 5);
                               town.frames(1);
                               town.click("兑换");
                               town.frames(0.5f);
                               town.click("btnShop");
                               town.frames(1.5f);
                             },
                             "糖葫芦x15"}),
                         SpendsOnce::name);
