// Heroes on the streets of the town.
#include <cmath>

#include "game/Friend.pb.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroMovingManager.h"
#include "hero/HeroRoadManager.h"
#include "net/MsgManager.h"
#include "server/heroes.h"
#include "tests/support/ground.h"
#include "tests/support/town.h"

namespace {

using Street = std::vector<Cell>;

// Where a hero begins to walk, by his direction: parts of the cell.
constexpr Vec2 lanes[] = {{0.9f, 0.9f}, {0.1f, 0.9f}, {0.1f, 0.1f}, {0.9f, 0.1f}};

}  // namespace

class HeroOnStreet : public GroundTest {
 protected:
  static constexpr int farmer = 101, gravel = 11;

  HeroMovingManager& walksOn(const Street& street) {
    for (const Cell cell : street) roads().createRoadAt(cell, gravel);
    HeroMovingManager& hero = copy(*HeroRoadManager::instance->pb->get<HeroMovingManager>());
    hero.show(farmer);
    hero.init(roads().RoadTileMatrix()[street.front()]);
    return hero;
  }
};

// A crossing with dead ends on all sides, a bend, and a single cell: he sees all of it, always in the right
// lane.
TEST_F(HeroOnStreet, KeepsToTheRightAndFindsBackFromDeadEnds) {
  build();
  const Street streets[] = {
      {{5, 5}, {4, 5}, {3, 5}, {6, 5}, {7, 5}, {5, 4}, {5, 3}, {5, 6}, {5, 7}},
      {{15, 5}, {16, 5}, {17, 5}, {17, 6}, {17, 7}},
      {{25, 5}},
  };
  for (const Street& street : streets) {
    HeroMovingManager& hero = walksOn(street);
    std::unordered_map<Cell, int> visits;
    for (int step = 0; step < 1500; ++step) {
      const Cell cell{int(hero.coord.x), int(hero.coord.y)};
      ++visits[cell];
      ASSERT_TRUE(std::ranges::count(street, cell))
          << "he has left the road at " << hero.coord.x << " " << hero.coord.y;
      const Vec2 place = hero.coord - Vec2{float(cell.x), float(cell.y)};
      const Vec2 lane = lanes[hero.lastRound ? hero.direct % 4 : hero.direct - 1];
      ASSERT_NEAR(place.x, lane.x, 0.01f) << step;
      ASSERT_NEAR(place.y, lane.y, 0.01f) << step;
      hero.checkNextDirection({});
    }
    EXPECT_EQ(visits.size(), street.size());
    hero.object().destroy();
  }
}

TEST_F(HeroOnStreet, GoesWhenHisRoadIsTakenAway) {
  build();
  HeroMovingManager& hero = walksOn({{5, 5}});
  const Ref<HeroMovingManager> known(hero);
  frames(50);
  ASSERT_TRUE(known);
  roads().RoadTileMatrix()[{5, 5}]->object().destroy();
  frames(150);
  EXPECT_FALSE(known);
}

class HeroesInTown : public InTown {
 protected:
  void comes(int model) {
    Reply reply(server);
    hire(player, model, 1, reply);
    for (const auto& told : reply.pushes) push(*told);
  }
  static size_t strolling() { return HeroRoadManager::instance->heros.size(); }
};

TEST_F(HeroesInTown, WalkAtHomeOnly) {
  for (const int model : {101, 102, 102, 103}) comes(model);
  ASSERT_TRUE(until([] { return strolling() == 3; }, 10));
  frames(10);
  EXPECT_EQ(strolling(), 3u) << "twins don't walk both";
  click("太棒了");  // three have been hired
  frames(1);
  Camera& camera = *CameraManager::instance->MainCamera;
  for (const float halfHeight : {10.f, 4.f}) {
    const Vec3 there = HeroRoadManager::instance->heros.front()->object().worldPosition();
    camera.halfHeight = halfHeight;
    camera.object().setPosition({there.x, there.y, -200});
    picture(str("hero_street_", halfHeight));
  }

  protocol::HeroDeleteReq request;
  request.add_heroid(1);
  Net::send(request);
  frames(1);
  EXPECT_EQ(strolling(), 2u) << "who has been sold has gone";

  const auto visits = [&](int host) {
    protocol::VisitPlayerReq request;
    request.set_playerid(host);
    Tarn::MsgManager::KeyMsgOver = false;
    Net::send(request);
    ASSERT_TRUE(until([] { return covered(); }, 3));
    ASSERT_TRUE(until([] { return !covered(); }, 60));
    frames(10);
  };
  visits(neighbour);
  EXPECT_EQ(strolling(), 0u) << "in other towns live others";
  visits(player.id);
  EXPECT_EQ(strolling(), 2u);
}
