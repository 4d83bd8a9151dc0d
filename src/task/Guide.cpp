#include "task/Guide.h"

#include "core/OrlDebug.h"
#include "engine/hotfix.h"

Ref<Guide> Guide::instance;

MEMBERS(Guide, Component, instance, guiding, lockOperation, unlockOperation)

void Guide::lockOperation() {
  HOTFIX(this);
  OrlDebug::Log("no guide can lock the player's clicks yet");
}

void Guide::unlockOperation() {
  HOTFIX(this);
}
