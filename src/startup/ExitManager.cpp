#include "startup/ExitManager.h"

#include "engine/app.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"

MEMBERS(ExitManager, Component)

void ExitManager::frame(float) {
  HOTFIX(this);
  if (Input::keyHeld("Escape")) App::quit();
}
