/*
 * Takes the building's place in the world through the main camera to the screen, and from there to
 * where the sign goes.
 */
#include "building/overBuilding.h"

#include "building/UBuilding.h"
#include "engine/pointer.h"
#include "map/CameraManager.h"

void putOver(const UBuilding& building, Vec2 offset, SceneObject& sign) {
  // Without a camera manager the sign stays put.
  const Ref<CameraManager> camera = CameraManager::instance;
  if (!camera) return;
  const Vec3 place = building.object().worldPosition() +
                     Vec3{float(building.height) + offset.x, building.center.y + offset.y};
  const Vec2 at = Input::placeFor(sign, camera->MainCamera->toScreen(place));
  sign.setWorldPosition({at.x, at.y, 0});
}
