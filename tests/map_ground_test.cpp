#include "tests/map_support.h"

class MapGround : public GroundTest {};

TEST_F(MapGround, LooksLikeATown) {
  build();
  captureScreen()->save("build/shots/ground_home.png");
  SceneObject& camera = CameraManager::instance->MainCamera->object();
  CameraManager::instance->MainCamera->halfHeight = 11;
  captureScreen()->save("build/shots/ground_far.png");
  CameraManager::instance->MainCamera->halfHeight = 4;
  captureScreen()->save("build/shots/ground_near.png");
  CameraManager::instance->MainCamera->halfHeight = 26;
  camera.setPosition({-2, -49.5, -200});
  captureScreen()->save("build/shots/ground_all.png");
}
