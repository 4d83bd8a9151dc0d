// The ground that the player sees: where things lie, what they look like, and what stays when another town is
// shown.
#include "map/LoadingData.h"
#include "protocol/game/BuildingMsg.pb.h"
#include "tests/map_support.h"

class MapGround : public GroundTest {
 protected:
  static void shoot(const std::string& name, Vec2 at, float halfHeight) {
    Camera& camera = *CameraManager::instance->MainCamera;
    camera.object().setPosition({at, -200});
    camera.halfHeight = halfHeight;
    captureScreen()->save("build/shots/ground_" + name + ".png");
  }
};

TEST_F(MapGround, LooksLikeATown) {
  build();
  shoot("home", {0, -47}, 7);
  shoot("all", {-2, -49.5f}, 26);
  shoot("harbour", {27, -58}, 9);
  shoot("lake", {-24, -40}, 7);
  shoot("beach", {-35, -55}, 4);
  shoot("fields", {-33, -50}, 8);
}
