#pragma once

#include <string>

#include "core/AssetsConf.h"

class Class;

namespace Tarn {

// Where the tables lie, and what a touch counts as.
struct GlobalConfig {
  inline static const std::string aadataPath = AssetsConf::dataPath + "GameData/json/";

  static constexpr float buildPreviewFloatHeight = 0.5f;
  static constexpr float longPressTimeThreshold = 1.0f;  // seconds
  static constexpr float touchStaticThreshold = 20.0f;   // pixels
  static constexpr float cameraHeight = 20.0f;
  static constexpr float tapTimeThreshold = 0.3f;  // seconds
  static void members(Class&);
};

}  // namespace Tarn
