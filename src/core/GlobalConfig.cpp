#include "core/GlobalConfig.h"

#include "engine/assets.h"

MEMBERS(Tarn::GlobalConfig, void, aadataPath, buildPreviewFloatHeight, longPressTimeThreshold,
        touchStaticThreshold, cameraHeight, tapTimeThreshold)

// The game writes its addresses with this in front.
[[maybe_unused]] static const bool rooted = (Assets::setRoot(AssetsConf::resPath), true);
