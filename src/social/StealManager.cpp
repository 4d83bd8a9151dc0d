#include "social/StealManager.h"

#include "core/OrlDebug.h"
#include "engine/hotfix.h"

Ref<StealManager> StealManager::instance;

MEMBERS(StealManager, BaseWindow, instance, RequestFarmRandom, TrySteal)

void StealManager::RequestFarmRandom() {
  HOTFIX();
  OrlDebug::Log("nobody steals yet");
}

void StealManager::TrySteal() {
  HOTFIX(this);
  OrlDebug::Log("nobody steals yet");
}
