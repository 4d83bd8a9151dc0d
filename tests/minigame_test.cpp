// What the mini games share: the windows that open them, vitality and tickets, points and their rewards.
#include "core/tip.h"
#include "engine/button.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "game/SmallGame.pb.h"
#include "minigame/gamePace.h"
#include "minigame/hub/MiniGameEntry.h"
#include "minigame/hub/MiniGameFront.h"
#include "minigame/hub/MiniGameFrontNew.h"
#include "minigame/hub/MiniGameMain.h"
#include "minigame/hub/MiniGameOption.h"
#include "minigame/hub/MiniGameTaskClient.h"
#include "net/ClientSocket.h"
#include "net/msg.h"
#include "server/items.h"
#include "server/minigames.h"
#include "server/player.h"
#include "tests/support/town.h"
#include "ui/GetItemId.h"
#include "ui/WindowManager.h"

class MiniGames : public InTown {
 protected:
  static constexpr int coin = 2, ticket = 112, cauldron = 3, minesweeper = 4, grab = 6;
  Bag& bag = player.of<Bag>();

  static BaseWindow& window(int type) { return *MainButtonUi::Window.at(type); }
  static MiniGameEntry& entry() { return *window(WindowType::MiniGamesEntry).get<MiniGameEntry>(); }
  static SceneObject& part(int type, const char* name) { return *window(type).object().findDeep(name); }
  static MiniGameFront& front() { return *MiniGameFront::instance; }
  static MiniGameFrontNew& ticketFront() { return *MiniGameFrontNew::instance; }

  void openVitality() {
    MainButtonUi::_instance->OpenMiniGamesEntry();
    ASSERT_TRUE(until([] { return MiniGameFront::instance && front().initover; }, 5));
    frames(0.5f);
  }
  void openTickets() {
    MainButtonUi::_instance->OpenMiniGamesEntryNew();
    ASSERT_TRUE(until([] { return MiniGameFrontNew::instance && ticketFront().initover; }, 5));
    frames(0.5f);
  }
  void choose(const char* game) {
    click(game);
    ASSERT_TRUE(until([] { return front().initover; }, 5));
    frames(0.5f);
  }
  static bool connected() { return Net::Connection::socket()->isConnected(); }
  static bool loggedIn() { return connected() && Net::Connection::socket()->loginAnswered(); }
  void breakLine() {
    server.game().drop();
    ASSERT_TRUE(until([&] { return !connected(); }, 15) && until(connected, 15));
    frames(5);
  }
  // A game without rules of its own, in the place of a real one.
  MiniGameMain& play(int id) {
    MiniGameMain& game = part(WindowType::MiniGamesEntry, "gameContent").addChild("game").add<MiniGameMain>();
    game.startGame(id, front().stage, &entry());
    return game;
  }
};

TEST_F(MiniGames, EachWindowShowsTheGamesThatItCanOpen) {
  const Ref<SceneObject> badge = seen("btnMiniGames")->findDeep("badge");
  EXPECT_TRUE(badge->active()) << "there are new games";
  click("抓抓乐");
  ASSERT_TRUE(until([] { return MiniGameFrontNew::instance && ticketFront().initover; }, 5));
  frames(0.6f);
  picture("minigame_tickets");
  EXPECT_TRUE(seen("抓抓乐"));
  EXPECT_FALSE(seen("东北大锅"));
  click("体力游戏");
  ASSERT_TRUE(until([] { return MiniGameFront::instance && front().initover; }, 5));
  frames(0.6f);
  picture("minigame_vitality");
  EXPECT_FALSE(seen("抓抓乐"));
  EXPECT_EQ(front().gameId, cauldron);
  EXPECT_TRUE(seen("体力已满"));
  choose("小心地雷");
  picture("minigame_mines");
  EXPECT_EQ(front().gameId, minesweeper);
  EXPECT_EQ(entry().GetGameData().size(), 5u);
  EXPECT_EQ(entry().getScoreId(minesweeper), 11);
  EXPECT_EQ(entry().getScoreId(grab), -1);
  click("close");
  frames(0.6f);
  EXPECT_TRUE(seen("btnBuild")) << "one window was left, and has closed";
  EXPECT_FALSE(MainButtonUi::_instance->uiusing);
  EXPECT_FALSE(badge->active());
}

TEST_F(MiniGames, OpenByThemselvesOnceOnADevice) {
  for (const bool opens : {true, false}) {
    MainButtonUi::_instance->CheckMiniGamesEntry();
    frames(1);
    EXPECT_EQ(bool(seen("东北大锅")), opens);
    MainButtonUi::_instance->CloseWindowUI(WindowType::MiniGamesEntry);
    frames(1);
    EXPECT_FALSE(MainButtonUi::_instance->uiusing);
  }
}

// Their button comes with a level, and whoever builds by then goes on with that.
TEST_F(MiniGames, OpenByThemselvesWhenThePlayerIsIdle) {
  MainButtonUi::_instance->OpenGenrepanel();
  findMiniGames();
  frames(4);
  EXPECT_FALSE(seen("东北大锅"));
  click("close");
  for (int turn = 0; turn < 4; ++turn) {
    moveMap(turn);
    EXPECT_FALSE(seen("东北大锅")) << "he moves the map";
  }
  frames(2);
  EXPECT_TRUE(seen("东北大锅"));
}

TEST_F(MiniGames, StayClosedOnceThePlayerHasSeenThem) {
  findMiniGames();
  openVitality();
  click("close");
  frames(1);
  EXPECT_FALSE(until([] { return bool(seen("东北大锅")); }, 5));
}

// He has reached their level and ended the program before they could show themselves.
class NewMiniGames : public InTown {
 protected:
  int level = player.of<Profile>().level = 11;
};
TEST_F(NewMiniGames, OpenAfterTheNextLogin) {
  EXPECT_TRUE(until([] { return bool(seen("东北大锅")); }, 10));
}

TEST_F(MiniGames, APlayTakesVitalityWhichComesBack) {
  openVitality();
  MiniGameMain& game = play(cauldron);
  for (int left = 4; left >= 0; --left) {
    game.sendStartGame(5);
    frames(0.2f);
    EXPECT_EQ(front().vitnum, left);
  }
  game.sendStartGame(1);
  game.quitGame();
  frames(0.2f);
  EXPECT_EQ(front().vitnum, 0);
  game.object().destroy();
  click("开始");
  EXPECT_TRUE(seen("体力不足"));
  picture("minigame_tired");
  EXPECT_TRUE(until([] { return front().vitnum == 1; }, 181));
}

TEST_F(MiniGames, PointsBringTheirRewardOnceAndAWonStageTheNext) {
  constexpr int own = 99;
  addMiniGame(own, {.stages = 2,
                    .rewards = {{50, {{coin, 300}}}, {500, {{coin, 1}}}},
                    .points = [](int, bool, const std::string& told) { return std::atoi(told.c_str()); }});
  openVitality();
  MiniGameMain& game = play(own);
  front().gameId = own;
  const double coins = bag.count(coin);
  const struct {
    const char* what;
    bool paid, won;
    int stage, gained;
  } cases[] = {{"nobody has paid for it", false, true, 1, 0},
               {"lost", true, false, 1, 0},
               {"won", true, true, 2, 300},
               {"there is no third stage", true, true, 2, 300}};
  for (const auto& [what, paid, won, stage, gained] : cases) {
    SCOPED_TRACE(what);
    if (paid) game.sendStartGame(1);
    game.sendEndGame("30", won);
    frames(0.5f);
    EXPECT_EQ(front().stage, stage);
    EXPECT_EQ(bag.count(coin), coins + gained);
  }
}

TEST_F(MiniGames, TheOptionPanelOffersWhatTheGameAllows) {
  openVitality();
  int cancelled = 0, confirmed = 0, left = 0;
  const struct {
    int type;
    const char* picture;
    const char* confirm;
    bool score, goesOn;
  } cases[] = {{MiniGameOption::FINISH, "minigame_finish", "下一关", true, false},
               {MiniGameOption::REVIVE, "minigame_revive", "复活", false, false},
               {MiniGameOption::FAIL, "minigame_fail", "重新挑战", false, false},
               {MiniGameOption::PAUSE, "minigame_pause", "重新挑战", false, true}};
  for (const auto& [type, name, confirm, score, goesOn] : cases) {
    SCOPED_TRACE(name);
    entry().showOptionMenu(type, toValue(120), [&] { ++cancelled; }, [&] { ++left; }, [&] { ++confirmed; });
    frames(0.3f);
    picture(name);
    EXPECT_EQ(bool(seen("120")), score);
    for (const char* text : {"下一关", "复活", "重新挑战"})
      EXPECT_EQ(bool(seen(text)), text == std::string(confirm));
    click(confirm);
    click("离开");
    press({60, 60});
    EXPECT_EQ(bool(seen(confirm)), !goesOn) << "beside the panel only a paused game goes on";
  }
  EXPECT_EQ(cancelled, 1);
  EXPECT_EQ(confirmed, 4);
  EXPECT_EQ(left, 4);
}

TEST_F(MiniGames, GoodsBecomeTickets) {
  command(str("item ", ticket, " ", -int(bag.count(ticket))));
  openTickets();
  click("开始");
  EXPECT_TRUE(seen("门票不足"));
  click("领门票");
  frames(0.5f);
  SceneObject& tasks = *part(WindowType::MiniGamesEntryNew, "miniGameTicketManager").findDeep("content");
  const auto rows = [&] {
    return std::ranges::count_if(tasks.children(), [](auto& row) { return row->active(); });
  };
  const auto wish = [&](int row) -> SceneObject& { return tasks.child(row).child(0).child(0); };
  picture("minigame_tasks");
  const int last = int(rows()) - 1, item = wish(0).get<GetItemId>()->itemId;
  ASSERT_GT(last, 0);
  command(str("item ", item, " ", -int(bag.count(item))));
  click("活动预告");
  frames(0.5f);
  picture("minigame_preview");
  EXPECT_TRUE(seen("正在进行"));
  EXPECT_TRUE(seen("即将开放"));
  click("领取门票");
  frames(0.5f);
  EXPECT_NE(wish(0).get<GetItemId>()->itemId, item) << "what can be done comes first";
  EXPECT_TRUE(tasks.child(0).find("btnGet")->get<Button>()->interactable);
  EXPECT_FALSE(tasks.child(last).find("btnGet")->get<Button>()->interactable);
  const int given = wish(0).get<GetItemId>()->itemId;
  const double before = bag.count(given);
  click(tasks.child(0).find("btnGet"));
  frames(1);
  EXPECT_GT(bag.count(ticket), 0);
  EXPECT_LT(bag.count(given), before);
  EXPECT_EQ(rows(), last);
  picture("minigame_ticket");
}

TEST_F(MiniGames, AStageThatIsWonAfterABreakCounts) {
  openVitality();
  MiniGameMain& game = play(cauldron);
  game.sendStartGame(1);
  frames(0.5f);
  breakLine();
  front().requestGameData();  // as when vitality has come back
  frames(0.5f);
  game.sendEndGame(R"([{"itemNum": 30}])", true);
  frames(0.5f);
  EXPECT_EQ(front().stage, 2);
}

TEST_F(MiniGames, AStageIsPaidOnceAndCountsWhereverTheLineBreaks) {
  enum Moment { BeforeIt, InIt, WhileItIsPaid };
  openVitality();
  MiniGameMain& game = play(cauldron);
  for (const Moment breaks : {BeforeIt, InIt, WhileItIsPaid}) {
    SCOPED_TRACE(breaks);
    const int stage = front().stage, vitality = front().vitnum;
    if (breaks == WhileItIsPaid) server.setDelay(1);
    if (breaks != BeforeIt) game.sendStartGame(1);
    frames(breaks == InIt ? 1 : 0.2f);
    server.game().drop();
    ASSERT_TRUE(until([&] { return !connected(); }, 15));
    server.setDelay(0);
    if (breaks == BeforeIt) game.sendStartGame(1);
    game.sendEndGame(R"([{"itemNum": 30}])", true);
    ASSERT_TRUE(until(connected, 15));
    frames(5);
    EXPECT_EQ(front().stage, stage + 1);
    EXPECT_EQ(front().vitnum, vitality - 1);
  }
}

// The cauldron tells no end of it.
TEST_F(MiniGames, ALostStageIsPaidAnewWhileTheLineIsDown) {
  openVitality();
  MiniGameMain& game = play(cauldron);
  game.sendStartGame(1);
  MiniGameTaskClient::sendTask(cauldron, MiniGameTaskClient::Link, 3, 1001);
  frames(0.5f);
  server.game().drop();
  ASSERT_TRUE(until(std::not_fn(connected), 15));
  game.sendStartGame(1);
  ASSERT_TRUE(until(connected, 15));
  frames(5);
  EXPECT_EQ(front().vitnum, 3);
}

// A point of vitality comes back meanwhile, and the panel would ask for it.
TEST_F(MiniGames, WhoPlaysOnInATunnelIsNotToldOfItAtEachTap) {
  openVitality();
  play(cauldron).sendStartGame(1);
  frames(175);
  server.game().setAway(true);
  server.game().drop();
  for (int tap = 0; tap < 20; ++tap) {
    tapOn({1000, 350}, 1, 0.5f);
    EXPECT_FALSE(seen("网络中断，请稍后再试"));
  }
  server.game().setAway(false);
  EXPECT_TRUE(until([] { return front().vitnum == 5; }, 30));
}

// Whoever goes on at once has two things to tell, and the line may break again as he does.
TEST_F(MiniGames, AWonStageAndTheNextCountOnceOnABadLine) {
  openVitality();
  MiniGameMain& game = play(cauldron);
  const int stage = front().stage, vitality = front().vitnum;
  game.sendStartGame(1);
  frames(0.5f);
  server.setDelay(1);
  game.sendEndGame(R"([{"itemNum": 30}])", true);
  game.sendStartGame(1);
  for (int time = 0; time < 2; ++time) {
    frames(0.5f);
    server.game().drop();
    ASSERT_TRUE(until([&] { return !loggedIn(); }, 15));
    ASSERT_TRUE(until(loggedIn, 15));
  }
  server.setDelay(0);
  frames(5);
  EXPECT_EQ(front().stage, stage + 1);
  EXPECT_EQ(front().vitnum, vitality - 2);
  game.sendEndGame(R"([{"itemNum": 30}])", true);
  frames(0.5f);
  EXPECT_EQ(front().stage, stage + 2);
}

TEST_F(MiniGames, AStageThatTheServerHasRefusedOnceStillCounts) {
  openVitality();
  MiniGameMain& game = play(cauldron);
  server.game().silent = true;
  game.sendStartGame(1);
  frames(0.2f);
  server.game().silent = false;
  game.sendEndGame(R"([{"itemNum": 30}])", true);
  frames(20);
  EXPECT_EQ(front().stage, 2);
  EXPECT_EQ(front().vitnum, 4);
}

TEST_F(MiniGames, WhatTheServerAlwaysRefusesHoldsNothingUp) {
  constexpr int unknown = 98;
  openVitality();
  play(unknown).sendStartGame(1);
  MiniGameMain& game = play(cauldron);
  game.sendStartGame(1);
  game.sendEndGame(R"([{"itemNum": 30}])", true);
  frames(40);
  EXPECT_EQ(front().stage, 2);
}

// An older keep-alive may be answered in the meantime.
TEST_F(MiniGames, AnAnswerThatTakesLongIsNoRefusal) {
  openVitality();
  MiniGameMain& game = play(cauldron);
  const auto sent = [] { return Net::Connection::socket()->sentBytes.load(); };
  server.setDelay(13);
  ASSERT_TRUE(until([&, before = sent()] { return sent() > before; }, 5));
  game.sendStartGame(1);
  frames(13);
  server.setDelay(0);
  frames(20);
  EXPECT_EQ(front().vitnum, 4);
}

TEST_F(MiniGames, ATipThatMeansSomethingElseCostsNothing) {
  openVitality();
  MiniGameMain& game = play(cauldron);
  server.setDelay(2);
  game.sendStartGame(1);
  frames(0.5f);
  protocol::TipRes tip;
  tip.set_id(Tip::notSaved);
  push(tip);
  game.sendStartGame(1);
  frames(10);
  EXPECT_EQ(front().vitnum, 3);
}

// The line is down for so long that the game gives up, and the player logs in again; perhaps another one has
// played here meanwhile.
TEST_F(MiniGames, AStageThatIsWonInALongTunnelCountsAfterTheLogin) {
  Account& neighbour = server.of<Accounts>().addReady("laowang", "secret");
  for (const int stage : {1, 2}) {
    SCOPED_TRACE(stage);
    openVitality();
    MiniGameMain& game = play(cauldron);
    game.sendStartGame(1);
    frames(0.5f);
    loseLogin([&] { game.sendEndGame(R"([{"itemNum": 30}])", true); });
    if (stage == 2) {
      comeBack(neighbour);
      openVitality();
      EXPECT_EQ(front().stage, 1);
      MainButtonUi::_instance->CloseAllWnd();
      frames(1);
      logInAgain(account);
    } else {
      comeBack(account);
    }
    openVitality();
    EXPECT_EQ(front().stage, stage + 1);
    EXPECT_TRUE(seen(str(30 * stage, "/100")));
  }
}

// The server has heard of it, but its answer is lost.
TEST_F(MiniGames, AStageThatIsBeingPaidInALongTunnelIsPaidOnce) {
  openVitality();
  MiniGameMain& game = play(cauldron);
  server.setDelay(1);
  game.sendStartGame(1);
  frames(0.2f);
  loseLogin([&] { server.setDelay(0); });
  comeBack(account);
  openVitality();
  EXPECT_EQ(front().vitnum, 4);
}

TEST_F(MiniGames, WhoStartsAgainAsSoonAsTheLineStandsPaysOnce) {
  command(str("item ", ticket, " ", 2 - int(bag.count(ticket))));
  openTickets();
  server.setDelay(1);
  ticketFront().OnClickStart(false);
  frames(0.2f);
  server.game().drop();
  ASSERT_TRUE(until(std::not_fn(loggedIn)));
  server.setDelay(0);
  ASSERT_TRUE(until(loggedIn));
  ticketFront().OnClickStart(false);
  frames(5);
  EXPECT_TRUE(Scene::find("GameManage"));
  EXPECT_EQ(bag.count(ticket), 1);
}

TEST_F(MiniGames, AStageThatIsWonInALongTunnelMakesTheNextOneFree) {
  openTickets();
  ticketFront().OnClickStart(false);
  frames(1);
  loseLogin([] { ticketFront().onEndGame(true, "900"); });
  comeBack(account);
  openTickets();
  const double tickets = bag.count(ticket);
  for (const int price : {0, 1}) {
    ticketFront().OnClickStart(false);
    frames(1);
    EXPECT_EQ(bag.count(ticket), tickets - price);
    ticketFront().onEndGame(false, "");
    frames(1);
  }
}

// Whoever goes on at once, and loses the line before the last stage has been answered.
TEST_F(MiniGames, TheNextPlayWaitsUntilTheLastOneHasCounted) {
  command(str("item ", ticket, " ", 3 - int(bag.count(ticket))));
  openTickets();
  ticketFront().OnClickStart(false);
  frames(1);
  for (const bool won : {true, false}) {
    SCOPED_TRACE(won);
    const int stage = ticketFront().stage;
    const double tickets = bag.count(ticket);
    server.setDelay(2);
    ticketFront().onEndGame(won, won ? "900" : "");
    for (int tap = 0; tap < 2; ++tap) ticketFront().OnClickStart(won);
    frames(1);
    server.setDelay(0);
    breakLine();
    ticketFront().OnClickStart(won);
    frames(1);
    EXPECT_EQ(ticketFront().stage, stage + won);
    EXPECT_EQ(bag.count(ticket), tickets - !won);
  }
}

TEST_F(MiniGames, TheNextPlayWaitsForNoAnswerThatNeverComes) {
  openTickets();
  server.game().silent = true;
  ticketFront().onEndGame(true, "900");
  frames(0.2f);
  server.game().silent = false;
  ticketFront().OnClickStart(false);
  EXPECT_TRUE(until([] { return bool(Scene::find("GameManage")); }, 20));
  MainButtonUi::_instance->CloseAllWnd();
  frames(1);

  // Nor does a window that was closed meanwhile.
  openTickets();
  server.setDelay(2);
  ticketFront().onEndGame(true, "900");
  ticketFront().OnClickStart(true);
  frames(0.5f);
  MainButtonUi::_instance->CloseAllWnd();
  frames(5);
  EXPECT_FALSE(Scene::find("GameManage"));
  MainButtonUi::_instance->OpenMiniGamesEntryNew();
  frames(1);
  EXPECT_FALSE(part(WindowType::MiniGamesEntryNew, "waiting").active());
}

TEST_F(MiniGames, NothingIsSaidBeforeItIsKnown) {
  server.setDelay(2);
  MainButtonUi::_instance->OpenMiniGamesEntry();
  ASSERT_TRUE(until([] { return bool(seen("今日得分")); }, 10));
  for (const char* text : {"体力已满", "下一点", "剩余", "下一个奖励"}) EXPECT_FALSE(seen(text)) << text;
  for (const char* text : {"体力已满", "剩余", "下一个奖励"})
    EXPECT_TRUE(until([&] { return bool(seen(text)); }, 10)) << text;
}

TEST_F(MiniGames, ATicketPaysForAllStagesThatAreWonInARow) {
  command(str("item ", ticket, " ", 2 - int(bag.count(ticket))));
  openTickets();
  const auto start = [&](bool goesOn) {
    ticketFront().OnClickStart(goesOn);
    frames(0.3f);
    return bag.count(ticket);
  };
  EXPECT_EQ(start(false), 1);
  ticketFront().onEndGame(true, "900");
  frames(0.5f);
  EXPECT_EQ(ticketFront().stage, 2);
  EXPECT_EQ(start(true), 1);
  ticketFront().onEndGame(false, "");
  EXPECT_EQ(start(true), 0) << "a lost stage is paid again";
  EXPECT_EQ(ticketFront().GetNowtotalTicketNum(), 0);
}

TEST_F(MiniGames, VitalityPaysForNoGameThatTakesTickets) {
  openTickets();
  MiniGameTaskClient::sendCost(grab);
  ticketFront().onEndGame(true, "900");
  frames(1);
  EXPECT_EQ(ticketFront().stage, 1);
  EXPECT_TRUE(seen("0/500"));
}

TEST_F(MiniGames, ALostPlayGivesBackWhatItHasCost) {
  command(str("item ", ticket, " ", 2 - int(bag.count(ticket))));
  openTickets();
  const auto start = [&](bool goesOn) {
    ticketFront().OnClickStart(goesOn);
    frames(0.5f);
    return bag.count(ticket);
  };
  const auto lose = [&] {  // the line, and then heart
    breakLine();
    ticketFront().OnClickExit();
    frames(2);
    return bag.count(ticket);
  };
  EXPECT_EQ(start(false), 1);
  EXPECT_EQ(lose(), 2);
  EXPECT_EQ(start(false), 1);
  ticketFront().onEndGame(true, "900");
  EXPECT_EQ(start(true), 1);
  for (int time = 0; time < 2; ++time) {
    EXPECT_EQ(lose(), 1) << "this one was free";
    EXPECT_EQ(ticketFront().ticketCostNum, 0);
    EXPECT_EQ(start(false), 1) << "and still is";
  }
  ticketFront().onEndGame(false, "");
  frames(1);
  EXPECT_EQ(ticketFront().ticketCostNum, 1);
  EXPECT_EQ(start(false), 0);
}

TEST_F(MiniGames, ALevelThatIsWonWhileTheLineIsDownGivesNoTicketBack) {
  command(str("item ", ticket, " ", 1 - int(bag.count(ticket))));
  openTickets();
  ticketFront().OnClickStart(false);
  frames(0.5f);
  server.game().drop();
  ASSERT_TRUE(until([&] { return !connected(); }, 15));
  ticketFront().onEndGame(true, "900");
  ASSERT_TRUE(until(connected, 15));
  frames(5);
  EXPECT_EQ(ticketFront().stage, 2);
  EXPECT_EQ(bag.count(ticket), 0);
}

TEST_F(MiniGames, OneGameTakesOneTicketOnAnyLine) {
  command(str("item ", ticket, " ", 3 - int(bag.count(ticket))));
  const auto plays = [] { return bool(Scene::find("GameManage")); };
  openTickets();
  ticketFront().initover = false;
  click("开始");
  frames(1);
  EXPECT_FALSE(plays()) << "nobody knows yet what it costs";
  ticketFront().initover = true;
  server.setDelay(2);
  for (int tap = 0; tap < 4; ++tap) click("开始");
  frames(0.8f);
  picture("minigame_waits");
  ASSERT_TRUE(until(plays, 15));
  frames(5);
  EXPECT_EQ(bag.count(ticket), 2);
  ticketFront().onEndGame(true, "900");
  ticketFront().OnClickStart(true);
  ASSERT_TRUE(until([] { return bool(seen("第2关")); }, 15)) << "not the old level again";

  // The line breaks while the next game is being paid.
  ticketFront().OnClickExit();
  for (frames(10); seen("收下"); frames(1)) click("收下");
  click("开始");
  frames(0.1f);  // the server has it
  server.setDelay(0);
  breakLine();
  EXPECT_FALSE(plays());
  click("开始");
  ASSERT_TRUE(until(plays, 5));
  EXPECT_EQ(bag.count(ticket), 1);
}

TEST_F(MiniGames, ALevelThatIsNotThereLeadsBack) {
  openTickets();
  ticketFront().stage = 99;
  click("开始");
  frames(0.5f);
  EXPECT_TRUE(seen("开始"));
  EXPECT_FALSE(Scene::find("GameManage"));
}

TEST_F(MiniGames, TheBarLeadsToTheNextReward) {
  openTickets();
  protocol::ScoreInfoRes score;
  score.set_activityid(grab);
  for (const int step : {300, 100, 200}) {
    auto& reward = *score.add_rewards();
    reward.set_score(step);
    reward.add_rewards()->set_itemid(coin);
  }
  const struct {
    int has;
    float width;
    const char* text;
  } cases[] = {{150, 834, "150/200"}, {300, 1112, "300/0"}, {0, 0, "0/100"}};
  for (const auto& [has, width, text] : cases) {
    score.set_scorehas(has);
    push(score);
    EXPECT_TRUE(seen(text));
    EXPECT_FLOAT_EQ(part(WindowType::MiniGamesEntryNew, "progress").size().x, width);
  }
  score.set_activityid(cauldron);
  score.set_scorehas(7);
  push(score);
  EXPECT_FALSE(seen("7/100")) << "another game's";
}

TEST_F(MiniGames, NoGameStopsTheTownsTime) {
  openTickets();
  part(WindowType::MiniGamesEntryNew, "gameContent").addChild("game");
  gamePace = 0;
  MainButtonUi::_instance->CloseAllWnd();
  EXPECT_EQ(gamePace, 1);
  frames(0.5f);
  openTickets();
  EXPECT_TRUE(seen("开始"));
}

// --- A phone's line: the player goes on while the answers are under way ---

// At the second opening last time's buttons are there before the list is.
TEST_F(MiniGames, ATapBeforeTheListComesLeavesNoWindowEmpty) {
  const struct {
    int type;
    void (MainButtonUi::*open)();
    const char* game;
  } windows[] = {{WindowType::MiniGamesEntryNew, &MainButtonUi::OpenMiniGamesEntryNew, "抓抓乐"},
                 {WindowType::MiniGamesEntry, &MainButtonUi::OpenMiniGamesEntry, "东北大锅"}};
  for (const auto& [type, open, game] : windows) {
    SCOPED_TRACE(game);
    ((*MainButtonUi::_instance).*open)();
    ASSERT_TRUE(until([] { return bool(seen("开始")); }));
    MainButtonUi::_instance->CloseWindowUI(type);
    frames(1);
    server.setDelay(1.5);
    ((*MainButtonUi::_instance).*open)();
    ASSERT_TRUE(until([&, name = game] { return bool(seen(name)); }));
    const Vec2 button = middleOf(*seen(game));
    for (int tap = 0; tap < 20 && !seen("开始"); ++tap) tapOn(button, 1);
    EXPECT_TRUE(seen("开始"));
    server.setDelay(0);
    frames(1);
  }
}

// From one window to the other and back: both lists come at once, and later the first one again.
TEST_F(MiniGames, AListThatComesAgainChangesNothing) {
  server.setDelay(2);
  click("抓抓乐");
  ASSERT_TRUE(until([] { return bool(seen("体力游戏")); }));
  click("体力游戏");
  ASSERT_TRUE(until([] { return bool(seen("小心地雷")); }, 10));
  choose("小心地雷");
  protocol::ActivityInfosRes list;
  for (const int game : {cauldron, minesweeper}) list.add_infos()->set_activityid(game);
  list.set_msghash(str(entry().object().number()));
  push(list);
  EXPECT_EQ(front().gameId, minesweeper);
  EXPECT_TRUE(seen("开始"));
}

// He has looked at what opens next, and comes back to the game.
TEST_F(MiniGames, WhoStartsBeforeTheListHasComeAgainPlays) {
  openTickets();
  const double tickets = bag.count(ticket);
  server.setDelay(1.5);
  click("活动预告");
  frames(1);
  click("门票游戏");
  frames(0.2f);
  click("开始");
  EXPECT_TRUE(until([] { return bool(Scene::find("GameManage")); }, 5));
  frames(3);
  EXPECT_TRUE(Scene::find("GameManage"));
  EXPECT_EQ(bag.count(ticket), tickets - 1);
}

TEST_F(MiniGames, ATicketThatHasJustComeBuysAPlay) {
  command(str("item ", ticket, " ", -int(bag.count(ticket))));
  openTickets();
  server.setDelay(1.5);
  command(str("item ", ticket, " 1"));
  ASSERT_TRUE(until([&] { return ticketFront().totalTicketNum == 1; }, 5));
  EXPECT_EQ(seen("ticketNum")->get<Text>()->text(), "1");
  click("开始");
  EXPECT_TRUE(until([] { return bool(Scene::find("GameManage")); }, 5));
}

TEST_F(MiniGames, AStageWaitsForNoOtherAnswers) {
  openVitality();
  MiniGameMain& game = play(cauldron);
  server.setDelay(1.5);
  game.sendStartGame(1);
  for (int chain = 0; chain < 10; ++chain) {
    MiniGameTaskClient::sendTask(cauldron, MiniGameTaskClient::Link, 3, 1001);
    frames(0.2f);
  }
  game.sendEndGame(R"([{"itemNum": 30}])", true);
  frames(3.5f);
  EXPECT_EQ(front().stage, 2);
}

// The first stage was lost at once, and the server couldn't write that down.
TEST_F(MiniGames, AnEndThatIsToldAgainEndsNoLaterPlay) {
  openVitality();
  MiniGameMain& game = play(minesweeper);
  front().gameId = minesweeper;
  game.sendStartGame(1);
  frames(0.2f);
  server.game().silent = true;
  game.sendEndGame(R"({"openNum": 1})", false);
  frames(0.2f);
  server.game().silent = false;
  game.sendStartGame(1);
  frames(10);
  game.sendEndGame(R"({"openNum": 9})", true);
  frames(0.5f);
  EXPECT_EQ(front().stage, 2);
  EXPECT_EQ(front().vitnum, 3);
}

// The server knows what has counted by the numbers of the requests.
TEST_F(MiniGames, AStageIsPaidAlsoWhenTheGameHasBeenStartedAnew) {
  openVitality();
  MiniGameMain& game = play(cauldron);
  for (const int left : {4, 3}) {
    while (Net::Connection::socket()->sendNumbered(MSG::AckReq, protocol::AckReq()) < 500) continue;
    game.sendStartGame(1);
    frames(0.5f);
    EXPECT_EQ(front().vitnum, left);
    Net::Connection::socket()->clearTempMsg();
    breakLine();
  }
}

TEST_F(MiniGames, AWonStageMakesTheNextOneFreeUntilTheDayEnds) {
  constexpr double day = 86400;
  command(str("item ", ticket, " ", 4 - int(bag.count(ticket))));
  openTickets();
  const struct {
    const char* what;
    bool nextDay, goesOn;
    int tickets;
  } cases[] = {{"the first", false, false, 3},
               {"he has left the game", false, false, 3},
               {"he comes back another day", true, false, 2},
               {"he has had the result before him all night", true, true, 2}};
  double ahead = 0;
  for (const auto& [what, nextDay, goesOn, tickets] : cases) {
    SCOPED_TRACE(what);
    server.setAhead(ahead += nextDay * day);
    ticketFront().requestGameData();
    frames(1);
    EXPECT_EQ(ticketFront().ticketCostNum, goesOn || bag.count(ticket) > tickets) << "is what the panel says";
    ticketFront().OnClickStart(goesOn);
    frames(1);
    EXPECT_EQ(bag.count(ticket), tickets);
    ticketFront().onEndGame(true, "900");
    frames(1);
  }
}
