// What the server tells of single buildings, and how the map shows it.
#include "core/AssetsManager.h"
#include "engine/time.h"
#include "game/BuildingMsg.pb.h"
#include "map/LoadingData.h"
#include "tests/support/town.h"

using Manager = UBuildingManager;
using Type = BuildingType;

class Building : public InTown {
 protected:
  static constexpr int fence = 8001, refreshed = 0, finished = 14;

  struct Told {
    int id, type, x, y, state = 0;
    int64_t seconds = 0;  // that its work still takes
  };
  // As an answer to a login, or as news.
  void tellWorld(const std::vector<Told>& buildings) {
    protocol::BuildingInitRes world;
    fill(*world.mutable_infos(), buildings);
    push(world);
  }
  void tell(int change, const std::vector<Told>& buildings) {
    protocol::BuildingInfosRes news;
    news.set_changetype(change);
    fill(news, buildings);
    push(news);
  }
  static Ref<UBuilding> at(int id) { return Manager::building(id); }
  static std::string pictureOf(int id) { return at(id)->picture().sprite->name; }

 private:
  void fill(protocol::BuildingInfosRes& list, const std::vector<Told>& buildings) {
    for (const Told& told : buildings) {
      protocol::BuildingInfo& info = *list.add_datas();
      info.set_id(told.id);
      info.set_state(told.state);
      if (told.seconds) {
        info.mutable_buildingstate()->set_starttime(server.millis());
        info.mutable_buildingstate()->set_endtime(server.millis() + told.seconds * 1000);
      }
      if (!told.type) continue;
      info.mutable_pro()->set_modelid(told.type);
      info.mutable_pro()->mutable_location()->set_x(told.x);
      info.mutable_pro()->mutable_location()->set_y(told.y);
    }
  }
};

TEST_F(Building, StandsOnItsCells) {
  // The place of a 1 x 1 building on the first cell, and of a larger one.
  UBuilding one;
  const Vec3 first = Manager::reCalculatePos(0, 0, one);
  EXPECT_FLOAT_EQ(first.x, -101);
  EXPECT_FLOAT_EQ(first.y, -49.5f);
  EXPECT_FLOAT_EQ(first.z, -10.491f);
  tellWorld({{1, Type::gaotie, 60, 62}});
  EXPECT_TRUE(at(1)->covers(62, 63));
  EXPECT_FALSE(at(1)->covers(63, 63) || at(1)->covers(62, 64));
}

TEST_F(Building, FencesJoinTheirNeighbours) {
  tellWorld({{1, fence, 60, 62}, {2, fence, 61, 62}, {3, fence, 62, 62}, {4, fence, 61, 64}});
  EXPECT_EQ(at(2)->fenceModel, 5);
  EXPECT_TRUE(pictureOf(2).starts_with("zhalan_05"));
  EXPECT_EQ(at(4)->fenceModel, 0);

  tellWorld({{4, fence, 61, 63}});  // moved
  EXPECT_EQ(at(2)->fenceModel, 13);
  EXPECT_EQ(at(2)->picture().object().scale().x, -1);  // a mirrored shape

  tell(refreshed, {{1, 0, 0, 0, UBuilding::Removed}, {4, 0, 0, 0, UBuilding::Removed}});
  EXPECT_EQ(at(2)->fenceModel, 4);
}

TEST_F(Building, ThatIsRemovedIsNowhereAnyMore) {
  tellWorld({{1, Type::yangyangchang, 60, 62, UBuilding::Working, 500}, {2, Type::yangyangchang, 63, 62}});
  const Ref<UBuilding> old = Manager::buildingforTypeDic.at(Type::yangyangchang);
  tell(refreshed, {{old->id, 0, 0, 0, UBuilding::Removed}, {4711, 0, 0, 0, UBuilding::Removed}});
  EXPECT_FALSE(old);
  EXPECT_EQ(Manager::buildingforTypeDic.at(Type::yangyangchang), at(2)) << "the idle one stands for its type";
  for (const auto& object : Manager::buildingObjectsList) EXPECT_TRUE(object);
  for (const auto& [cell, one] : Manager::buildingCoordList) EXPECT_TRUE(one);
}

TEST_F(Building, ThatIsIdleStandsForItsType) {
  const int old = Manager::buildingforTypeDic.at(Type::yangyangchang)->id;
  const Cell place{at(old)->dx, at(old)->dy};
  tellWorld({{1, Type::yangyangchang, 60, 62},
             {old, Type::yangyangchang, place.x, place.y, UBuilding::Working, 500}});
  EXPECT_EQ(Manager::buildingforTypeDic.at(Type::yangyangchang), at(1));
}

TEST_F(Building, IsASiteUntilItsTimeIsOver) {
  tellWorld({{1, Type::minxiu, 60, 62, UBuilding::Working, 20}, {2, fence, 63, 62, UBuilding::Working, 20}});
  EXPECT_EQ(at(1)->buildtime, 20);
  EXPECT_EQ(pictureOf(1), "gongdi_2x2");
  EXPECT_EQ(pictureOf(2), "gongdi_1x1");
  frames(21);
  EXPECT_EQ(pictureOf(1), "minxiu");
  EXPECT_TRUE(pictureOf(2).starts_with("zhalan_"));
  tell(finished, {{1, 0, 0, 0}});
  EXPECT_EQ(at(1)->state, UBuilding::Idle);
}

TEST_F(Building, AFieldCanBeStolenFromOnceEnoughHasGrown) {
  const int field = Manager::gengdiList.front(), enough = Manager::Instance()->GetMinCropNum();
  ASSERT_GT(enough, 0);
  const auto grows = [&](int change, int crops) {
    protocol::BuildingHusbandryRes field_;
    field_.set_buildingid(field);
    field_.set_changetype(change);
    field_.add_synthesisdata()->set_nownum(crops);
    push(field_);
    return Manager::canBeSteal.contains(field);
  };
  constexpr int collected = 2, grown = 3;
  EXPECT_FALSE(grows(grown, enough - 1));
  EXPECT_TRUE(grows(grown, enough));
  EXPECT_FALSE(grows(collected, 0));
}

TEST_F(Building, WithoutAWindowStandsOutWhenTapped) {
  constexpr int tree = 8102;
  tellWorld({{1, tree, 60, 62}, {2, Type::fengmichang, 63, 62}});
  goTo(at(2));
  const auto outlined = [&] { return std::pair(at(1)->picture().tint, at(2)->picture().tint); };
  tap(*at(1));
  EXPECT_EQ(outlined(), std::pair(Tint::Outline, Tint::Plain));
  tap(*at(2));
  EXPECT_EQ(outlined(), std::pair(Tint::Plain, Tint::Outline));
  picture("building_selected");
  drag({900, 200}, {40, 0});
  EXPECT_EQ(outlined(), std::pair(Tint::Plain, Tint::Plain));
}
