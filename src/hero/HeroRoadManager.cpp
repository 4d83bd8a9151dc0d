#include "hero/HeroRoadManager.h"

#include "core/OrlDebug.h"
#include "engine/hotfix.h"

Ref<HeroRoadManager> HeroRoadManager::instance;

MEMBERS(HeroRoadManager, Component, instance, beginCheck)

void HeroRoadManager::beginCheck() {
  HOTFIX(this);
  OrlDebug::Log("no hero walks yet");
}
