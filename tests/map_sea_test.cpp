// What lies around the town: the sea, the horizon and the clouds.
#include "engine/capture.h"
#include "engine/texture.h"
#include "map/BackGroudManager.h"
#include "map/LoadingData.h"
#include "map/Water.h"
#include "tests/support/town.h"

class MapSea : public InTown {
 protected:
  static Camera& camera() { return *CameraManager::instance->MainCamera; }
  void lookAt(Vec2 place, float halfHeight, const std::string& picture) {
    camera().object().setPosition({place, -200});
    camera().halfHeight = halfHeight;
    frames(0.5f);
    captureScreen()->save("build/shots/" + picture + ".png");
  }
  static Vec2 boat() { return Scene::find("boat")->worldPosition().xy(); }
};

TEST_F(MapSea, KnowsWhereItsWaterIs) {
  EXPECT_TRUE(Water::wet(boat()));
  EXPECT_FALSE(Water::wet({-2, -47})) << "the village square";
}

// The same shore, a second later: waves have moved, and the land is as it was.
TEST_F(MapSea, MovesBesideTheStillLand) {
  for (const float zoom : {5.0f, 11.0f}) {
    lookAt({20, -65}, zoom, str("sea_shore_", zoom, "_now"));
    const auto before = captureScreen();
    frames(1);
    const auto after = captureScreen();
    after->save(str("build/shots/sea_shore_", zoom, "_later.png"));
    const auto changed = [&](Vec2 place) {
      const Vec2 at = camera().toScreen(place);
      int different = 0;
      for (int x = 0; x < 20; ++x)
        for (int y = 0; y < 20; ++y) {
          const int column = int(at.x) + x, row = after->height() - 1 - int(at.y) - y;
          different += before->pixels().at(column, row) != after->pixels().at(column, row);
        }
      return different;
    };
    EXPECT_GT(changed({25, -67}), 300);
    EXPECT_EQ(changed({15, -64}), 0);
  }
}

TEST_F(MapSea, AFingerLeavesRingsThatSpreadAndGo) {
  lookAt(boat() + Vec2{4, -3}, 5, "sea_calm");
  const WaterCamera& rings = *Water::Instance()->waterCamera;
  EXPECT_FALSE(rings.moves());
  Input::touch(0, TouchPhase::Began, {900, 400});
  for (int step = 0; step < 12; ++step) {
    frames();
    Input::touch(0, TouchPhase::Moved, {900.0f + 20 * float(step), 400});
  }
  captureScreen()->save("build/shots/sea_rings.png");
  EXPECT_TRUE(rings.moves());
  Input::touch(0, TouchPhase::Ended, {1120, 400});
  frames(5);
  EXPECT_FALSE(rings.moves());
}

TEST_F(MapSea, ABoatSailsWithTheFingerAndDoesntRunAground) {
  lookAt(boat(), 7, "sea_harbour");
  const Vec2 before = boat(), view = camera().object().position().xy();
  const Vec2 hold = camera().toScreen({before + Vec2{0, 0.4f}, 0});
  drag(hold, {150, 0});
  EXPECT_GT(boat().x, before.x + 1);
  EXPECT_EQ(camera().object().position().xy(), view) << "the map stays";
  EXPECT_FALSE(CameraManager::instance->IsUsingUI);
  drag(camera().toScreen({boat() + Vec2{0, 0.4f}, 0}), {-900, 700});
  EXPECT_TRUE(Water::wet(boat()));
}

TEST_F(MapSea, TheHorizonShrinksAsThePlayerZoomsOut) {
  const BackGroudManager& around = *BackGroudManager::instance;
  for (const auto& [halfHeight, size] : {std::pair{5.f, 1.15f}, {11.f, 0.9f}, {13.f, 0.7f}}) {
    camera().halfHeight = halfHeight;
    frames();
    EXPECT_FLOAT_EQ(around.farView->scale().x, size);
  }
  lookAt({-2, -34}, 9, "sea_north");
}

TEST_F(MapSea, TheRocksInFrontFreezeInWinter) {
  BackGroudManager& around = *BackGroudManager::instance;
  lookAt({-40, -67}, 8, "sea_south");
  EXPECT_EQ(around.frontBGS[0]->sprite, Assets::sprite("Map/Background/front"));
  LoadingData::weathId = 100;
  around.UpdateFrontBG();
  EXPECT_NE(around.frontBGS[0]->sprite, Assets::sprite("Map/Background/front"));
  lookAt({-40, -67}, 8, "sea_winter");
}
