// One connection and its bytes, with a server that says what it likes.
#include <gmock/gmock.h>

#include <thread>

#include "engine/loop.h"
#include "engine/time.h"
#include "game/General.pb.h"
#include "game/Item.pb.h"
#include "net/ClientSocket.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "tests/support/peer.h"

using Net::ClientSocket;
using testing::ElementsAre;

namespace {

std::vector<int> delivered;
void hear(MSG id, const MessageEvent&) {
  delivered.push_back(id);
}

std::string frame(int sequence, MSG::Id id) {
  return Net::NetUtil::ceateC2SData(id, protocol::KeepAlive(), sequence);  // the same both ways
}

class NetSocket : public testing::Test {
 protected:
  Peer server;
  std::unique_ptr<ClientSocket> client;
  std::thread thread;

  NetSocket() {
    Clock::drive(1'790'000'000'000);
    Tarn::MsgManager::init();
    for (const MSG::Id id : {MSG::TipRes, MSG::ItemNumRes, MSG::KeepLive})
      Tarn::MsgManager::AddListener(id, &hear);
    connect();
  }
  ~NetSocket() override {
    hangUp();
    Tarn::MsgManager::release();
  }
  void connect() {
    hangUp();
    client = std::make_unique<ClientSocket>();
    ASSERT_TRUE(client->ConnectServer("127.0.0.1", server.port));
    server.answer();
    thread = std::thread([this] { client->listen(); });
  }
  void hangUp() {
    if (client) client->Close();
    if (thread.joinable()) thread.join();
  }
  bool ask() { return client->SendMessage(MSG::ItemNumReq, protocol::ItemNumReq()); }
  // What listeners have heard of these bytes.
  std::vector<int> say(const std::string& bytes) {
    delivered.clear();
    const uint64_t all = client->handledBytes + bytes.size();
    server.say(bytes);
    for (int i = 0; i < 2000 && client->handledBytes < all; ++i) usleep(1000);
    for (int i = 0; i < 2000 && !Tarn::MsgManager::settled(); ++i) usleep(1000);
    Loop::frame(0.01f);
    return delivered;
  }
};

TEST_F(NetSocket, NumbersItsRequestsAndTakesOneAnswerToEach) {
  ASSERT_TRUE(ask() && ask());
  EXPECT_EQ(server.hear(), frame(1, MSG::ItemNumReq) + frame(2, MSG::ItemNumReq));
  EXPECT_THAT(say(frame(2, MSG::ItemNumRes) + frame(2, MSG::ItemNumRes)), ElementsAre(MSG::ItemNumRes));
  EXPECT_THAT(say(frame(7, MSG::TipRes)), ElementsAre()) << "nobody has asked";
  EXPECT_THAT(say(frame(0, MSG::TipRes) + frame(1, MSG::TipRes)), ElementsAre(MSG::TipRes, MSG::TipRes));
}

TEST_F(NetSocket, AnswersTheServersProbeByItself) {
  ASSERT_TRUE(ask());
  server.hear();
  EXPECT_THAT(say(frame(0, MSG::KeepLive)), ElementsAre());
  EXPECT_EQ(server.hear(), frame(2, MSG::KeepLive));
}

TEST_F(NetSocket, WaitsForTheAnswersOfALostConnectionButDoesNotAskAgain) {
  ASSERT_TRUE(ask());
  server.hangUp();
  connect();
  EXPECT_EQ(server.hear(), "");
  ASSERT_TRUE(ask());
  EXPECT_EQ(server.hear(), frame(2, MSG::ItemNumReq));
  EXPECT_THAT(say(frame(1, MSG::ItemNumRes)), ElementsAre(MSG::ItemNumRes));
}

TEST_F(NetSocket, ClosesWhenFiveKeepAlivesFindNoEcho) {
  const auto keepAlive = [&] { return client->SendMessage(MSG::KeepAliveClientReq, protocol::AckReq()); };
  for (int i = 0; i < 4; ++i) EXPECT_TRUE(keepAlive());
  say(frame(0, MSG::TipRes));  // anything will do
  for (int i = 0; i < 5; ++i) EXPECT_TRUE(keepAlive());
  EXPECT_FALSE(keepAlive());
  EXPECT_FALSE(client->isConnected());
  EXPECT_FALSE(ask());
}

TEST_F(NetSocket, ClosesAfterThreeQuietMinutes) {
  say(frame(0, MSG::TipRes));
  Clock::advance(180);
  EXPECT_TRUE(client->checkNetState());
  EXPECT_TRUE(client->isConnected());
  Clock::advance(1);
  EXPECT_TRUE(client->checkNetState());
  EXPECT_FALSE(client->checkNetState());
}

TEST_F(NetSocket, AServerThatStopsReadingHoldsTheGameUpForSecondsOnly) {
  const auto start = std::chrono::steady_clock::now();
  protocol::UseCodeReq request;
  request.set_code(std::string(64 << 20, 'x'));
  EXPECT_FALSE(client->SendMessage(MSG::UseCodeReq, request));
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(30));  // a busy machine's
}

TEST_F(NetSocket, AFloodEndsTheConnectionAndNotTheGame) {
  std::string flood;
  for (int i = 0; i < 100'000; ++i) flood += frame(0, MSG::TipRes);
  for (int i = 0; i < 60 && client->isConnected(); ++i) server.say(flood);  // while no frame is played
  EXPECT_FALSE(client->isConnected());
}

}  // namespace
