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
