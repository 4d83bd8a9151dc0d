#include "ui/MonoMgr.h"

#include "engine/scene.h"

MEMBERS(MonoController, Component)

MonoMgr::MonoMgr() : controller(Scene::keptRoot().addChild("MonoController").add<MonoController>()) {}
