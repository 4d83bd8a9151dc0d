// What the server makes of a player's requests about buildings, and what it charges.
#include "core/tables/building.h"
#include "game/BuildingMsg.pb.h"
#include "server/items.h"
#include "server/player.h"
#include "tests/support/town.h"

using Type = BuildingType;
using Manager = UBuildingManager;

class BuildingServer : public InTown {
 protected:
  static constexpr int tree = 8102, chair = 8105;

  template <class Request>
  void ask(int id) {
    Request request;
    request.set_id(id);
    Net::send(request);
    frames(0.3f);
  }
  // Gives its number, or 0 when the server has refused.
  int place(int type, int x, int y) {
    const auto before = player.of<Standing>().buildings;
    protocol::BuildingCreateReq request;
    request.set_modelid(type);
    request.mutable_location()->set_x(x);
    request.mutable_location()->set_y(y);
    Net::send(request);
    frames(0.3f);
    for (const auto& [id, building] : player.of<Standing>().buildings)
      if (!before.contains(id)) return id;
    return 0;
  }
  bool move(int id, int x, int y) {
    protocol::BuildingMoveReq request;
    request.set_id(id);
    request.mutable_location()->set_x(x);
    request.mutable_location()->set_y(y);
    Net::send(request);
    frames(0.3f);
    return player.of<Standing>().buildings.at(id).x == x;
  }
  double coins() { return player.of<Bag>().count(Bag::Coin); }
  static int stateOf(int id) { return Manager::building(id)->state; }
};

TEST_F(BuildingServer, PlacesAndChargesWhereNothingStands) {
  const double had = coins();
  const int id = place(tree, 60, 62);
  ASSERT_TRUE(id);
  EXPECT_EQ(coins(), had - 8);
  EXPECT_FALSE(place(tree, 60, 62)) << "there is one already";
  EXPECT_FALSE(place(Type::weijiesuodikuai, 62, 62));
  EXPECT_FALSE(place(4711, 62, 62));
  EXPECT_FALSE(place(tree, -1, 62) || place(tree, 99, 62)) << "off the map";
  player.of<Bag>().items[Bag::Coin].num = 7;
  EXPECT_FALSE(place(tree, 62, 62)) << "too dear";
  EXPECT_EQ(coins(), 7);

  EXPECT_FALSE(move(id, 3000, 62));
  EXPECT_TRUE(move(id, 61, 62));
  player.of<Bag>().items[Bag::Coin].num = 100;
  const int other = place(chair, 60, 62);
  EXPECT_FALSE(move(other, 61, 62));
  ask<protocol::BuildingSellReq>(id);
  EXPECT_TRUE(move(other, 61, 62)) << "the tree has gone";
}

TEST_F(BuildingServer, OpensLandForGood) {
  const int plot = Manager::weijiesuoList.front()->id;
  const int experience = player.of<Profile>().experience;
  ask<protocol::SceneLockBuildingReq>(plot);
  ASSERT_EQ(stateOf(plot), UBuilding::Working);
  goTo(Manager::building(plot));
  picture("building_plot");
  ask<protocol::SceneLockBuildingReq>(plot);  // once is enough
  ask<protocol::BuildingGetEndRewardReq>(plot);
  ASSERT_TRUE(Manager::building(plot)) << "too early";

  // The town is built anew from what the server knows.
  for (const char* where : {"visit", "home"}) {
    command(where);
    ASSERT_TRUE(until([] { return covered(); }) && until([] { return !covered(); }, 60));
  }
  ASSERT_EQ(stateOf(plot), UBuilding::Working);
  frames(20);
  ask<protocol::BuildingGetEndRewardReq>(plot);
  EXPECT_FALSE(Manager::building(plot));
  EXPECT_EQ(player.of<Profile>().experience, experience + 10);
}

TEST_F(BuildingServer, ImprovesTheWarehouseForItsMaterials) {
  const int warehouse = Tarn::CommonVariable::InventoryBuildingId;
  constexpr int bolts = 5021;
  const Bag& bag = player.of<Bag>();
  const double had = bag.count(bolts);
  const int level = Manager::building(warehouse)->ModelLevel;
  const int room =
      BuildingLevelJsonData::getItemData(tableKey(Type::cangku * 100 + 1, level + 1))->F_capacity;
  ask<protocol::BuildingUpgradeReq>(warehouse);
  EXPECT_EQ(Manager::building(warehouse)->ModelLevel, level + 1);
  EXPECT_EQ(bag.capacity, room);
  EXPECT_EQ(bag.count(bolts), had - level);
  picture("building_expanded");
  ask<protocol::BuildingUpgradeReq>(warehouse);
  EXPECT_EQ(bag.capacity, room) << "too few bolts";
}

TEST_F(BuildingServer, SpeedsNothingUpForAVideoThatNobodyWatched) {
  const int plot = Manager::weijiesuoList.front()->id;
  ask<protocol::SceneLockBuildingReq>(plot);
  protocol::BuildingAccelerateReq request;
  request.set_id(plot);
  request.set_index(1);
  request.set_repaytype(1);
  Net::send(request);
  frames(0.3f);
  EXPECT_LT(Net::Connection::now(), Manager::building(plot)->endTime);
}

TEST_F(BuildingServer, RepairsWhatIsBroken) {
  const Ref<UBuilding> cafe = Manager::buildingforTypeDic.at(Type::shangye02);
  ASSERT_EQ(cafe->state, UBuilding::Broken);
  goTo(cafe);
  tap(*cafe);
  frames(1);
  click("btnUnlock");
  frames(1);
  EXPECT_EQ(cafe->state, UBuilding::Working);
  EXPECT_EQ(coins(), 20000 - 700);
  frames(50);
  ask<protocol::BuildingGetEndRewardReq>(cafe->id);
  EXPECT_EQ(cafe->state, UBuilding::Idle);
}
