/*
 * Lends frame events and coroutines to code that is no component, through one controller that the
 * manager creates for itself.
 */
#include "spare/MonoMgr.h"

#include "engine/hotfix.h"
#include "engine/scene.h"

MEMBERS(MonoController, Component)
MEMBERS(MonoMgr, void, AddUpdateListener, RemoveUpdateListener, StartCoroutine)
KNOWN_AS(MonoMgr, GetInstance, managerOf<MonoMgr>)

Routine MonoController::run(std::function<bool()> step) {
  while (step()) co_await nextFrame();
}

// The controller hangs below the kept root, because listeners and running coroutines depend on it
// beyond a single scene.
MonoMgr::MonoMgr() : controller(Scene::keptRoot().addChild("MonoController").add<MonoController>()) {}

void MonoMgr::AddUpdateListener(Delegate<> action) {
  HOTFIX(this, action);
  controller->updateEvent.add(std::move(action));
}

void MonoMgr::RemoveUpdateListener(const Delegate<>& action) {
  HOTFIX(this, action);
  controller->updateEvent.remove(action);
}

// The step is asked before the first wait, so one that answers false at once is called just once.
Routine MonoMgr::StartCoroutine(std::function<bool()> step) {
  return controller->run(std::move(step));
}
