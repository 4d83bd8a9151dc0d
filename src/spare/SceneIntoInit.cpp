/*
 * Does nothing by itself; init is a hook for scripts.
 */
#include "spare/SceneIntoInit.h"

#include "engine/hotfix.h"

MEMBERS(SceneIntoInit, Component, init)

void SceneIntoInit::init() {
  HOTFIX(this);
}
