// The fishing ground: a cast, the catch and the handbook; bait and rods.
#include "engine/button.h"
#include "engine/text.h"
#include "game/Fishing.pb.h"
#include "minigame/fishing/FishItem.h"
#include "minigame/fishing/FishingTaskItem.h"
#include "minigame/fishing/FishingWindow.h"
#include "net/ClientSocket.h"
#include "server/items.h"
#include "server/tasks.h"
#include "tests/support/spending.h"

using State = FishingWindow::FishingState;
using testing::Contains;

class Fishing : public InTown {
 protected:
  static constexpr int worm = 7101, glassRod = 7007;
  Bag& bag = player.of<Bag>();

  static FishingWindow& window() { return *FishingWindow::instance; }
  static bool is(State state) { return FishingWindow::instance && window().fishingState == state; }
  static SceneObject& part(const char* name) { return *window().object().findDeep(name); }
  static std::string text(const char* name) { return part(name).get<Text>()->text(); }

  static std::string pulledIn() { return part("progressNode").findDeep("text")->get<Text>()->text(); }
  // A figure goes on from how it was drawn last.
  void look(const char* name) {
    picture(name);
    frames(0.2f);
    picture(name);
  }

  void visit() {
    const Ref<UBuilding> pond = UBuildingManager::buildingforTypeDic.at(BuildingType::fishing);
    goTo(pond);
    press(CameraManager::instance->MainCamera->toScreen(pond->producticon->object().worldPosition()));
    ASSERT_TRUE(until([] { return is(State::Idle); }, 5));
    frames(0.5f);
    if (seen("知道了")) click("知道了");
  }
  void cast() {
    click("抛竿");
    ASSERT_TRUE(until([] { return is(State::Pull); }, 10));
  }
  // Presses so that the marker is about so far from the middle when the finger leaves the button.
  void pull(float from, float to) {
    constexpr float framesOfAClick = 2.5f;
    ASSERT_TRUE(until([] { return part("btnPullOut").get<Button>()->interactable; }, 3));
    float last = part("powerArea").position().x, way = 0;
    const auto fits = [&] {
      const float x = part("powerArea").position().x;
      if (x != last) way = x - std::exchange(last, x);
      const float then = std::abs(x + way * framesOfAClick);
      return way != 0 && then >= from && then < to;
    };
    ASSERT_TRUE(until(fits, 20));
    click("btnPullOut");
  }
  void pullBest() { pull(0, 40); }
  void pullGood() { pull(150, 190); }
  void pullMissed() { pull(320, 560); }
  double fishes() const {
    double all = 0;
    for (int fish = 6001; fish <= 6012; ++fish) all += bag.count(fish);
    return all;
  }
};

TEST_F(Fishing, TheCatchIsInTheWarehouseAndInTheHandbook) {
  const Ref<UBuilding> pond = UBuildingManager::buildingforTypeDic.at(BuildingType::fishing);
  goTo(pond);
  tap(*pond);
  ASSERT_TRUE(until([] { return is(State::Idle); }, 5));
  frames(0.5f);
  picture("fishing_help");
  click("知道了");
  frames(0.3f);
  picture("fishing");
  const double worms = bag.count(worm), before = fishes();
  click("抛竿");
  frames(0.5f);
  EXPECT_EQ(bag.count(worm), worms - 1);
  EXPECT_EQ(text("currentBaitNumText"), str(worms - 1));
  look("fishing_cast");
  ASSERT_TRUE(until([] { return is(State::Pull); }, 10));
  pullBest();
  EXPECT_EQ(pulledIn(), "50%");
  frames(0.3f);
  look("fishing_pull");
  pullBest();
  frames(0.1f);
  EXPECT_EQ(fishes(), before + 1);
  frames(1.6f);
  look("fishing_catch");
  ASSERT_TRUE(until([] { return bool(seen("新发现")); }, 5));
  frames(0.5f);
  picture("fishing_celebration");
  click("收下");
  frames(0.6f);
  EXPECT_TRUE(is(State::Idle));

  click("图鉴");
  frames(0.5f);
  picture("fishing_handbook");
  EXPECT_EQ(text("fisCollectNum"), "鱼类收集:( <color=#7dca14>1</color>/12 )");
  const SceneObject& kinds = *part("fishingHandbook").findDeep("content");
  const FishItem& first = *kinds.child(0).get<FishItem>();
  EXPECT_TRUE(first.Unlocked());
  EXPECT_EQ(text("fishName"), first.fishName->text());
  EXPECT_FALSE(kinds.child(1).get<FishItem>()->Unlocked());
  click("钓鱼奖励");
  frames(0.5f);
  picture("fishing_bonus");
  EXPECT_TRUE(seen("<color=#f81213>1</color>/3"));
}

// Each cast: the pulls, how far they bring the fish, and whether it is landed.
TEST_F(Fishing, FourPullsDecide) {
  visit();
  const struct {
    std::string pulls;  // best, good, missed
    const char* reached;
    int fish;
  } cases[] = {{"gmgg", "75%", 0}, {"bgb", "100%", 1}};
  for (const auto& [pulls, reached, fish] : cases) {
    SCOPED_TRACE(pulls);
    const double before = fishes();
    cast();
    for (const char pull : pulls) pull == 'b' ? pullBest() : pull == 'g' ? pullGood() : pullMissed();
    EXPECT_EQ(pulledIn(), reached);
    EXPECT_TRUE(is(State::PullOut));
    frames(0.1f);
    EXPECT_EQ(fishes(), before + fish);
    ASSERT_TRUE(until([] { return is(State::Idle); }, 5));
    frames(0.6f);
    EXPECT_EQ(bool(seen("钓到啦")), fish > 0);
  }
}

TEST_F(Fishing, NeedsBaitWhichTheShopSells) {
  visit();
  command(str("item ", worm, " ", 1 - int(bag.count(worm))));
  EXPECT_EQ(text("currentBaitNumText"), "1");
  cast();
  EXPECT_EQ(bag.count(worm), 0);
  click("close");
  frames(1);
  visit();
  EXPECT_FALSE(part("btnPull").get<Button>()->interactable);
  picture("fishing_nobait");
  click("close");
  frames(1);
  click("商店");
  ASSERT_TRUE(until([] { return bool(seen("蚯蚓")); }, 5));
  frames(0.5f);
  picture("fishing_shop");
}

// Answers come two seconds late, and some never.
TEST_F(Fishing, OneCastTakesOneBaitOnAnyLine) {
  visit();
  const double worms = bag.count(worm);
  server.setDelay(2);
  for (int tap = 0; tap < 3; ++tap) click("btnPull");
  ASSERT_TRUE(until([] { return is(State::Waiting); }, 10));
  frames(3);
  EXPECT_FALSE(is(State::Idle));
  EXPECT_EQ(bag.count(worm), worms - 1);
  server.setDelay(0);
  ASSERT_TRUE(until([] { return is(State::Pull); }, 10));
  for (int pull = 0; pull < 3; ++pull) pullMissed();

  server.game().silent = true;
  pullMissed();
  EXPECT_TRUE(is(State::PullOut));
  server.game().drop();
  server.game().silent = false;
  EXPECT_TRUE(until([] { return is(State::Idle); }, 13)) << "nobody will say what hangs on the hook";
  ASSERT_TRUE(until([] { return Net::Connection::socket()->isConnected(); }, 10));
  frames(3);
  cast();
  EXPECT_EQ(bag.count(worm), worms - 1) << "the last cast was paid and never ended";
}

TEST_F(Fishing, AFishThatTheServerHasNotHeardOfIsLandedLater) {
  visit();
  const double before = fishes();
  cast();
  pullBest();
  server.game().silent = true;
  pullBest();
  server.game().drop();
  server.game().silent = false;
  EXPECT_EQ(fishes(), before);
  EXPECT_TRUE(until([] { return bool(seen("新发现")); }, 15));
  EXPECT_EQ(fishes(), before + 1);
}

// What the tables don't know, a newer server may send.
TEST_F(Fishing, SkipsFishAndRodsThatNobodyKnows) {
  visit();
  cast();
  pullBest();
  server.game().silent = true;
  pullBest();
  protocol::FishingResultRes caught;
  for (const int fish : {99001, 6002}) caught.add_item(fish);
  push(caught);
  server.game().silent = false;
  ASSERT_TRUE(until([] { return bool(seen("钓到啦")); }, 5));
  EXPECT_TRUE(seen("热带鱼"));
  click("收下");
  frames(1);

  protocol::FishingBaseShowRes base;
  base.set_rod_now(99002);
  base.set_bait_now(worm);
  push(base);
  EXPECT_TRUE(is(State::Idle));
  EXPECT_FALSE(part("btnPull").get<Button>()->interactable);
  EXPECT_TRUE(seen("图鉴"));
}

TEST_F(Fishing, AnotherRodAndAnotherBait) {
  command("item 7104 150");
  command(str("item ", glassRod, " 1"));
  visit();
  click("鱼饵");
  frames(0.3f);
  picture("fishing_baits");
  click("99");
  EXPECT_EQ(text("currentBaitNumText"), "150");
  click("钓竿");
  frames(0.5f);
  picture("fishing_rods");
  click("玻璃钓竿");
  click("使用");
  frames(0.5f);
  EXPECT_TRUE(seen("使用中"));
  EXPECT_EQ(window().currentRodId, glassRod);
  click("close");
  cast();
  EXPECT_EQ(bag.count(7104), 149);
  look("fishing_glass");
}

TEST_F(Fishing, AChosenBaitStaysChosenWhenTheWindowAsksAgain) {
  command("item 7104 5");
  visit();
  click("鱼饵");
  frames(0.3f);
  click("5");
  server.game().drop();
  ASSERT_TRUE(until([] { return !Net::Connection::socket()->isConnected(); }, 10));
  ASSERT_TRUE(until([] { return Net::Connection::socket()->isConnected(); }, 10));
  frames(5);
  EXPECT_EQ(text("currentBaitNumText"), "5");
  cast();
  EXPECT_EQ(bag.count(7104), 4);
}

TEST_F(Fishing, AQuestionBehindACastLeavesTheFloatOut) {
  visit();
  server.setDelay(1);
  click("抛竿");
  window().askAgain();  // the day has turned
  ASSERT_TRUE(until([] { return is(State::Waiting); }, 5));
  frames(1.2f);
  EXPECT_FALSE(is(State::Idle));
}

TEST_F(Fishing, WhoComesBackBehindACastFindsHisBaits) {
  visit();
  server.setDelay(3);
  click("抛竿");
  click("close");
  frames(1);
  visit();
  EXPECT_TRUE(seen("鱼饵"));
}

TEST_F(Fishing, WhatIsNamedAfterTheWindowHasClosedIsInTheWarehouse) {
  visit();
  const double before = fishes();
  cast();
  pullBest();
  server.setDelay(1);
  pullBest();
  click("close");
  log.clear();
  frames(3);
  EXPECT_EQ(fishes(), before + 1);
  EXPECT_FALSE(seen("钓到啦"));
  EXPECT_THAT(log, testing::Not(Contains(testing::HasSubstr("hidden object"))));
}

TEST_F(Fishing, ARodThatComesLateLeavesTheFloatOut) {
  command(str("item ", glassRod, " 1"));
  visit();
  click("抛竿");
  ASSERT_TRUE(until([] { return is(State::Waiting); }, 5));
  window().RequestUseRod(glassRod);
  EXPECT_TRUE(until([] { return is(State::Pull); }, 10));
  EXPECT_EQ(window().currentRodId, glassRod);
}

TEST_F(Fishing, TheCollectionPaysWithTheNextRod) {
  constexpr int wooden = 7002;
  Reply unheard(server);
  progress(player, Counted::FishKnown, 6001, 3, unheard);
  visit();
  click("钓竿");
  click("木钓竿");
  click("去获取");
  frames(0.5f);
  EXPECT_TRUE(seen("redPoint"));
  EXPECT_TRUE(seen("3/3"));
  picture("fishing_reward");
  click("领取");
  frames(0.5f);
  EXPECT_EQ(bag.count(wooden), 1);
  EXPECT_TRUE(seen("<color=#f81213>3</color>/6")) << "the next step";
  EXPECT_FALSE(seen("领取"));
  click("去钓鱼");
  EXPECT_FALSE(seen("鱼类图鉴"));
  cast();
}

TEST_F(Fishing, NothingIsSaidOfTheCollectionBeforeItIsKnown) {
  visit();
  click("图鉴");
  frames(0.5f);
  server.setDelay(1);
  click("钓鱼奖励");
  frames(0.3f);
  for (const char* text : {"去钓鱼", "领取", "已完成"}) EXPECT_FALSE(seen(text)) << text;
  frames(2);
  EXPECT_TRUE(seen("去钓鱼"));
}

TEST_F(Fishing, OpensWithTheHandbookForWhoeverAsks) {
  MainButtonUi::_instance->openFishingPool(UBuildingManager::buildingforTypeDic.at(BuildingType::fishing),
                                           [] { window().OnClickHandBook(); });
  ASSERT_TRUE(until([] { return bool(seen("鱼类图鉴")); }, 5));
  EXPECT_TRUE(seen("未解锁"));
  EXPECT_TRUE(seen("----"));
  window().CloseHandBook();
  window().askAgain();
  frames(1);
  EXPECT_FALSE(seen("鱼类图鉴")) << "once is enough";
}

INSTANTIATE_TEST_SUITE_P(Fishing, SpendsOnce,
                         testing::Values(SpendingButton{
                             "Task", MSG::TaskGetRewardReq,
                             [](SpendsOnce& town) {
                               Reply unheard(town.server);
                               for (const int kind : {Counted::Fished, Counted::Caught})
                                 progress(town.player, kind, 6001, 30, unheard);
                               MainButtonUi::_instance->openFishingPool(
                                   UBuildingManager::buildingforTypeDic.at(BuildingType::fishing),
                                   [] { FishingWindow::instance->OnClickHandBook(true); });
                               town.until([&] { return bool(town.seen("领取")); }, 5);
                               town.click("知道了");
                               town.frames(1);
                             },
                             "领取",
                             [](SpendsOnce& town) {  // the upper one of two
                               const auto rows =
                                   FishingWindow::instance->object().inChildren<FishingTaskItem>();
                               town.click(rows[0]->object().findDeep("btnGet"));
                             }}),
                         SpendsOnce::name);
