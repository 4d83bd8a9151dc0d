// The game connection against the local server: numbers, answers, losses, and its end.
#include <thread>

#include "engine/assets.h"
#include "engine/camera.h"
#include "engine/catalogue.h"
#include "engine/loop.h"
#include "engine/scripts.h"
#include "engine/time.h"
#include "game/General.pb.h"
#include "net/ClientSocket.h"
#include "net/MsgManager.h"
#include "net/awaited.h"
#include "net/event.h"
#include "net/send.h"
#include "tests/support/connected.h"
#include "tests/support/peer.h"
#include "toast/ToastManager.h"

using testing::ElementsAre;

// Hears replies the way a window does.
class ConnectionListener : public Component {
 public:
  // Ids in the order they arrive, repeats included, so a test can check the count as well as the
  // sequence.
  std::vector<int> heard;
  // Runs after the id has been recorded, so even a callback that throws leaves its message
  // counted.
  std::function<void()> then;

  void onDataRes(MSG msg, const MessageEvent&) {
    heard.push_back(msg);
    if (then) then();
  }
  static void members(Class&);
};
MEMBERS(ConnectionListener, Component)

class NetConnection : public Connected {
 protected:
  ConnectionListener& listener = Scene::keptRoot().addChild("listener").add<ConnectionListener>();

  // Call it after enter() where the first login must not count: several tests take any LoginRes
  // heard from here on as a second login.
  void hear(MSG id) { Tarn::MsgManager::AddListener(id, &listener); }
  static void addToasts() {
    // ASSERT_TRUE leaves only this helper, so after a failure the calling test still goes on,
    // without the toast layers.
    ASSERT_TRUE(Catalogue::open(programFolder() / "content"));
    SceneObject& canvas = Scene::root().addChild("canvas");
    canvas.add<Canvas>();
    copy(*Assets::prefab("Prefab/UI/Toast/Layers.prefab"), &canvas);
  }
  static bool connected() {
    // The socket may be null, as it is once the client has given up, so it is tested before it is
    // asked.
    const auto socket = Net::Connection::socket();
    return socket && socket->isConnected();
  }
  static bool rename(const char* name) {
    protocol::ChangeNameReq request;
    request.set_name(name);
    // True means only that the request was let out. It says nothing about an answer, and it is
    // also true while the server is silent.
    return Net::send(request);
  }
  // The thread that listens needs real time for it, and no frame.
  void hangUp() {
    server.game().drop();
    // Polls up to 2000 times with a pause of 1 ms, so it fails after about two seconds instead of
    // hanging.
    for (int i = 0; i < 2000 && connected(); ++i) usleep(1000);
    ASSERT_FALSE(connected());
  }
};

TEST_F(NetConnection, LogsInAndStaysAwakeForMinutes) {
  enter();
  hear(MSG::KeepAliveClientRes);
  frames(300);
  EXPECT_TRUE(connected());
  // One answer every three seconds: 300 / 3 = 100, with a margin of two for the beats at either
  // end.
  EXPECT_NEAR(listener.heard.size(), 100, 2);
  EXPECT_NEAR(Net::Connection::now(), Clock::localMillis() / 1000, 1);
}

TEST_F(NetConnection, ComesBackOrTellsThatItIsLost) {
  enter();
  hangUp();
  EXPECT_TRUE(until([] { return connected(); }, 10));
  // Away comes before the drop, or the client could be back before the server stops taking it.
  server.game().setAway(true);
  server.game().drop();
  EXPECT_TRUE(until([&] { return logouts; }, 60));
}

TEST_F(NetConnection, StandsAfterAFrameThatTookAMinute) {
  enter();
  hear(MSG::LoginRes);
  // The delay keeps answers from arriving at once, so the long frame ends with nothing fresh to
  // show that the server is alive.
  server.setDelay(1);
  Clock::advance(60);
  Loop::frame(60);
  frames(10);
  EXPECT_TRUE(connected());
  // No second LoginRes means that the old connection was kept, not replaced by a quick new one.
  EXPECT_THAT(listener.heard, ElementsAre());
}

TEST_F(NetConnection, ComesBackAfterALossAndLogsInAgain) {
  enter();
  hear(MSG::LoginRes);
  // Spoils the local copy, so the right name below can only have come from the data of the new
  // login.
  Tarn::UserData::townName = "changed";
  server.game().drop();
  EXPECT_TRUE(until([&] { return !listener.heard.empty(); }, 60));
  EXPECT_TRUE(connected());
  EXPECT_EQ(Tarn::UserData::townName, "新的小镇");
  EXPECT_EQ(logouts, 0);
}

TEST_F(NetConnection, ComesBackWhenTheServerDoes) {
  enter();
  hear(MSG::LoginRes);
  server.game().setAway(true);
  server.game().drop();
  frames(20);  // three attempts
  EXPECT_FALSE(connected());
  server.game().setAway(false);
  // Waits for the login's answer and not just for connected(), which turns true earlier.
  EXPECT_TRUE(until([&] { return !listener.heard.empty(); }, 10));
  frames(30);
  EXPECT_TRUE(connected());
  EXPECT_EQ(logouts, 0);
}

TEST_F(NetConnection, WhatTheLossHasSwallowedIsNotSentAgain) {
  enter();
  hear(MSG::ChangeNameRes);
  // The request leaves but gets no answer. The silence ends before the drop, so that the new login
  // can be answered.
  server.game().silent = true;
  EXPECT_TRUE(rename("lost"));
  frames();
  server.game().silent = false;
  server.game().drop();
  EXPECT_TRUE(until([] { return !connected(); }));
  EXPECT_FALSE(rename("lost, too"));
  EXPECT_TRUE(until([] { return connected(); }, 60));
  // Ten seconds in which an answer to a repeated request would show up. The list must still be
  // empty, so neither the swallowed name nor the refused one was kept for later.
  frames(10);
  EXPECT_THAT(listener.heard, ElementsAre());
  EXPECT_TRUE(rename("云上小镇"));
  frames(1);
  EXPECT_THAT(listener.heard, ElementsAre(MSG::ChangeNameRes));
  EXPECT_EQ(server.player(Tarn::UserData::userId).name, "云上小镇");
}

TEST_F(NetConnection, NothingGoesOutBeforeTheServerKnowsThePlayer) {
  enter();
  hear(MSG::LoginRes);
  // Opens a gap of two seconds between the new connection and the answer to its login. A request
  // must be refused within that gap.
  server.setDelay(2);
  hangUp();
  ASSERT_TRUE(until([] { return connected(); }, 10));
  EXPECT_FALSE(rename("too early"));
  ASSERT_TRUE(until([&] { return !listener.heard.empty(); }, 10));
  EXPECT_TRUE(rename("云上小镇"));
  EXPECT_TRUE(until([&] { return server.player(Tarn::UserData::userId).name == "云上小镇"; }, 5));
}

TEST_F(NetConnection, ARequestWaitsForItsOwnAnswer) {
  enter();
  server.setDelay(2);
  // Both wait for the same message id, so an answer has to release the one that asked first and
  // leave the other waiting.
  Net::Awaited first, second;
  const auto ask = [](Net::Awaited& one) {
    protocol::ChangeNameReq request;
    request.set_name("云上小镇");
    return one.send(request, {MSG::ChangeNameRes});
  };
  EXPECT_TRUE(ask(first));
  frames(1);
  EXPECT_TRUE(ask(second));
  // While it still waits, an Awaited refuses to send again.
  EXPECT_FALSE(ask(first));
  // With a delay of 2, the first request, sent at second 0, is answered at about 2, and the
  // second, sent at 1, at about 3. That leaves one second between them, hence the limit of 1.1
  // below.
  EXPECT_TRUE(until([&] { return !first.waits(); }, 8));
  EXPECT_TRUE(second.waits());
  EXPECT_TRUE(until([&] { return !second.waits(); }, 1.1f)) << "it was asked for a second later";
}

TEST_F(NetConnection, AnswersThatComeLateAreHeardAll) {
  enter();
  hear(MSG::KeepAliveClientRes);
  server.setDelay(2);
  frames(60);
  server.setDelay(0);
  frames(5);
  EXPECT_TRUE(connected());
  // 65 seconds with a beat every three give about 21 answers, so the delayed ones are neither lost
  // nor counted twice.
  EXPECT_NEAR(listener.heard.size(), 21, 2);
}

TEST_F(NetConnection, NothingOfTheOldPlayerComesAfterTheLogout) {
  enter();
  hear(MSG::TipRes);
  const auto socket = Net::Connection::socket();
  // Read before the push. Once the count changes, the message has been received, but no frame has
  // run to hand it to the listener, and the logout falls exactly in between.
  const uint64_t before = socket->handledBytes;
  server.game().push(server.player(Tarn::UserData::userId), protocol::TipRes());
  while (socket->handledBytes == before) std::this_thread::yield();  // it waits for the next frame
  net.logout(true);
  frames(1);
  EXPECT_THAT(listener.heard, ElementsAre());
}

TEST_F(NetConnection, ALogoutWithoutClosingLetsTheNextLoginIn) {
  enter();
  net.logout(false);
  Tarn::UserData::userId = 0;
  enter();
  EXPECT_TRUE(connected());
}

TEST_F(NetConnection, TheEndOfALostLoginSparesTheNextOne) {
  addToasts();
  enter();
  server.game().setAway(true);
  server.game().drop();
  // Waits for the socket to be gone and not for a logout: with the toast layers there, the player
  // is told first.
  EXPECT_TRUE(until([] { return !Net::Connection::socket(); }, 120));  // given up, and the player is told
  net.logout(true);
  server.game().setAway(false);
  ASSERT_TRUE(net.connect("127.0.0.1", server.game().port()));
  frames(10);
  EXPECT_TRUE(connected());
  // Still one after ten seconds in the new login, so nothing left over from the lost one has ended
  // it.
  EXPECT_EQ(logouts, 1);
}

TEST_F(NetConnection, GivesUpAfterFiveAttemptsAndLogsOutOnce) {
  enter();
  server.game().setAway(true);
  server.game().drop();
  EXPECT_TRUE(until([&] { return logouts; }, 120));
  // Time for a late attempt or a second logout to show itself.
  frames(30);
  EXPECT_EQ(logouts, 1);
  EXPECT_FALSE(net.inGame);
}

// It still takes every connection.
TEST_F(NetConnection, GivesUpAServerThatHasFallenSilent) {
  enter();
  server.game().silent = true;
  // The server closes nothing here, so the client itself has to end the connection for want of
  // answers.
  EXPECT_TRUE(until([] { return !connected(); }, 40));
  EXPECT_TRUE(until([&] { return logouts; }, 200));
}

// It takes the connection, but the introduction or the login is lost, and then it answers again.
TEST_F(NetConnection, LogsInAgainAfterAServersSilence) {
  enter();
  hear(MSG::LoginRes);
  // Silence is set before the hang-up, so the new connection is taken but its first messages go
  // unanswered.
  server.game().silent = true;
  hangUp();
  EXPECT_TRUE(until([] { return connected(); }, 10));
  frames(4);
  server.game().silent = false;
  EXPECT_TRUE(until([&] { return !listener.heard.empty(); }, 30));
  frames(30);
  EXPECT_TRUE(connected());
  // Exactly one answer: the repeated login must not be followed by another once it has succeeded.
  EXPECT_THAT(listener.heard, ElementsAre(MSG::LoginRes));
  EXPECT_EQ(logouts, 0);
}

TEST_F(NetConnection, NoticesAtOnceThatTheServerHasHungUp) {
  enter();
  hangUp();
}

TEST_F(NetConnection, TheGameGoesOnWhileNobodyAnswersItsCall) {
  const DeafPort deaf;
  // Real time, because the game's clock moves only with the frames and would not show a call that
  // blocks.
  const auto begun = std::chrono::steady_clock::now();
  ASSERT_TRUE(net.connect("127.0.0.1", deaf.port));
  for (int i = 0; i < 5; ++i) Loop::frame(step);
  net.logout(true);
  EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(5))
      << "it has waited for the call";
  EXPECT_FALSE(net.connecting());
}

TEST_F(NetConnection, EndsWhenTheServerSaysSo) {
  enter();
  protocol::OfflineRes offline;
  offline.set_tipid(-1);
  server.game().push(server.player(Tarn::UserData::userId), offline);
  EXPECT_TRUE(until([&] { return logouts; }));  // with nobody there to show the box
  frames(20);
  EXPECT_EQ(logouts, 1);
  EXPECT_FALSE(connected());
}

TEST_F(NetConnection, TellsWhyTheServerEndsItAndWaitsForThePlayer) {
  addToasts();
  enter();
  protocol::OfflineRes offline;
  offline.set_tipid(-1);
  server.game().push(server.player(Tarn::UserData::userId), offline);
  // Lets the client take in the message before the connection drops. The loss that follows must
  // then not start a return.
  frames(1);
  server.game().drop();
  frames(30);
  EXPECT_TRUE(seen("异常退出，请重新登陆"));
  EXPECT_EQ(logouts, 0);
  EXPECT_FALSE(connected()) << "it has come back";
  // Hiding the box is not an answer to it: only the button may log the player out.
  ToastManager::Instance->object().inChildren<MessageBox>().at(0)->object().setActive(false);
  frames(1);
  EXPECT_EQ(logouts, 0);
  click("btnOK");  // a celebration may push it away, and it stands there again
  EXPECT_EQ(logouts, 1);
}

TEST_F(NetConnection, ARefusedLoginAfterALossLeadsBackToTheLogin) {
  enter();
  // Set after enter(), so the first login passes and only the one after the loss is refused.
  server.game().refusal = 151;
  server.game().drop();
  EXPECT_TRUE(until([&] { return logouts; }, 60));
}

TEST_F(NetConnection, GoesByTheServersTimeWhateverThePlayerSets) {
  enter();
  const int64_t now = Net::Connection::now();
  // Puts the local clock 600,000 ms, or ten minutes, ahead. After two seconds of frames the
  // connection's time may have moved by about 2, not by 602.
  Clock::setLocal(Clock::localMillis() + 600'000);
  frames(2);
  EXPECT_TRUE(connected());
  EXPECT_NEAR(Net::Connection::now(), now + 2, 1);
}

TEST_F(NetConnection, KeepsBackWhatTheTownNeedsAndKeepsItsOrder) {
  enter();
  hear(MSG::ChangeNameRes);
  hear(MSG::TipRes);
  // Marks this id to be held back while KeyMsgOver is false. It is pushed first but heard second,
  // after the flag is set, while TipRes passes straight through.
  Tarn::MsgManager::RegisterForwardMsg(MSG::ChangeNameRes);
  Tarn::MsgManager::KeyMsgOver = false;
  const Player& player = server.player(Tarn::UserData::userId);
  server.game().push(player, protocol::ChangeNameRes());
  server.game().push(player, protocol::TipRes());
  frames(0.5f);
  EXPECT_THAT(listener.heard, ElementsAre(MSG::TipRes));
  Tarn::MsgManager::KeyMsgOver = true;
  frames(0.5f);
  EXPECT_THAT(listener.heard, ElementsAre(MSG::TipRes, MSG::ChangeNameRes));
}

TEST_F(NetConnection, ListenersAreEqualByObjectAndMethodAndMayGoInsideACall) {
  enter();
  hear(MSG::TipRes);
  hear(MSG::TipRes);
  // The listener removes itself in the middle of its own call and then throws. The frame has to
  // survive both, and the second push finds nobody, so one message is heard although it was
  // registered twice and two were sent.
  listener.then = [&] {
    Tarn::MsgManager::RemoveListener(MSG::TipRes, &listener);
    throw std::runtime_error("broken listener");
  };
  for (int i = 0; i < 2; ++i) server.game().push(server.player(Tarn::UserData::userId), protocol::TipRes());
  frames(0.5f);
  EXPECT_EQ(listener.heard.size(), 1);
}

TEST_F(NetConnection, AListenerMayLieWhereAForgottenOneLay) {
  enter();
  // Several rounds, since a new window may get the address of a destroyed one. It is never removed
  // as a listener, so a stale entry at that address could be taken for the new window.
  for (int i = 0; i < 3; ++i) {
    auto& window = Scene::keptRoot().addChild("window").add<ConnectionListener>();
    Tarn::MsgManager::AddListener(MSG::TipRes, &window);
    server.game().push(server.player(Tarn::UserData::userId), protocol::TipRes());
    frames(0.5f);
    EXPECT_THAT(window.heard, ElementsAre(MSG::TipRes)) << i;
    window.object().destroy();
    frames();
  }
}

TEST_F(NetConnection, ScriptsSendRequestsAndStepIntoThem) {
  enter();
  Scripts scripts;
  scripts.run("Net.NetManager.instance:SendMsg(MSG.ChangeNameReq, {name = '云上小镇'})", "test");
  frames(1);
  EXPECT_EQ(server.player(Tarn::UserData::userId).name, "云上小镇");
  // The replacement returns true without sending, so the script sees the request while the server
  // keeps the earlier name. Its global is read by the next run, which needs the same Scripts
  // object.
  scripts.run(R"(hotfix('Net.ClientSocket.SendMessage(int, Message)', function(self, id, message)
                   seen = message.name
                   return true
                 end)
                 Net.NetManager.instance:SendMsg(MSG.ChangeNameReq, {name = 'another'}))",
              "test");
  frames(1);
  EXPECT_EQ(scripts.run("return seen", "test").at(0).text(), "another");
  EXPECT_EQ(server.player(Tarn::UserData::userId).name, "云上小镇");
}

TEST_F(NetConnection, SendsNothingWithoutAConnection) {
  EXPECT_FALSE(Net::send(protocol::KeepAlive()));
  EXPECT_FALSE(net.connect("::1", 80));
  // The result is not checked, as a call may begin and fail only later. The frames give it time to
  // do so.
  net.connect("127.0.0.1", 1);
  frames(0.2f);
  EXPECT_FALSE(net.inGame);
  EXPECT_FALSE(Net::send(protocol::KeepAlive()));
}
