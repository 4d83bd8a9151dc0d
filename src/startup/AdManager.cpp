#include "startup/AdManager.h"

#include "core/OrlDebug.h"
#include "engine/hotfix.h"

void AdManager::onAdCallback(std::string resp) {
  HOTFIX(resp);
  OrlDebug::LogWarning("nobody waits for the video's result yet");
}
