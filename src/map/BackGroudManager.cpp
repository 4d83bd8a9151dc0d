/*
 * Moves the scenery behind the map. Each frame the far and middle layers are scaled to the zoom
 * and drawn after the camera, each at its own rate, while the clouds drift by themselves. started
 * gives the clouds their places and speeds, which frame then uses. UpdateFrontBG stands apart and
 * swaps the front picture by season.
 */
#include "map/BackGroudManager.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/chance.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "engine/time.h"
#include "map/LoadingData.h"

MEMBERS(BackGroudManager, Component, instance, camera, farView, middleView, clouds, frontBGS, rateFar,
        rateMiddle, UpdateFrontBG)

Ref<BackGroudManager> BackGroudManager::instance;

namespace {

constexpr float cloudsEnd = 40;  // from here they start again on the other side

// The horizon shrinks as the player zooms out.
float sizeAt(float halfHeight) {
  const float zoom = halfHeight / 10;
  // Both formulas give 0.9 at a zoom of 1.1, so the size doesn't jump there. A half height of 10
  // gives 0.95, 12 gives 0.8, and 5 would give 1.2 but is capped at 1.15.
  return std::min(zoom > 1.1f ? 2 - zoom : 1.45f - zoom / 2, 1.15f);
}

}  // namespace

void BackGroudManager::created() {
  instance = this;
}

void BackGroudManager::started() {
  for (const Ref<SceneObject>& cloud : clouds->children()) {
    cloud->setPosition({chance(-30.f, 30.f), chance(-4.f, 8.f)});
    // Speeds are matched to clouds by index, so the children must keep their number and order.
    cloudsSpeed.push_back(chance(0.2f, 0.9f));
  }
}

void BackGroudManager::frame(float seconds) {
  const float size = sizeAt(camera->halfHeight);
  // At first the layers come along slowly.
  const float pace = std::clamp(float(Time::now) * 0.1f, 0.f, 1.f);
  // With the camera at 20, a rate of 0.5 and the layer at 4, a pace of 0.2 moves it to 5.2. At
  // full pace it goes straight to 10.
  const auto follow = [&](SceneObject& layer, float rate) {
    const Vec3 at = layer.position();
    layer.setScale({size, size, 1});
    layer.setPosition({at.x + (camera->object().position().x * rate - at.x) * pace, at.y, at.z});
  };
  follow(*farView, rateFar);
  follow(*middleView, rateMiddle);

  for (size_t i = 0; i < cloudsSpeed.size(); ++i) {
    SceneObject& cloud = clouds->child(int(i));
    Vec3 at = cloud.position();
    at.x += cloudsSpeed[i] * seconds;
    if (at.x > cloudsEnd) at.x = -at.x;
    cloud.setPosition(at);
  }
}

void BackGroudManager::UpdateFrontBG() {
  HOTFIX(this);
  const Sprite front = AssetsManager::LoadSprite(
      LoadingData::snowy() ? "Map/Background/front_winter/front.png" : "Map/Background/front.png");
  // Without the picture the rocks keep the one they have.
  if (!front) return;
  for (const Ref<SpriteRenderer>& rocks : frontBGS) rocks->sprite = front;
}
