// The game connection against the local server: numbers, answers, losses, and its end.
#include "core/UserData.h"
#include "core/tables/general.h"
#include "engine/scene.h"
#include "engine/time.h"
#include "game/General.pb.h"
#include "net/ClientSocket.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/send.h"
#include "server/accounts.h"
#include "startup/LoginSession.h"
#include "tests/support/play.h"

using Net::NetManager;
using testing::ElementsAre;

// Hears replies the way a window does.
class ConnectionListener : public Component {
 public:
  std::vector<int> heard;
  std::function<void()> then;

  void onDataRes(MSG msg, const MessageEvent&) {
    heard.push_back(msg);
    if (then) then();
  }
  static void members(Class&);
};
MEMBERS(ConnectionListener, Component)

class NetConnection : public Play {
 protected:
  ConnectionListener& listener = Scene::keptRoot().addChild("listener").add<ConnectionListener>();
  NetManager& net = Scene::keptRoot().addChild("LoadGD").add<NetManager>();
  int logouts = 0;

  void SetUp() override {
    Account& account = server.of<Accounts>().addReady("xiaomai", "secret");
    LoginSession::token = account.gameToken = "token of the test";
    LoginSession::initListener();
    net.onLogout([this] { ++logouts; });
  }
  void hear(MSG id) { Tarn::MsgManager::AddListener(id, &listener); }
  void enter() {
    ASSERT_TRUE(net.connect("127.0.0.1", server.game().port()));
    ASSERT_TRUE(until([] { return Tarn::UserData::userId != 0; }));
  }
  static bool connected() {
    const auto socket = Net::Connection::socket();
    return socket && socket->isConnected();
  }
};

TEST_F(NetConnection, LogsInAndStaysAwakeForMinutes) {
  enter();
  hear(MSG::KeepAliveClientRes);
  frames(300);
  EXPECT_TRUE(connected());
  EXPECT_NEAR(listener.heard.size(), 100, 2);
  EXPECT_NEAR(Net::Connection::now(), Clock::localMillis() / 1000, 1);
}

TEST_F(NetConnection, ComesBackAfterALossAndLogsInAgain) {
  enter();
  hear(MSG::LoginRes);
  Tarn::UserData::townName = "changed";
  server.game().drop();
  EXPECT_TRUE(until([&] { return !listener.heard.empty(); }, 60));
  EXPECT_TRUE(connected());
  EXPECT_EQ(Tarn::UserData::townName, "新的小镇");
  EXPECT_EQ(logouts, 0);
}

TEST_F(NetConnection, GivesUpAfterFiveAttemptsAndLogsOutOnce) {
  enter();
  server.game().setAway(true);
  server.game().drop();
  EXPECT_TRUE(until([&] { return logouts; }, 120));
  frames(30);
  EXPECT_EQ(logouts, 1);
  EXPECT_FALSE(net.inGame);
}

TEST_F(NetConnection, ClosesWhenTheServerFallsSilent) {
  enter();
  server.game().silent = true;
  EXPECT_TRUE(until([] { return !connected(); }, 40));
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

TEST_F(NetConnection, ARefusedLoginAfterALossLeadsBackToTheLogin) {
  enter();
  server.game().refusal = 151;
  server.game().drop();
  EXPECT_TRUE(until([&] { return logouts; }, 60));
}

TEST_F(NetConnection, KeepsBackWhatTheTownNeedsAndKeepsItsOrder) {
  enter();
  hear(MSG::ChangeNameRes);
  hear(MSG::TipRes);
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
  listener.then = [&] {
    Tarn::MsgManager::RemoveListener(MSG::TipRes, &listener);
    throw std::runtime_error("broken listener");
  };
  for (int i = 0; i < 2; ++i) server.game().push(server.player(Tarn::UserData::userId), protocol::TipRes());
  frames(0.5f);
  EXPECT_EQ(listener.heard.size(), 1);
}

TEST_F(NetConnection, SendsNothingWithoutAConnection) {
  EXPECT_FALSE(Net::send(MSG::KeepLive, protocol::KeepAlive()));
  EXPECT_FALSE(net.connect("127.0.0.1", 1));
  EXPECT_FALSE(Net::send(MSG::KeepLive, protocol::KeepAlive()));
}
