#pragma once

#include "engine/spriteRenderer.h"

class Camera;

// What lies around the town: the horizon, which follows the camera at its own pace, clouds, and rocks in
// front, which freeze in winter.
class BackGroudManager : public Component {
 public:
  static Ref<BackGroudManager> instance;

  Bound<Camera> camera;
  Bound<SceneObject> farView, middleView, clouds;
  std::vector<Ref<SpriteRenderer>> frontBGS;
  float rateFar = 1.1f, rateMiddle = 0.6f;  // how far a layer goes with each step of the camera

  void UpdateFrontBG();  // for the weather

  void created() override;
  void started() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  std::vector<float> cloudsSpeed;  // a second
};
