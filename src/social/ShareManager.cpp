#include "social/ShareManager.h"

Ref<ShareManager> ShareManager::instance;

MEMBERS(ShareManager, Component, instance, Shareing, moveFromSlider, cameraSlider)
