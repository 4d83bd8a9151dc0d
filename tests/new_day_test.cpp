// What begins anew by itself, with a day, a festival or a season: a game that is open follows.
#include "activity/ActiveTicket.h"
#include "activity/ActivityManager.h"
#include "badges/RedDotDataMgr.h"
#include "building/BuffManager.h"
#include "engine/time.h"
#include "game/ActivityMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "main/MainMenuManager.h"
#include "market/MarketSceneUI.h"
#include "minigame/hub/MiniGameEntryNew.h"
#include "minigame/hub/MiniGamePanel.h"
#include "server/activities.h"
#include "server/calendar.h"
#include "server/cards.h"
#include "server/heroes.h"
#include "server/items.h"
#include "server/mail.h"
#include "server/notices.h"
#include "server/passes.h"
#include "server/player.h"
#include "server/scores.h"
#include "server/tables.h"
#include "server/videos.h"
#include "tests/support/town.h"
#include "tests/support/windows.h"
#include "ui/WindowManager.h"

class NewDay : public InTown {
 protected:
  static constexpr int64_t second = 1000, day = 86400 * second;
  static constexpr int peach = 201020;  // a piece of which the server exchanges so many a day
  Bag& bag = player.of<Bag>();
  int level = player.of<Profile>().level = 40;  // opens every window

  void SetUp() override {
    for (const auto& recipe : Tables::rows("t_synthesis")) bag.items[recipe["F_item_id"]];
    bag.items[peach];
    for (auto& [id, held] : bag.items) held.num = std::max(held.num, 5000.0);
    bag.capacity = 1'000'000;
    InTown::SetUp();
  }
  static MainButtonUi& main() { return *MainButtonUi::_instance; }
  long asked(const std::string& request) { return std::ranges::count(log, "发送消息：" + request); }

  // The client hears the time within three seconds.
  void comeTo(int64_t millis) {
    server.setAhead(double(millis - Clock::localMillis()) / second);
    frames(4);
  }
  void comeToEvening() { comeTo(endOfDay(server.millis()) - 30 * second); }
  void comeToMorning() { frames(95); }  // every game has followed by then
  // For what the server tells by itself.
  void tell(void (*deed)(Player&, Reply&)) {
    server.serve([&] {
      Reply reply(server);
      deed(player, reply);
    });
  }
  void close() {
    main().CloseAllWnd();
    frames(1);
  }
};

TEST_F(NewDay, LeavesNoWindowWithYesterday) {
  using W = WindowType;
  tell([](Player& player, Reply& reply) { bringCard(player, 100201, reply); });
  const struct {
    int window;
    std::function<void()> open, deed;
  } all[] = {
      {W::HeroEmploy, [] { main().openEmploy(); },
       [&] { player.of<Roster>().drawn = 100, player.of<Roster>().day = dayOf(server.millis()); }},
      {W::Task, [] { main().openTask(nullptr); },
       [&] { tell([](Player& player, Reply& reply) { addScore(player, 5, 30, reply); }); }},
      {W::Shop, [] { main().openShop(nullptr); },
       [] { ask("UseNumBugReq moduleId: 1004 buildingId: $501"); }},
      {W::MonthlyCardWnd, [] { main().OpenMonthlyCard(); }, [] { ask("MonthlyGetRewardReq"); }},
      {W::Port, [] { main().openPort(); }, [] { ask("PortResetReq buildingId: $2301 portId: 2"); }},
      {W::Express, [] { main().openExpress(); }, [] { ask("ExpressGetReq buildingId: $2101 expressId: 1"); }},
      {W::Welfare, [] { main().ShowWelfare(); }, [] { ask("SginBaseRewardReq signGroup: 12 signNum: 1"); }},
      {W::SnowseasonWnd, [] { main().openSnowSeasonWnd(); }, [] { ask("TaskGetRewardReq taskId: 81005"); }},
      {W::Market,
       [this] {
         main().OpenMarket(nullptr);
         frames(2);
         MarketSceneUI::instance->OpenMarketJar();
       },
       [&] {
         constexpr int more = 100;
         player.of<Videos>().left[more] = 2;
         player.of<Videos>().day = dayOf(server.millis());
       }},
      {W::Inventory,
       [this] {
         main().openInventory();
         frames(1.5f);
         InventoryManager::instance->onItemClick(peach, 20);
       },
       [] { ask(str("ActivityItemExchangeReq imteId: ", peach, " num: 1")); }},
  };
  for (const auto& [window, open, deed] : all) {
    SCOPED_TRACE(window);
    const auto opens = [&, open = open, window = window] {
      close();
      open();
      frames(5);
      return lookAt(window);
    };
    comeToEvening();
    deed();
    frames(1);
    const Seen evening = opens();
    const long groups = asked("SginGroupListReq");
    comeToMorning();
    const Seen now = lookAt(window);
    EXPECT_NE(now, evening);
    EXPECT_EQ(asked("SginGroupListReq") - groups, window == W::Welfare ? 3 : 0) << "once";
    EXPECT_THAT(difference(now, opens()), testing::IsEmpty());
  }
}

TEST_F(NewDay, EachGameFollowsAtAMomentOfItsOwn) {
  comeToEvening();
  const int64_t midnight = endOfDay(server.millis()) / second;
  const int own = Tarn::UserData::userId;
  std::set<int64_t> moments;
  for (int other = 0; other < 60; ++other) {
    Tarn::UserData::userId = own + other;
    moments.insert(ActivityManager::nextTurn());
  }
  Tarn::UserData::userId = own;
  EXPECT_EQ(moments.size(), 60);
  EXPECT_GT(*moments.begin(), midnight);
  EXPECT_LE(*moments.rbegin(), midnight + 62);
}

TEST_F(NewDay, AsksForEachThingOnce) {
  server.setDelay(0);  // two that ask for the same at one moment are one only where nothing is late
  const std::pair<std::string, std::function<void()>> all[] = {
      {"no window", [] {}},
      {"port", [] { main().openPort(); }},
      {"express", [] { main().openExpress(); }},
      {"train", [] { main().openTrain(); }},
      {"recommended tasks", [] { main().OpenRecomTask(); }},
      {"mayor's task", [] { main().OpenMasterStroke(); }},
      {"friends", [] { main().showFriendWnd(); }},
      {"goods", [] { main().openChargeWnd(); }},
      {"pass", [] { main().OpenActiveTicket(); }},
  };
  for (const auto& [name, open] : all) {
    SCOPED_TRACE(name);
    close();
    comeToEvening();
    const int64_t midnight = endOfDay(server.millis());
    open();
    ASSERT_TRUE(until([&] { return server.millis() > midnight + 2 * second; })) << "what ends now is told";
    const size_t before = log.size();
    comeToMorning();
    std::map<std::string, int> answers;
    for (size_t i = before; i < log.size(); ++i)
      if (log[i].starts_with("< ") && !log[i].starts_with("< KeepAlive")) ++answers[log[i]];
    EXPECT_GT(answers.size(), 10);
    for (const auto& [answer, times] : answers) EXPECT_EQ(times, 1) << answer;
  }
}

TEST_F(NewDay, AlsoComesWhileThePhoneSleeps) {
  for (const int seconds : {60, 3600}) {  // the line stands, or breaks
    SCOPED_TRACE(seconds);
    comeToEvening();
    player.of<Roster>().drawn = 100;
    player.of<Roster>().day = dayOf(server.millis());
    main().openEmploy();
    frames(5);
    EXPECT_THAT(lookAt(WindowType::HeroEmploy), testing::Contains(testing::HasSubstr("100/100")));
    Clock::advance(seconds);
    comeToMorning();
    EXPECT_THAT(lookAt(WindowType::HeroEmploy), testing::Contains(testing::HasSubstr(">0/100")));
    close();
  }
}

TEST_F(NewDay, BadgesFollow) {
  using Data = RedDotDataMgr;
  comeToEvening();
  std::time_t now = server.millis() / second;
  for (const auto& [group, number] : {std::pair{11, 1}, {12, 1}, {13, std::localtime(&now)->tm_mday}})
    ask(str("SginBaseRewardReq signGroup: ", group, " signNum: ", number));
  ask("TaskGetRewardReq taskId: 11010");
  tell([](Player& player, Reply& reply) { addScore(player, 5, 30, reply); });
  ActivityManager::requestActivities("", nullptr);
  frames(1);
  EXPECT_TRUE(Data::Main_Welfare_isRead && Data::Main_Task_isRead);
  EXPECT_FALSE(Data::Main_DailyProgress_isRead) << "a reward waits";
  close();
  comeToMorning();
  EXPECT_FALSE(Data::Main_Welfare_isRead || Data::Main_Task_isRead) << "the day has its presents";
  EXPECT_TRUE(Data::Main_DailyProgress_isRead) << "and yesterday's are gone";
}

TEST_F(NewDay, NobodyPaysForATicketWithWhatHeHasNotSeen) {
  using W = WindowType;
  comeToEvening();
  const auto opens = [&] {
    close();
    main().OpenMiniGamesEntryNew();
    frames(2);
    MainButtonUi::opened<MiniGameEntryNew>(W::MiniGamesEntryNew)->UpdateSideMenu(MiniGameEntryNew::Tickets);
    frames(2);
    return lookAt(W::MiniGamesEntryNew);
  };
  const auto take = [&] {  // from the first of the list
    const auto window = MainButtonUi::opened<MiniGameEntryNew>(W::MiniGamesEntryNew);
    click(window->object().findDeep("miniGameTicketManager")->findDeep("content")->child(0).find("btnGet"));
  };
  opens();
  const auto before = bag.items;
  server.setAhead(double(endOfDay(server.millis()) - Clock::localMillis()) / second);
  take();
  for (const auto& [item, held] : before) EXPECT_EQ(bag.count(item), held.num) << item;
  frames(10);
  const Seen now = lookAt(W::MiniGamesEntryNew);
  EXPECT_THAT(difference(now, opens()), testing::IsEmpty());
  take();
  frames(1);
  EXPECT_GT(bag.count(112), before.at(112).num) << "that was seen";
}

TEST_F(NewDay, ALetterThatExpiresInTheOpenBoxSaysSo) {
  MailBag& mail = player.of<MailBag>();
  mail.opened = true;
  mail.letters = {{.id = 1, .title = "礼物", .rewards = {{1, 5}}, .expires = server.millis() + 20 * second}};
  main().showMailBox();
  frames(2);
  EXPECT_TRUE(seen("礼物"));
  frames(20);
  const double jewels = bag.count(1);
  click("btnMailBonusGet");
  frames(1);
  EXPECT_TRUE(seen("邮件已过期"));
  EXPECT_FALSE(seen("礼物"));
  EXPECT_EQ(bag.count(1), jewels);
}

TEST_F(NewDay, APassThatEndsMakesRoomForTheNext) {
  constexpr int coin = 2;
  const double coins = bag.count(coin);
  for (int season = 1; season <= 2; ++season) {
    main().OpenActiveTicket();
    frames(2);
    click(ActiveTicket::instance->object()
              .findDeep("itemContent")
              ->child(0)
              .findDeep("normalObj")
              ->findDeep("take"));
    frames(2);
    EXPECT_EQ(bag.count(coin), coins + 200 * season);
    if (season == 2) break;
    click("收下");
    comeTo(openingOf(server.millis()).to - 5 * second);
    frames(70);
    EXPECT_TRUE(MainMenuManager::instance->btnActiveTicket->active());
    EXPECT_TRUE(MainButtonUi::opened<ActiveTicket>(WindowType::ActiveTicket)) << "it is still open";
  }
}

TEST_F(NewDay, EachFestivalOfThePortHasItsChests) {
  constexpr int coin = 2;
  double coins = bag.count(coin);
  for (int festival = 1; festival <= 2; ++festival, comeTo(openingOf(server.millis()).to)) {
    SCOPED_TRACE(festival);
    const auto claim = [&] {
      ask("ScoreRewardReq activityId: 1 score: 10");
      frames(1);
      return bag.count(coin) - coins;
    };
    EXPECT_EQ(claim(), 0) << "it has just begun";
    tell([](Player& player, Reply& reply) { addScore(player, 1, 10, reply); });
    EXPECT_EQ(claim(), 500);
    EXPECT_EQ(claim(), 500) << "once";
    coins = bag.count(coin);
  }
}

TEST_F(NewDay, BringsItsHelp) {
  constexpr int64_t hour = 3600;
  const auto helped = [] {  // for how long yet
    int64_t left = 0;
    for (const auto& buff : BuffManager::buffList)
      left = std::max(left, buff->endTime - Net::Connection::now());
    return left;
  };
  comeToEvening();
  EXPECT_LT(helped(), hour) << "this day's is over";
  comeToMorning();
  EXPECT_GT(helped(), hour);
}

TEST_F(NewDay, SnowMeltsInMarch) {
  constexpr int64_t lastOfFebruary = 20877;
  comeTo(beginOf(lastOfFebruary + 1) - 30 * second);
  EXPECT_TRUE(until([] { return bool(seen("snowEffectNode")); }, 10));
  comeToMorning();
  EXPECT_FALSE(seen("snowEffectNode"));
}

TEST_F(NewDay, EverySeasonHasItsMarket) {
  announceEvents(server);
  ask("NoticeHandleReq id: 1 state: 3");
  frames(1);
  EXPECT_TRUE(RedDotDataMgr::Main_Notice_isRead);
  comeTo(server.millis() + 75 * day);  // to December
  frames(5);
  EXPECT_FALSE(RedDotDataMgr::Main_Notice_isRead);
  main().checkEventNotice(false);
  frames(2);
  EXPECT_TRUE(seen("暖冬市集"));
}
