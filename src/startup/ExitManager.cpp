/*
 * Quits the application in any frame that finds Escape held down.
 */
#include "startup/ExitManager.h"

#include "engine/app.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"

MEMBERS(ExitManager, Component, frame)

void ExitManager::frame(float seconds) {
  HOTFIX(this, seconds);
  if (Input::keyHeld("Escape")) App::quit();
}
