// The local server, as the client hears it: what answers a request and what is pushed after it.
#include <google/protobuf/util/json_util.h>

#include <chrono>

#include "net/messageValue.h"
#include "net/msg.h"
#include "net/send.h"
#include "server/items.h"
#include "server/player.h"
#include "server/town.h"
#include "tests/support/connected.h"
#include "tests/support/otherPlayer.h"

class NetServer : public Connected {
 protected:
  // The replies that get through to the game.
  std::string ask(MSG id, const std::string& request) {
    const auto message = makeMessage(id, {});
    EXPECT_TRUE(google::protobuf::util::JsonStringToMessage(request, message.get()).ok()) << request;
    const size_t before = log.size();
    EXPECT_TRUE(Net::send(*message));
    frames(0.1f);
    std::string heard;
    const std::string mark = "收到消息:::";
    for (size_t i = before; i < log.size(); ++i)
      if (log[i].starts_with(mark)) heard += (heard.empty() ? "" : " ") + log[i].substr(mark.size());
    return heard;
  }
};

TEST_F(NetServer, AnswersOnceAndPushesTheRest) {
  enter();
  std::string shop;
  for (const auto& [id, one] : server.player(Tarn::UserData::userId).of<Standing>().buildings)
    if (one.type == BuildingType::shangdian) shop = str(R"("buildingId": )", id);
  const struct {
    MSG::Id id;
    std::string request, heard;
  } cases[] = {
      {MSG::ItemNumReq, R"({"itemId": 1001})", "ItemNumRes"},
      {MSG::ItemSellReq, R"({"itemId": 1001, "num": 2})", "ItemChangeRes"},
      {MSG::ItemSellReq, R"({"itemId": 1001, "num": 999})", "TipRes"},
      {MSG::BuyItemsReq, R"({"items": [{"itemId": 1001, "num": 3}]})", "ItemChangeRes BuyItemsRes"},
      {MSG::BuyItemsReq, R"({"items": [{"itemId": 1001, "num": 3}, {"itemId": 2, "num": 9}]})", "TipRes"},
      {MSG::UseGmTokenReq, R"({"token": "item 8201 1"})", "ItemChangeRes"},
      {MSG::ItemUseReq, R"({"itemId": 8201, "itemNum": 1, "options": [5002]})",
       "ItemUseRes ItemChangeRes ItemShowRes"},
      {MSG::ItemUseReq, R"({"itemId": 8201, "itemNum": 1, "options": [1001]})", ""},
      {MSG::ShopGoodsReq, "{" + shop + "}", "ShopGoodsRes RedPointRes"},
      {MSG::ShopGoodsReq, "{" + shop + "}", "ShopGoodsRes"},
      {MSG::ShopGoodsReq, R"({"buildingId": 5})", "TipRes"},
      {MSG::UseNumBugReq, R"({"moduleId": 1004, )" + shop + "}", "UseNumBugRes ItemChangeRes ShopGoodsRes"},
      {MSG::UseCodeReq, R"({"code": "wrong"})", "TipRes"},
      {MSG::UseCodeReq, R"({"code": "雾岭传说"})", "UseCodeRes ItemChangeRes ItemShowRes"},
      {MSG::UseCodeReq, R"({"code": "雾岭传说"})", "TipRes"},
      {MSG::UseGmTokenReq, R"({"token": "level 13"})", "LevelRes ItemShowRes ItemChangeRes TaskSingleRes"},
      {MSG::UseGmTokenReq, R"({"token": "task 3"})", "GeneralTipRes"},
      {MSG::UseGmTokenReq, R"({"token": "red 1 2 1"})", "RedPointRes"},
      {MSG::ChangeNameReq, R"({"name": "云上小镇"})", "ChangeNameRes"},
  };
  for (const auto& one : cases) EXPECT_EQ(ask(one.id, one.request), one.heard) << one.request;

  const Bag& bag = server.player(Tarn::UserData::userId).of<Bag>();
  EXPECT_EQ(bag.count(1001), 12 - 2 + 3);
  EXPECT_EQ(bag.count(Bag::CloudCoin), 2000 - 3 * 1);  // the price that the game shows
}

TEST_F(NetServer, StopsAtTheLastLevel) {
  enter();
  ask(MSG::UseGmTokenReq, R"({"token": "level 59"})");
  EXPECT_THAT(ask(MSG::UseGmTokenReq, R"({"token": "exp 999999"})"), testing::HasSubstr("LevelRes"));
  EXPECT_EQ(ask(MSG::UseGmTokenReq, R"({"token": "exp 999999"})"), "ExpRes");
  const Profile& profile = server.player(Tarn::UserData::userId).of<Profile>();
  EXPECT_EQ(profile.level, 60);
  EXPECT_EQ(profile.experience, 128975);  // full
}

TEST_F(NetServer, NoRequestHasTwoAnswers) {
  const auto again = [](Player&, const protocol::KeepAlive&, Reply&) {};
  EXPECT_THROW(on<protocol::KeepAlive>(again), std::logic_error);
}

static int lineTo(int port) {
  const int line = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const sockaddr_in server{
      .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  connect(line, reinterpret_cast<const sockaddr*>(&server), sizeof server);
  return line;
}

// Whether the server hangs up on somebody who says this, instead of waiting for more.
static bool isRefused(int port, std::string_view bytes) {
  const int line = lineTo(port);
  send(line, bytes.data(), bytes.size(), MSG_NOSIGNAL);
  pollfd asked{line, POLLIN, 0};
  char answer;
  const bool refused = poll(&asked, 1, 5000) == 1 && recv(line, &answer, 1, 0) <= 0;
  close(line);
  return refused;
}

TEST_F(NetServer, HangsUpOnImpossibleLengths) {
  using namespace std::string_view_literals;
  const int port = server.game().port();
  // An entry of -8 bytes in a group, and a request of 4 GB.
  EXPECT_TRUE(isRefused(port, "\x7F\0\0\0\1\0\0\0\0\0\0\0\x08\0\0\0\x0B\xFF\xFF\xFF\xF8"sv));
  EXPECT_TRUE(isRefused(port, "\x7F\0\0\0\1\0\0\0\x0B\xFF\xFF\xFF\xF0"sv));
}

// It stands in the debugger, say.
TEST_F(NetServer, AClientThatDoesNotReadHoldsUpNobody) {
  server.serve([&] { server.of<Accounts>().addReady("sleeper", "secret").gameToken = "sleeper"; });
  OtherPlayer sleeper(server.game().port(), "sleeper"), other(server.game().port(), "token of the test");
  for (int i = 0; i < 500; ++i) sleeper.ask("LoginWorldReq", "");
  other.ask("ItemNumReq", "itemId: 1001");
  EXPECT_THAT(other.news(), testing::HasSubstr("ItemNumRes"));
}

TEST_F(NetServer, ConnectionsThatSayNothingHoldUpNobody) {
  const std::string address = server.address();
  const int port = std::stoi(address.substr(address.rfind(':') + 1));
  std::vector<int> lines;
  for (int i = 0; i < 20; ++i) lines.push_back(lineTo(port));
  const auto begun = std::chrono::steady_clock::now();
  EXPECT_TRUE(fetch({address + "/phone/messages"}).ok());
  EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(5)) << "it has waited for them";
  for (const int line : lines) close(line);
}

TEST_F(NetServer, TakesBackWhatHasExpiredAndAsksWhetherTheClientIsThere) {
  enter();
  ask(MSG::UseGmTokenReq, R"({"token": "item 41 4 20"})");
  Player& player = server.player(Tarn::UserData::userId);
  frames(15);
  EXPECT_EQ(player.of<Bag>().count(41), 4);
  frames(15);
  EXPECT_EQ(player.of<Bag>().count(41), 0);
  EXPECT_EQ(player.of<Watch>().answered, 2);
}
