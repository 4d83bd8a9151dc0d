// What the server makes of production: slots, queues, prices, and help from visitors.
#include "building/UBuilding.h"
#include "game/BuildingMsg.pb.h"
#include "server/items.h"
#include "server/player.h"
#include "tests/support/town.h"

using Type = BuildingType;
using Manager = UBuildingManager;

class ProductionServer : public InTown {
 protected:
  static constexpr int flour = 4001, popcorn = 4003, egg = 3001, henFeed = 2002, wheat = 1001;

  static int one(int type) { return Manager::buildingforTypeDic.at(type)->id; }
  void make(int building, int recipe, int slot = 0) {
    protocol::BuildingSynthesisReq request;
    request.set_buildingid(building);
    request.set_index(slot);
    request.set_synthesisid(recipe);
    Net::send(request);
    frames(0.2f);
  }
  void collect(int building, int place) {
    protocol::BuildingSynthesisCollectReq request;
    request.set_buildingid(building);
    request.set_index(place);
    Net::send(request);
    frames(0.2f);
  }
  double has(int item) { return player.of<Bag>().count(item); }
  // What the client was told of a factory: at work, waiting, finished.
  static std::array<int, 3> state(int factory) {
    const auto& told = *Manager::building(factory)->factoryData;
    return {told.has_synthesisdata(), told.waitlist_size(), told.finishlist_size()};
  }
};

TEST_F(ProductionServer, FactoriesWorkOffTheirQueue) {
  using State = std::array<int, 3>;
  const int mill = one(Type::shipinjiagongchang);
  for (int i = 0; i < 4; ++i) make(mill, flour);
  EXPECT_EQ(state(mill), (State{1, 2, 0})) << "three places at the first level";
  EXPECT_EQ(has(wheat), 12 - 3 * 3);
  make(mill, popcorn + 1000);
  make(mill, egg);
  EXPECT_EQ(state(mill), (State{1, 2, 0})) << "it makes nothing else";

  collect(mill, 1);
  EXPECT_EQ(has(flour), 12) << "too early";
  frames(70);  // two of them are ready
  EXPECT_EQ(state(mill), (State{1, 0, 2}));
  const int room = std::exchange(player.of<Bag>().capacity, 1000);
  collect(mill, 2);
  EXPECT_EQ(state(mill), (State{1, 0, 2})) << "the warehouse is full";
  player.of<Bag>().capacity = room;
  collect(mill, 2);
  EXPECT_EQ(state(mill), (State{1, 0, 1}));
  EXPECT_EQ(has(flour), 13);
}

TEST_F(ProductionServer, FactoriesStopWhileNobodyFetchesTheirProducts) {
  const int mill = one(Type::shipinjiagongchang);
  player.of<Bag>().items[wheat].num = 100;
  for (int i = 0; i < 8; ++i) {
    make(mill, flour);
    frames(31);
  }
  EXPECT_EQ(state(mill)[2], 6);
  collect(mill, 1);
  EXPECT_EQ(state(mill), (std::array<int, 3>{1, 0, 6})) << "the seventh has waited in the machine";
}

TEST_F(ProductionServer, FarmsHaveASlotForEachAnimal) {
  const int hens = one(Type::danjichang);
  for (const int slot : {1, 3, 3, 4, 0}) make(hens, egg, slot);
  EXPECT_EQ(has(henFeed), 10) << "there are three slots, and one was taken twice";
  protocol::BuildingAccelerateReq hurry;
  hurry.set_id(hens);
  hurry.set_index(3);
  Net::send(hurry);
  frames(0.2f);
  EXPECT_EQ(has(Bag::Jewel), 299);
  collect(hens, 1);
  collect(hens, 3);
  EXPECT_EQ(has(egg), 13);
}

TEST_F(ProductionServer, HelpSavesTimeUntilItIsUsedUp) {
  Player& friendOf = server.player(server.of<Accounts>().add().id);
  friendOf.name = "朋友";
  auto& site = *friendOf.of<Standing>().buildings.begin();
  site.second.state = Standing::Working;
  site.second.end = server.millis() + 1'000'000;
  protocol::HelpBuildReq help;
  help.set_otherid(friendOf.id);
  help.set_buildid(site.first);
  for (int i = 0; i < 4; ++i) {
    Net::send(help);
    frames(0.2f);
  }
  EXPECT_NEAR(double(site.second.end - server.millis()), 1'000'000 * 0.8 * 0.8 * 0.8, 10'000);
  EXPECT_EQ(site.second.helps, 0);
  EXPECT_EQ(has(Bag::Coin), 20030);
  EXPECT_EQ(Manager::instance->helpNum, 7);

  site.second.helps = 3;
  site.second.end = server.millis();
  EXPECT_EQ(site.second.helpsLeft(server.millis()), 0) << "it waits for its owner";
  Net::send(help);
  frames(0.2f);
  EXPECT_EQ(site.second.helps, 3);
}
