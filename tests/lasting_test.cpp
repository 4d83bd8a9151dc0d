// What the server knows is still there when it is started again, however it has ended.
#include "server/lasting.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <optional>

#include "engine/files.h"
#include "engine/http.h"
#include "engine/time.h"
#include "game/Guide.pb.h"
#include "game/Item.pb.h"
#include "game/Pay.pb.h"
#include "net/msg.h"
#include "server/accounts.h"
#include "server/archiveFile.h"
#include "server/calendar.h"
#include "server/game.h"
#include "server/guide.h"
#include "server/items.h"
#include "server/notices.h"
#include "server/town.h"
#include "tests/support/served.h"

namespace fs = std::filesystem;
using nlohmann::json;

class Restart : public testing::Test {
 protected:
  static constexpr int64_t evening = 1'790'000'000'000;
  const fs::path file = dataFolder() / "town.db";
  std::optional<Server> server;
  std::unique_ptr<OtherPlayer> client;
  int me = 0;

  void SetUp() override { Clock::drive(evening); }

  void start() {
    client = nullptr;
    server.reset();
    server.emplace(Server::Options{.file = file});
    server->serve([&] {
      server->of<Newcomers>().guided = false;
      announceEvents(*server);
      server->of<Notices>().announcements.clear();  // each server says them once
      Account& account = server->of<Accounts>().addReady("xiaomai", "secret");
      account.gameToken = "token";
      me = account.id;
    });
    client = std::make_unique<OtherPlayer>(server->game().port(), "token");
  }
  Player& player() { return server->player(me); }
  int building(int type) { return firstBuilding(*server, player(), type); }
  double has(int item) {
    std::lock_guard hold(server->lock());
    return player().of<Bag>().count(item);
  }
  std::string name() {
    std::lock_guard hold(server->lock());
    return player().name;
  }
  void change(const std::string& statements) const {  // in the file
    sqlite3* database = nullptr;
    ASSERT_EQ(sqlite3_open(file.c_str(), &database), SQLITE_OK);
    EXPECT_EQ(sqlite3_exec(database, statements.c_str(), nullptr, nullptr, nullptr), SQLITE_OK);
    sqlite3_close(database);
  }
  // What an older version has left of a part.
  void leave(int owner, const std::string& part, const nlohmann::json& content) const {
    std::string hex;
    for (const uint8_t byte : nlohmann::json::to_cbor(content)) hex += str(std::hex, byte >> 4, byte & 15);
    change(str("insert or replace into parts values (", owner, ", '", part, "', x'", hex, "')"));
  }
  std::vector<std::string> files() const {
    std::vector<std::string> names;
    for (const auto& entry : fs::directory_iterator(file.parent_path()))
      if (entry.path().filename().string().starts_with("town.db")) names.push_back(entry.path().filename());
    std::ranges::sort(names);
    return names;
  }
};

// --- All that a player can do ---

class RestartInTown : public Restart {
 protected:
  void ask(const std::string& request) { ::ask(*server, player(), *client, request); }
  // All that the player is told who comes in and looks into everything.
  std::string told() {
    client = std::make_unique<OtherPlayer>(server->game().port(), "token");
    for (const char* question : {"HeroInfosReq",
                                 "ActivityInfosReq",
                                 "NoticeListReq",
                                 "TaskListReq",
                                 "TaskListReq moduleId: 11",
                                 "TaskListReq moduleId: 12",
                                 "TaskListReq moduleId: 15",
                                 "TaskListReq moduleId: 16",
                                 "TaskListReq moduleId: 28",
                                 "TaskListReq moduleId: 29",
                                 "ScoreInfoReq activityId: 5",
                                 "ScoreInfoReq activityId: 6",
                                 "ScoreInfoReq activityId: 1",
                                 "ScoreRankReq activityId: 2",
                                 "ActivityItemInfoReq imteId: 201020",
                                 "ActiveBaseShowReq activityId: 21",
                                 "RechargeGiftInfoReq",
                                 "SginGroupListReq signGroup: 11",
                                 "SginGroupListReq signGroup: 12",
                                 "SginGroupListReq signGroup: 13",
                                 "OnlineRewardBaseShowReq",
                                 "MonthlyCardInfoReq",
                                 "PrivilegesInfoReq",
                                 "PayOrdersListReq moduleId: 62",
                                 "ShopGoodsReq buildingId: $501",
                                 "PortListReq buildingId: $2301",
                                 "TrainListReq buildingId: $2201",
                                 "BuildingBuffsRewardLockShowReq buildingId: $2201",
                                 "ExpressListReq buildingId: $2101",
                                 "MarketMainShowReq",
                                 "MarketSceneAllReq",
                                 "MarketSellRecordReq",
                                 "MallScoreBaseShowReq",
                                 "HeroDrawConfigReq",
                                 "HeroRelationBuildingReq buildingId: $101",
                                 "FriendsListReq",
                                 "FriendRequestListReq",
                                 "HelpBaseReq otherId: 9001",
                                 "ChatPersonListReq",
                                 "MailListReq",
                                 "FishingBaseShowReq",
                                 "SmallgameBaseReq activityId: 3",
                                 "SmallgameBaseReq activityId: 6",
                                 "SmallGameTicketTaskInfoReq",
                                 "RewardAdNumReq adId { moduleId: 81 }",
                                 "FarmRandomStealBaseReq",
                                 "VisitPlayerReq playerId: 9001"})
      ask(question);
    std::string all = client->news();
    const std::string address = server->address();  // which is another one after each start
    for (size_t at; (at = all.find(address)) != all.npos;) all.erase(at, address.size());
    return all;
  }
  void pay(const std::string& goods) {
    client->news();
    ask("PayOrderTryTolvanReq payOrderModelId: " + goods);
    const auto order = client->heard<protocol::PayOrderTryTolvanRes>(MSG::PayOrderTryTolvanRes).at(0);
    nlohmann::json notice{{"orderId", order.orderplayerid()}, {"extra", order.attachinfo()}, {"amount", 28}};
    Http::sendNow({server->address() + "/orlith/game/pay/tolvan/pay", "POST", {}, notice.dump()});
  }
};

TEST_F(RestartInTown, EverythingIsAsItWas) {
  start();
  server->serve([&] {
    for (auto& [id, held] : player().of<Bag>().items) held.num = 5000;
    player().of<Bag>().capacity = 1'000'000;
  });
  for (const char* deed : {"ChangeNameReq name: '云上小镇'",
                           "HeadChangeReq head: 3",
                           "UseCodeReq code: '雾岭传说'",
                           "UseGmTokenReq token: 'buff 111 3600'",
                           "FinishGuideReq guideId: 0 step: 1",
                           "BuildingCreateReq modelId: 8102 location { x: 60 y: 62 }",
                           "SceneLockBuildingReq id: $2402",
                           "BuildingUpgradeReq id: $301",
                           "SceneWayReq datas { x: 60 y: 60 way: 0 }",
                           "BuildingSynthesisReq buildingId: $201 index: 1 synthesisId: 1001",
                           "BuildingSynthesisReq buildingId: $105 synthesisId: 2001",
                           "HeroDrawReq drawTpye: 1",
                           "HeroEnterBuildingReq buildingId: $101 heroId: 1",
                           "PortSendReq buildingId: $2301 portId: 1",
                           "PortResetReq buildingId: $2301 portId: 2",
                           "TrainGetReq buildingId: $2201 trainId: 1 index: 1",
                           "TrainGetReq buildingId: $2201 trainId: 1 index: 2",
                           "TrainGetReq buildingId: $2201 trainId: 1 index: 3",
                           "ExpressGetReq buildingId: $2101 expressId: 1",
                           "MarketGoodsChangeReq itemId: 1001 itemNum: 5",
                           "MarketFurnitureCreateReq containerGroup: 2",
                           "ShopSwapMountBuyReq moduleId1: 62 mount: 6223",
                           "UseNumBugReq moduleId: 1004 buildingId: $501",
                           "BuyPrivilegeReq privilegeId: 1",
                           "ActivityItemExchangeReq imteId: 201020 num: 1",
                           "ExchangeGainReq index: 1",
                           "MailHandleReq mailId: 1 state: 2",
                           "MailHandleReq mailId: 1 state: 3",
                           "NoticeHandleReq id: 1 state: 3",
                           "FriendRequestReq playerId: 9001",
                           "ChatSendReq channel: 1 playerId: 9001 chat: '你好'",
                           "VisitPlayerReq playerId: 9001",
                           "FishingBaseShowReq",
                           "FishingReadyReq baitId: 7101",
                           "FishingResultReq result: 1",
                           "SmallgameStartReq activityId: 6",
                           "SmallgameEndReq activityId: 6 gameEndData: '700' isWin: true",
                           "RecoverCostReq activityId: 3",
                           "SginBaseRewardReq signGroup: 11 signNum: 1",
                           "SginBaseRewardReq signGroup: 12 signNum: 1",
                           "RewardAdStartReq adId { moduleId: 81 } checkCode: 7",
                           "RewardAdEndReq checkCode: 7",
                           "TaskGetRewardReq taskId: 16001"}) {
    ask(deed);
    client->news();
  }
  ask(str("SmallGameTicketTaskReceiveReq taskId: ", 10 * dayOf(server->millis())));
  pay("100201");
  for (int i = 0; i < 10; ++i) {
    Clock::advance(9);
    ask("KeepAliveClientReq");
    client->news();
  }
  told();  // customers of the market come when somebody looks
  const std::string before = told();
  start();
  EXPECT_EQ(told(), before);
}

TEST_F(RestartInTown, WhatWasUnderWayIsDoneInTheMorning) {
  start();
  server->serve([&] {
    for (auto& [id, held] : player().of<Bag>().items) held.num = 5000;
    player().of<Bag>().capacity = 1'000'000;
  });
  for (const char* deed :
       {"BuildingSynthesisReq buildingId: $201 index: 1 synthesisId: 1001", "SceneLockBuildingReq id: $2402",
        "TrainGetReq buildingId: $2201 trainId: 1 index: 1",
        "TrainGetReq buildingId: $2201 trainId: 1 index: 2",
        "TrainGetReq buildingId: $2201 trainId: 1 index: 3", "SginBaseRewardReq signGroup: 11 signNum: 1"})
    ask(deed);
  client->news();
  const double wheat = has(1001);
  server.reset();
  Clock::advance(12 * 3600);
  start();
  for (const char* deed :
       {"BuildingSynthesisCollectReq buildingId: $201 index: 1", "BuildingGetEndRewardReq id: $2402",
        "TrainListReq buildingId: $2201", "SginBaseRewardReq signGroup: 11 signNum: 2"})
    ask(deed);
  const std::string news = client->news();
  EXPECT_GT(has(1001), wheat);
  EXPECT_EQ(player().of<Standing>().buildings.at(building(2402)).state, Standing::Idle);
  EXPECT_THAT(news, testing::HasSubstr("TrainUpdataRes"));
  EXPECT_THAT(news, testing::HasSubstr("ItemShowRes")) << "the second day's present";
}

// Goods, furniture, buildings and products that were there when it was played last.
TEST_F(RestartInTown, WhatHasLeftTheTablesIsNoHindrance) {
  constexpr int gone = 4711, counter = 2001;
  start();
  const int shop = building(BuildingType::shangdian);
  server->serve([&] { player().of<Standing>().add({.type = gone, .x = 60, .y = 62}); });
  server.reset();
  const nlohmann::json place{{"x", 7}, {"y", 7}}, crate{{"wish", {{"item", gone}, {"count", 3}}}};
  leave(me, "Customer", {{"bought", {"R101", "X99"}}});
  leave(me, "Hall", {{"furniture", {{gone, place}, {counter, place}}}});
  leave(me, "Port", {{"orders", {{{"crates", {crate}}}}}});
  leave(me, "Shops", {{"shelves", {{shop, {{"goods", {gone}}, {"sold", {false}}, {"changes", INT64_MAX}}}}}});
  start();
  const std::pair<const char*, const char*> cases[] = {
      {"MarketSceneAllReq", "furnitureId: 2001"},
      {"ShopGoodsReq buildingId: $501", "goodsId: 34"},  // bait, as always
      {"BuildingCreateReq modelId: 8102 location { x: 60 y: 62 }", "changeType: 11"},
      {"PortGetReq buildingId: $2301 portId: 1 index: 1", "TipRes id: 310"}};
  for (const auto& [request, answer] : cases) {
    client->news();
    ask(request);
    EXPECT_THAT(client->news(), testing::HasSubstr(answer)) << request;
  }
  server->serve([&] { server->of<Accounts>().all.front().token = "account"; });
  const HttpAnswer orders = Http::sendNow(
      {server->address() + "/mall/page", "POST", {{"Authorization", "account"}}, "pages/order/list"});
  EXPECT_THAT(orders.body, testing::HasSubstr("五常大米5斤"));
}

// A lesson that gets one more step is over for those who have finished it, and pays them nothing.
TEST_F(RestartInTown, WhatIsLearntStaysSo) {
  constexpr int sales = 4;
  start();
  server.reset();
  leave(me, "Guided", {{"newcomer", true}, {"done", {{sales, 4}}}, {"learnt", {sales}}});
  start();
  EXPECT_THAT(client->news(), testing::HasSubstr("guides { guideId: 4 step: 5 }"));
  ask("FinishGuideReq guideId: 4 step: 5 flag: 1");
  EXPECT_THAT(client->news(), testing::Not(testing::HasSubstr("ExpRes")));
}

TEST_F(RestartInTown, InventedNumbersLeaveNothingBehind) {
  start();
  for (const std::string request :
       {"HelpBaseReq otherId: ", "HelpBuildReq buildId: 1 otherId: ", "VisitPlayerReq playerId: ",
        "FriendRequestReq playerId: ", "ShopGoodsReq buildingId: ", "ScoreRankReq activityId: "})
    ask(request + "1234567891");
  client->news();
  server.reset();
  EXPECT_EQ(readFile(file).value().find("\x49\x96\x02\xD3"), std::string::npos);
}

// --- However the server ends ---

TEST_F(Restart, AKilledServerHasLostNothingThatItSaid) {
  constexpr int wheat = 1001, requests = 50;
  for (int round = 0; round < 6; ++round) {
    start();
    server->serve([&] { player().of<Bag>().items[wheat].num = 5000; });
    const double coins = has(Bag::Coin);
    client = nullptr;
    server.reset();

    int ports[2];
    ASSERT_EQ(pipe(ports), 0);
    const pid_t other = fork();
    if (!other) {
      start();
      const int port = server->game().port();
      if (write(ports[1], &port, sizeof port) == sizeof port) pause();
      _exit(0);
    }
    int port = 0;
    ASSERT_EQ(read(ports[0], &port, sizeof port), ssize_t(sizeof port));
    client = std::make_unique<OtherPlayer>(port, "token");
    client->news();
    for (int i = 0; i < requests; ++i) client->ask("ItemSellReq", "itemId: 1001 num: 1");
    usleep(unsigned(round) * 1000);
    kill(other, SIGKILL);
    waitpid(other, nullptr, 0);
    double said = 5000;
    for (const auto& change : client->heard<protocol::ItemChangeRes>(MSG::ItemChangeRes))
      for (const auto& item : change.items())
        if (item.itemid() == wheat) said = item.num();

    start();
    EXPECT_LE(has(wheat), said);
    EXPECT_EQ(has(Bag::Coin), coins + sellingPrice(wheat) * (5000 - has(wheat))) << "half of a request";
  }
}

TEST_F(Restart, WhatCannotBeWrittenHasNotHappened) {
  start();
  server->serve([&] { server->of<Accounts>().addReady("newcomer", "secret").gameToken = "other"; });
  client->news();
  const double coins = has(Bag::Coin);
  signal(SIGXFSZ, SIG_IGN);
  const rlimit full{1, RLIM_INFINITY}, room{RLIM_INFINITY, RLIM_INFINITY};
  setrlimit(RLIMIT_FSIZE, &full);
  client->ask("ItemSellReq", "itemId: 1001 num: 1");
  EXPECT_EQ(client->news(), "TipRes id: 7\n");
  EXPECT_EQ(has(Bag::Coin), coins);
  EXPECT_EQ(has(1001), 12);
  EXPECT_EQ(OtherPlayer(server->game().port(), "other").news(), "LoginRes state: 7\n");
  setrlimit(RLIMIT_FSIZE, &room);
  client->ask("ItemSellReq", "itemId: 1001 num: 1");
  EXPECT_THAT(client->news(), testing::HasSubstr("ItemChangeRes"));
  start();
  EXPECT_EQ(has(1001), 11);
}

namespace {

std::atomic<bool> dawdling = false;
const bool dawdles =
    on<protocol::GuideListReq>([](Player& player, const protocol::GuideListReq&, Reply& reply) {
      dawdling = true;
      usleep(300'000);
      reply.server.game().push(player, protocol::GuideListRes());
      dawdling = false;
    });

}  // namespace

TEST_F(Restart, ARequestUnderWayEndsBeforeTheServer) {
  start();
  client->ask("GuideListReq", "");
  while (!dawdling) std::this_thread::yield();
  server.reset();
  EXPECT_FALSE(dawdling);
}

// --- Files that aren't what the server has left ---

TEST_F(Restart, ADamagedFileIsKeptAndTheGameBeginsAnew) {
  start();
  client->ask("ItemSellReq", "itemId: 1001 num: 1");
  client->news();
  server.reset();
  const std::string whole = readFile(file).value();
  int number = 0;
  for (const std::string& damaged :
       {whole.substr(0, whole.size() / 2), std::string(), std::string("no town")}) {
    SCOPED_TRACE(damaged.size());
    writeFile(file, damaged);
    start();
    EXPECT_EQ(has(1001), 12);
    EXPECT_EQ(readFile(str(file.string(), ".old", ++number)), damaged);
    server.reset();
  }
}

TEST_F(Restart, ADamagedPartBeginsAnewAndTheRestGoesOn) {
  start();
  for (const char* deed : {"ItemSellReq itemId: 1001 num: 1", "ChangeNameReq name: '云上小镇'"}) {
    const std::string request = deed;
    client->ask(request.substr(0, request.find(' ')), request.substr(request.find(' ')));
  }
  client->news();
  server.reset();
  change("update parts set bytes = x'ff' where name = 'Bag'");
  change("update parts set bytes = cast(x'bb' || substr(bytes, 2) as blob) where name = 'Profile'");
  start();
  EXPECT_EQ(has(1001), 12);
  EXPECT_EQ(name(), "云上小镇");
  EXPECT_THAT(files(), testing::Contains("town.db.old1"));
  start();
  EXPECT_THAT(files(), testing::Not(testing::Contains("town.db.old2"))) << "the damage is gone";
}

// An index that belongs to another order of the rows, and a part that makes no sense.
TEST_F(Restart, AWrongIndexIsMadeAnew) {
  start();
  client->ask("ItemSellReq", "itemId: 1001 num: 1");
  client->ask("ChangeNameReq", "name: '云上小镇'");
  client->news();
  server.reset();
  change(R"(update parts set bytes = x'ff' where name = 'Bag';
            create table sorted (owner integer, name text, bytes blob, primary key (owner, name));
            insert into sorted select * from parts order by name desc;
            pragma writable_schema = on;
            update sqlite_schema set rootpage = (select sum(rootpage) from sqlite_schema where type = 'index')
              - rootpage where type = 'index')");
  for (int left = 12; left > 9; --left) {
    start();
    EXPECT_EQ(has(1001), left);
    EXPECT_EQ(name(), "云上小镇");
    client->ask("ItemSellReq", "itemId: 1001 num: 1");
    client->news();
  }
  EXPECT_THAT(files(), testing::Not(testing::Contains("town.db.old2")));
}

TEST_F(Restart, WhatIsDeletedMeanwhileIsWrittenAnew) {
  const auto sell = [&] {
    client->ask("ItemSellReq", "itemId: 1001 num: 1");
    EXPECT_THAT(client->news(), testing::HasSubstr("ItemChangeRes"));
  };
  const auto playedOn = [&] {
    start();
    return has(1001);
  };
  start();
  sell();
  const int before = me;
  fs::remove_all(file.parent_path());
  sell();
  EXPECT_EQ(playedOn(), 10);
  EXPECT_EQ(me, before);

  // Another server has begun there meanwhile.
  const fs::path moved = file.parent_path() / "moved.db";
  sell();
  fs::rename(file, moved);
  writeFile(file, "another town");
  sell();
  server.reset();
  EXPECT_EQ(readFile(file), "another town");
  fs::rename(file.string() + ".old1", file);
  EXPECT_EQ(playedOn(), 8);
  server.reset();
  fs::rename(moved, file);
  EXPECT_EQ(playedOn(), 9) << "as it was when it was moved";
}

TEST_F(Restart, AFileThatMayNotBeWrittenGoesOnInAnother) {
  start();
  client->ask("ItemSellReq", "itemId: 1001 num: 1");
  client->news();
  server.reset();
  fs::permissions(file, fs::perms::owner_read);
  constexpr uid_t nobody = 65534;  // root may write everything
  const bool root = geteuid() == 0;
  if (root) {
    for (const fs::path& path : {file, file.parent_path()}) ASSERT_EQ(chown(path.c_str(), nobody, nobody), 0);
    ASSERT_EQ(seteuid(nobody), 0);
  }
  const std::string before = readFile(file).value();
  start();
  EXPECT_EQ(has(1001), 11);
  EXPECT_EQ(readFile(file.string() + ".old1"), before);
  client->ask("ItemSellReq", "itemId: 1001 num: 1");
  client->news();
  start();
  EXPECT_EQ(has(1001), 10);
  server.reset();
  if (root) ASSERT_EQ(seteuid(0), 0);
}

TEST_F(Restart, APortBelongsToOneServerUntilItEnds) {
  start();
  const std::string address = server->address();
  const int port = std::stoi(address.substr(address.rfind(':') + 1));
  EXPECT_THROW(Server({.webPort = port}), std::runtime_error);
  EXPECT_TRUE(Http::sendNow({address + "/phone/messages"}).ok());
  server.reset();
  EXPECT_NO_THROW(Server({.webPort = port})) << "the old connection lingers";
}

TEST_F(Restart, TwoServersDoNotShareAFile) {
  start();
  EXPECT_THROW(Server({.file = file}), std::runtime_error);
  client->ask("ItemSellReq", "itemId: 1001 num: 1");
  EXPECT_THAT(client->news(), testing::HasSubstr("ItemChangeRes"));
}

TEST_F(Restart, ANewGameKeepsTheOldOne) {
  start();
  client->ask("ItemSellReq", "itemId: 1001 num: 1");
  client->news();
  server.reset();
  server.emplace(Server::Options{.file = file, .anew = true});
  EXPECT_EQ(has(1001), 12);
  server.reset();
  fs::rename(file.string() + ".old1", file);
  start();
  EXPECT_EQ(has(1001), 11);
}

// --- Other versions ---

namespace {

struct Shelf {
  std::vector<std::string> books;
  int dust = 3;
};
LASTS((Shelf, Bookcase), (books, volumes), dust)

}  // namespace

class OtherVersion : public Restart {
 protected:
  std::mutex logging;
  std::string said, before;  // by this server, and the file that it has found
  Log::Subscription subscription = Log::subscribe(Log::On::WritingThread, [this](const LogEntry& entry) {
    const std::lock_guard hold(logging);
    said += entry.text + "\n";
  });

  // A server of this version goes on with what another one has left.
  void takeOver(const json& parts, int owner = 0) {
    start();
    server.reset();
    for (const auto& [part, content] : parts.items()) leave(owner, part, content);
    change("pragma user_version = 1");
    before = readFile(file).value();
    startAgain();
  }
  void startAgain() {
    said.clear();
    start();
  }
  // What lies in the file after a visit.
  json kept(const std::string& part) {
    server->serve([&] { server->of<Shelf>().books.push_back("三"); });
    client = nullptr;
    server.reset();
    for (const ArchiveFile::Row& row : ArchiveFile(file).rows())
      if (row.name == part) return json::from_cbor(row.bytes);
    return nullptr;
  }
};

TEST_F(OtherVersion, AnOlderFileIsTakenOver) {
  takeOver({{"Bookcase", {{"volumes", {"一", "二"}}}}});
  EXPECT_THAT(said, testing::Not(testing::HasSubstr("doesn't know")));
  EXPECT_EQ(readFile(file.string() + ".old1"), before);
  server->serve([&] {
    EXPECT_THAT(server->of<Shelf>().books, testing::ElementsAre("一", "二"));
    EXPECT_EQ(server->of<Shelf>().dust, 3);
  });
  EXPECT_EQ(has(1001), 12);
  EXPECT_EQ(kept("Bookcase"), json({{"volumes", {"一", "二", "三"}}, {"dust", 3}}))
      << "older ones read it, too";
}

// A newer version's parts and members are there again when it comes back. What has become another kind of
// value is in the old file.
TEST_F(OtherVersion, WhatItDoesNotKnowIsNamedAndKept) {
  const json pond{{"fish", {{1, "鲤鱼"}}}};
  takeOver({{"Pond", pond}, {"Bookcase", {{"volumes", {"一"}}, {"dust", "thick"}, {"owner", 7}}}});
  EXPECT_THAT(said, testing::HasSubstr("doesn't know (Bookcase.dust, Bookcase.owner, Pond)"));
  EXPECT_EQ(readFile(file.string() + ".old1"), before);
  EXPECT_EQ(kept("Bookcase"), json({{"volumes", {"一", "三"}}, {"dust", 3}, {"owner", 7}}));
  startAgain();
  EXPECT_THAT(said, testing::Not(testing::HasSubstr("doesn't know"))) << "once is enough";
  EXPECT_EQ(kept("Pond"), pond);
}

// What has gone since stays there as null.
static json withGone(const json& before, json now) {
  if (before.is_object() && now.is_object())
    for (const auto& [name, value] : before.items()) now[name] = withGone(value, now.value(name, json()));
  if (before.is_array() && now.is_array())
    for (size_t i = 0; i < std::min(before.size(), now.size()); ++i) now[i] = withGone(before[i], now[i]);
  return now;
}

// tests/kept/town.json is what players have in their towns: something in each member of each part.
TEST_F(OtherVersion, KeptTownLosesNothing) {
  const fs::path town = "tests/kept/town.json";
  constexpr int somebody = 1;
  const auto readMessages = [](int, json::parse_event_t, json& read) {
    if (read.is_object() && read.contains("bytes")) read = json::binary(read["bytes"]);
    return true;
  };
  const json players = json::parse(readFile(town).value(), readMessages);
  json parts = players, now;
  for (const auto& [part, bytes] : Archive::examples())
    if (part != "Bookcase") now[part] = json::from_cbor(bytes);
  for (const auto& [part, content] : players.items())
    if (content.is_null()) {
      parts.erase(part);
      EXPECT_FALSE(now.contains(part)) << part << " was something else in the towns that players have, and "
                                       << "needs another name there: server/lasting.h says how";
    }
  takeOver(parts, somebody);
  if (said.find("doesn't know") != said.npos)
    FAIL() << said
           << "Players would lose that. What has another name now keeps the old one in their towns, and "
           << "what has become another kind of value gets a new name: server/lasting.h says how. What is "
           << "meant to go becomes null in " << town << ", and nothing else can have its name.";
  if (!std::getenv("KEEP") || HasFailure()) return;
  now = withGone(players, now);
  std::string all;
  for (const auto& [part, content] : now.items())
    all += (all.empty() ? "{\n" : ",\n") + json(part).dump() + ": " + content.dump();
  writeFile(town, all + "\n}\n", 0644);
}
