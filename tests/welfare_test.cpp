// Presents: signing in by days, and time spent online.
#include "server/welfare.h"

#include "activity/ActivityManager.h"
#include "activity/OnLineCell.h"
#include "activity/WelfareManager.h"
#include "badges/RedDotDataMgr.h"
#include "engine/desktopPhone.h"
#include "engine/scripts.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "game/Welfare.pb.h"
#include "map/LoadingData.h"
#include "server/items.h"
#include "tests/support/town.h"
#include "ui/WindowManager.h"

class Welfare : public InTown {
 protected:
  Bag& bag = player.of<Bag>();

  void openTab(const char* tab) {
    if (!seen("newWelfareToggleGroup")) {
      click("btnSign");
      ASSERT_TRUE(until([] { return bool(seen("newWelfareToggleGroup")); }, 3));
      frames(0.6f);
    }
    click(tab);
    frames(0.4f);
  }
  // Claims and looks away from what came.
  void claim(const Ref<SceneObject>& place) {
    click(place);
    frames(1);
    MainButtonUi::_instance->CloseWindowUI(WindowType::BonusTip);
    frames(0.5f);
  }
  // Whether the player learns what it is. Then he lets go.
  bool hold(const Ref<SceneObject>& thing) {
    const Vec2 at = thing->inParents<Canvas>()->toScreen(thing->worldRect().center() + Vec2{0, 20});
    Input::touch(0, TouchPhase::Began, at);
    frames(0.6f);
    const bool told = bool(seen("messageTxt"));
    Input::touch(0, TouchPhase::Ended, at);
    frames(1);
    return told;
  }
  static Ref<SceneObject> part(const Ref<SceneObject>& cell, const char* name) {
    return cell->findDeep(name);
  }
};

TEST_F(Welfare, SignsInToday) {
  openTab("每日签到");
  const Ref<SceneObject> days = seen("days")->find("view/content");
  Ref<SceneObject> today, missed;
  for (const auto& day : days->children()) {
    if (part(day, "canReceive")->active()) today = day;
    if (part(day, "signature")->active()) missed = day;
  }
  ASSERT_TRUE(today);
  picture("welfare_month");
  EXPECT_FALSE(RedDotDataMgr::Main_Sign_Month_isRead);
  const auto before = bag.items;
  const auto held = [&] {
    double sum = 0;
    for (const auto& [id, item] : bag.items) sum += item.num;
    for (const auto& [id, item] : before) sum -= item.num;
    return sum;
  };
  click(today);
  frames(1);
  picture("welfare_signed");
  ASSERT_TRUE(part(today, "btnDouble")->active());
  EXPECT_EQ(part(today, "count")->get<Text>()->text(), str(held() / 2)) << "beside it stands x2";
  MainButtonUi::_instance->CloseWindowUI(WindowType::BonusTip);
  frames(0.5f);
  EXPECT_TRUE(part(today, "check")->active());
  EXPECT_TRUE(RedDotDataMgr::Main_Sign_Month_isRead);
  const double now = held();
  claim(today);
  EXPECT_EQ(held(), now) << "a day pays once";

  ASSERT_TRUE(missed);
  const double jewels = bag.count(Bag::Jewel);
  click(missed);
  frames(0.5f);
  picture("welfare_repair");
  claim(seen("确定"));
  EXPECT_TRUE(part(missed, "check")->active());
  EXPECT_NE(bag.count(Bag::Jewel), jewels);
}

TEST_F(Welfare, PaysForTimeOnline) {
  openTab("在线奖励");
  const Ref<SceneObject> first =
      seen("rewards")->find("view/content")->child(0).findDeep("canReceive")->parent();
  picture("welfare_online");
  EXPECT_FALSE(part(first, "canReceive")->active());
  ASSERT_TRUE(until([&] { return part(first, "canReceive")->active(); }, 70)) << "after a minute";
  EXPECT_FALSE(RedDotDataMgr::Main_Sign_OnLine_isRead);
  const double coins = bag.count(Bag::Coin);
  claim(part(first, "canReceive"));
  EXPECT_EQ(bag.count(Bag::Coin), coins + 200);
  EXPECT_TRUE(part(first, "Check")->active());
  EXPECT_TRUE(RedDotDataMgr::Main_Sign_OnLine_isRead);
  picture("welfare_online_paid");
}

TEST_F(Welfare, WhoGoesOnAtOnceMissesNothing) {
  openTab("七日奖励");
  const double coins = bag.count(Bag::Coin);
  server.setDelay(3);
  for (const auto& [tab, button] :
       {std::pair{"七日奖励", "btnGet"}, {"累签", "canReceiveImage"}, {"每日签到", "canReceive"}}) {
    click(tab);
    frames(0.3f);
    click(button);
    frames(0.3f);
  }
  server.setDelay(0);
  frames(6);
  EXPECT_EQ(bag.count(Bag::Coin), coins + 500 + 200);
  EXPECT_FALSE(WelfareManager::instance->waiting.contains(WelfareManager::Present::Daily));
}

TEST_F(Welfare, SevenDaysAndBoxes) {
  EXPECT_FALSE(RedDotDataMgr::Main_Welfare_isRead) << "a newcomer sees that something waits";
  openTab("七日奖励");
  picture("welfare_week");
  const double coins = bag.count(Bag::Coin);
  claim(part(seen("day1"), "btnGet"));
  EXPECT_EQ(bag.count(Bag::Coin), coins + 500);
  EXPECT_TRUE(part(seen("day1"), "checkImage")->active());

  openTab("累签");
  for (int day = 1; day <= 3; ++day) {
    claim(seen("第 " + std::to_string(day) + " 天")->parent());
    if (day == 1) picture("welfare_source");
    if (day < 3) server.setAhead(day * 86400);
    frames(4);  // the client hears the time, and asks anew on another day
  }
  EXPECT_TRUE(part(seen("box3"), "canReceiveImage")->active());
  picture("welfare_box");
  const double jewels = bag.count(Bag::Jewel);
  claim(seen("box3"));
  EXPECT_EQ(bag.count(Bag::Jewel), jewels + 5);

  openTab("七日奖励");
  picture("welfare_week_missed");
  DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });  // watched to the end
  claim(part(seen("day2"), "btnVideo"));
  ASSERT_TRUE(until([] { return part(seen("day2"), "checkImage")->active(); }, 3)) << "after a video";
}

// The town's clock says the 21st of September at first.
TEST_F(Welfare, TheSeventhDayAndTheNextMonthBeginAnew) {
  const auto pass = [this](int days) {
    server.setAhead(days * 86400);
    frames(4);  // the client hears the time, and asks anew on another day
  };
  openTab("七日奖励");
  pass(6);
  ASSERT_TRUE(part(seen("day7"), "btnGet")->active());
  EXPECT_TRUE(part(seen("day6"), "btnVideo")->active()) << "nobody has signed in before";
  claim(part(seen("day7"), "btnGet"));
  EXPECT_TRUE(part(seen("day7"), "checkImage")->active());
  pass(7);
  EXPECT_TRUE(part(seen("day1"), "btnGet")->active()) << "seven more days";

  openTab("每日签到");
  const auto day = [](int number) -> SceneObject& {
    return seen("days")->find("view/content")->child(number - 1);
  };
  pass(9);
  EXPECT_EQ(seen("titleNum")->get<Text>()->text(), "9");
  EXPECT_TRUE(part(day(30), "canReceive")->active());
  claim(day(30));
  pass(10);
  EXPECT_EQ(seen("titleNum")->get<Text>()->text(), "10");
  EXPECT_TRUE(part(day(1), "canReceive")->active());
  EXPECT_TRUE(day(31).active());
  EXPECT_FALSE(part(day(30), "check")->active()) << "that was last month";
  EXPECT_EQ(seen("remainderNum")->get<Text>()->text(), "3");
}

TEST_F(Welfare, SaysWhatARewardIsWhileItIsHeld) {
  const auto before = bag.items;
  openTab("七日奖励");
  EXPECT_TRUE(hold(seen("day1")));
  EXPECT_TRUE(hold(seen("day5")));
  openTab("累签");
  EXPECT_TRUE(hold(seen("第 1 天")->parent()));
  EXPECT_TRUE(hold(seen("box5")));
  EXPECT_EQ(bag.items.size(), before.size()) << "nothing was claimed";
  EXPECT_EQ(bag.count(Bag::Coin), before.at(Bag::Coin).num);
}

TEST_F(Welfare, MakesUpForMissedDaysWhileItCan) {
  openTab("每日签到");
  const auto makeUp = [this] {
    click(seen("补签")->parent()->parent());
    frames(0.5f);
    if (seen("确定")) claim(seen("确定"));
  };
  command("item 1 " + std::to_string(-int(bag.count(Bag::Jewel))));
  makeUp();
  EXPECT_TRUE(wasTold("余额不足"));
  EXPECT_EQ(seen("remainderNum")->get<Text>()->text(), "3");
  command("item 1 100");
  for (int i = 0; i < 3; ++i) makeUp();
  EXPECT_EQ(seen("remainderNum")->get<Text>()->text(), "0");
  const auto before = bag.count(Bag::Jewel);
  makeUp();
  EXPECT_TRUE(seen("已无补签次数"));
  EXPECT_EQ(bag.count(Bag::Jewel), before);
}

TEST_F(Welfare, TabsFollowWhatTheServerOffers) {
  openTab("在线奖励");
  protocol::SginTypeListRes offer;
  push(offer);
  EXPECT_FALSE(seen("每日签到"));
  click("在线奖励");
  frames(0.3f);
  EXPECT_TRUE(seen("rewards")) << "the only tab can be chosen again";
}

TEST_F(Welfare, DoesNotComeBackToWhoClosesItBeforeTheAnswer) {
  server.setDelay(2);
  click("btnSign");
  frames(1);
  click("close");
  frames(1);
  EXPECT_FALSE(until([] { return bool(seen("newWelfareToggleGroup")); }, 5));
}

class WelfareGreeting : public Welfare {
 protected:
  void SetUp() override {
    greetWithPresents(server);
    Welfare::SetUp();
  }
};

TEST_F(WelfareGreeting, OpensByItselfOnceADay) {
  const auto open = [] { return bool(seen("newWelfareToggleGroup")); };
  ASSERT_TRUE(until(open, 15));
  frames(1);
  picture("welfare_greeting");
  MainButtonUi::_instance->CloseWindow(WindowType::Welfare, nullptr);
  ASSERT_TRUE(until([&] { return !open(); }, 3));
  const auto arrive = [] {  // as with another login
    WelfareManager::autoShow = false;
    LoadingData::SendReadyToAccessMessage(0);
  };
  arrive();
  EXPECT_FALSE(until(open, 2));
  server.setAhead(24 * 3600);
  frames(8);
  EXPECT_FALSE(open()) << "midnight disturbs nobody";
  arrive();
  EXPECT_TRUE(until(open, 2));
}

TEST_F(Welfare, WritesTimes) {
  const std::pair<int, const char*> needed[] = {
      {60, "1分钟"}, {3600, "60分钟"}, {3601, "1小时"}, {5400, "1小时"}};
  for (const auto& [seconds, text] : needed) EXPECT_EQ(OnLineCell::needed(seconds), text);
  const std::pair<int, const char*> left[] = {{120, "2:0"}, {75, "1:15"}, {65, "1:5"}, {59, "59"}, {0, "0"}};
  for (const auto& [seconds, text] : left) EXPECT_EQ(OnLineCell::countDown(seconds), text);
}

// The town is built by whoever waits for the list.
TEST_F(Welfare, AWindowThatCannotBeMadeDoesNotStopTheList) {
  Scripts scripts;
  for (const char* fails :
       {"MainButtonUi.UpdateWelfare", "MainButtonUi.InitActiveTicket", "WelfareManager.InitPanelStates"}) {
    SCOPED_TRACE(fails);
    scripts.run(str("hotfix('", fails, "', function(self) error('no window') end)"), "");
    bool called = false;
    ActivityManager::activityDic.clear();
    ActivityManager::requestActivities("", [&] { called = true; });
    frames(0.5f);
    EXPECT_TRUE(called);
    EXPECT_TRUE(ActivityManager::activityDic.contains(201));
    EXPECT_THAT(log, testing::Contains(testing::HasSubstr("no window")));
    log.clear();
    scripts.run(str("hotfix('", fails, "', nil)"), "");
  }
}

TEST_F(Welfare, WhoOnlyLooksAtADayDoesNotClaimIt) {
  openTab("每日签到");
  Ref<SceneObject> today;
  for (const auto& day : seen("days")->find("view/content")->children())
    if (part(day, "canReceive")->active()) today = day;
  ASSERT_TRUE(today);
  EXPECT_TRUE(hold(today)) << "what it brings";
  EXPECT_TRUE(part(today, "canReceive")->active());
}
