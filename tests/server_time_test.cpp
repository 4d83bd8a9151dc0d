// Clocks are wrong at times, and people travel: the server's days and waits go on.
#include "engine/http.h"
#include "engine/time.h"
#include "server/calendar.h"
#include "server/cards.h"
#include "server/items.h"
#include "server/notices.h"
#include "tests/support/served.h"

using testing::HasSubstr;

class ServerTime : public Served {
 protected:
  static constexpr int64_t noon = 1'790'000'000'000, day = 86'400'000;
  Visitor me{"xiaomai"};

  void SetUp() override { begin(noon); }
  void begin(int64_t clock) {
    Clock::drive(clock);
    start();
    logIn(me);
  }
  void liveIn(const char* zone) {
    setenv("TZ", zone, true);
    tzset();
  }
  void TearDown() override {
    unsetenv("TZ");
    tzset();
  }
};

// A clock that was ahead is put right, in the night or while the server runs.
TEST_F(ServerTime, GoesOnWhenTheClockIsPutRight) {
  for (const bool atNight : {true, false}) {
    SCOPED_TRACE(atNight);
    begin(noon + 90 * day);
    server->serve([&] {
      for (auto& [id, held] : player(me).of<Bag>().items) held.num = 5000;
    });
    ask(me, "PortSendReq buildingId: $2301 portId: 1");
    ask(me, "ShopGoodsReq buildingId: $501");
    EXPECT_THAT(ask(me, "SginBaseRewardReq signGroup: 11 signNum: 1"), HasSubstr("ItemShowRes"));
    atNight ? begin(noon) : Clock::setLocal(noon);
    EXPECT_THAT(ask(me, "PortListReq buildingId: $2301"), HasSubstr("state: 2"));
    Clock::advance(61);
    EXPECT_THAT(ask(me, "PortListReq buildingId: $2301"), testing::Not(HasSubstr("state: 2")))
        << "the ship is back";
    Clock::advance(86400);
    EXPECT_THAT(ask(me, "SginBaseRewardReq signGroup: 11 signNum: 2"), HasSubstr("ItemShowRes"));

    // Nobody plays for three days, and they have passed then.
    const int64_t before = server->millis();
    begin(Clock::localMillis() + 3 * day);
    EXPECT_EQ(server->millis(), before + 3 * day);
    server.reset();
    std::filesystem::remove(dataFolder() / "town.db");
  }
}

// The server runs while the clock is weeks ahead, and nobody gets further than to the login.
TEST_F(ServerTime, ATimeInWhichNobodyPlaysTakesNothingAway) {
  server->serve([&] {
    Reply reply(*server);
    bringCard(player(me), 100201, reply);
  });
  me.client = nullptr;
  Clock::drive(noon + 42 * day);
  start();
  for (const char* question : {"/orlith/account/channel/towns", "/velmora/route/listNotice"})
    EXPECT_TRUE(Http::sendNow({server->address() + question}).ok());
  begin(noon + day);
  EXPECT_EQ(server->millis(), Clock::localMillis());
  EXPECT_THAT(ask(me, "MonthlyCardInfoReq"), HasSubstr("Res state: 1 "));
}

TEST_F(ServerTime, AVideoThatComesBackAfterMidnightIsYesterdays) {
  ask(me, "RewardAdStartReq adId { moduleId: 20 } checkCode: 7");
  ask(me, "RewardAdEndReq checkCode: 7");
  Clock::advance(86400);
  ask(me, "BuildingAccelerateReq id: $201 index: 1 repayType: 1");  // there is nothing to hasten
  EXPECT_THAT(ask(me, "RewardAdNumReq adId { moduleId: 20 }"), HasSubstr("num: 5"));
}

// A machine whose battery is empty begins in an old year, until it has asked for the time.
TEST_F(ServerTime, AYearThatWasOldForAMomentTakesNoCardAway) {
  server->serve([&] {
    Reply reply(*server);
    bringCard(player(me), 100201, reply);
  });
  for (const bool atNight : {true, false}) {
    SCOPED_TRACE(atNight);
    begin(noon - 6000 * day);
    EXPECT_THAT(ask(me, "MonthlyCardInfoReq"), HasSubstr("Res state: 1 "));
    Clock::advance(7200);
    ask(me, "MonthlyCardInfoReq");
    atNight ? begin(noon + 2 * 3'600'000) : Clock::setLocal(noon + 2 * 3'600'000);
    EXPECT_THAT(ask(me, "MonthlyCardInfoReq"), HasSubstr("Res state: 1 "));
    EXPECT_EQ(server->millis(), Clock::localMillis());
  }
}

// A clock that is some hours ahead is put right while somebody plays.
TEST_F(ServerTime, TimeOnlineIsNeverTakenBack) {
  const auto play = [&] {
    for (int i = 0; i < 8; ++i) ask(me, "KeepAliveClientReq"), Clock::advance(5);
    return ask(me, "OnlineRewardBaseShowReq");
  };
  EXPECT_THAT(play(), HasSubstr("onelineTime: 40"));
  Clock::setLocal(Clock::localMillis() - 3 * 3'600'000);
  EXPECT_THAT(play(), HasSubstr("onelineTime: 80"));
}

// Shortly after midnight the player flies west, where it is yesterday.
TEST_F(ServerTime, NobodyIsPaidTwiceForTravelling) {
  liveIn("CST-8");
  begin(beginOf(dayOf(noon) + 1) + 60'000);
  server->serve([&] {
    Reply reply(*server);
    bringCard(player(me), 100201, reply);
  });
  const auto collect = [&](int day) {
    for (const std::string& request :
         {str("SginBaseRewardReq signGroup: 11 signNum: ", day),
          str("SginBaseRewardReq signGroup: 12 signNum: ", day),
          std::string("PayOrderTryTolvanReq payOrderModelId: 6221"), std::string("MonthlyGetRewardReq"),
          std::string("TaskGetRewardReq taskId: 11010")})
      ask(me, request);
    return bag(me);
  };
  const auto before = bag(me), first = collect(1);
  EXPECT_NE(first, before);
  liveIn("UTC0");
  EXPECT_EQ(collect(2), first);
  EXPECT_THAT(ask(me, "MonthlyCardInfoReq"), HasSubstr("state: 1 }")) << "and nothing is offered";
  liveIn("CST-8");
  EXPECT_EQ(collect(2), first);
  Clock::advance(86400);
  EXPECT_NE(collect(2), first);
}

// The season's market comes again every year, with its present.
TEST_F(ServerTime, EachSeasonHasItsPresent) {
  const auto claim = [&] {
    const std::string news = ask(me, "NoticeHandleReq id: 1 state: 3");
    return news.find("ItemShowRes") != news.npos;
  };
  for (int year = 0; year < 3; ++year) {
    server->serve([&] { announceEvents(*server); });
    EXPECT_TRUE(claim()) << year;
    EXPECT_FALSE(claim()) << year;
    begin(Clock::localMillis() + 365 * day);
  }
}
