#pragma once

#include <functional>
#include <memory>

#include "engine/slider.h"

class Texture;

// The screen on which the player takes a photo of the town. There is none yet.
class ShareManager : public Component {
 public:
  static Ref<ShareManager> instance;
  inline static std::function<void(std::shared_ptr<Texture>)> getTexture;  // gets the photo that is shared

  bool Shareing = false;        // the photo is being chosen
  bool moveFromSlider = false;  // the slider or its buttons move the camera
  Ref<Slider> cameraSlider;     // how near the town is

  static void members(Class&);
};
