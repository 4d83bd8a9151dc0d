/*
 * Hangs one MonoController under the kept root and steps routines once a frame until they return
 * false.
 */
#include "ui/MonoMgr.h"

#include "engine/scene.h"

MEMBERS(MonoController, Component)

Routine MonoController::run(std::function<bool()> step) {
  while (step()) co_await nextFrame();
}

MonoMgr::MonoMgr() : controller(Scene::keptRoot().addChild("MonoController").add<MonoController>()) {}
