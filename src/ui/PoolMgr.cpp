/*
 * Lends scene objects out and takes them back, in one queue for each name. An object is found
 * again only if PushObj gets the name of the template that is later passed to lend.
 */
#include "ui/PoolMgr.h"

#include "engine/hotfix.h"
#include "engine/scene.h"

MEMBERS(PoolMgr, void, lend, PushObj, Clear)
KNOWN_AS(PoolMgr, GetInstance, managerOf<PoolMgr>)
KNOWN_AS(PoolMgr, GetObj, PoolMgr::lend)

Ref<SceneObject> PoolMgr::lend(const SceneObject& getObj) {
  HOTFIX_VALUE(this, getObj);
  // The longest kept object goes first; empty references are dropped on the way, and a copy is
  // made when none is left.
  if (const auto pool = poolDic.find(getObj.name); pool != poolDic.end())
    for (auto& kept = pool->second.poolQue; !kept.empty();) {
      const Ref<SceneObject> object = kept.front();
      kept.pop_front();
      if (!object) continue;  // gone with its scene
      object->setActive(true);
      object->setParent(Scene::root());
      return object;
    }
  SceneObject& made = copy(getObj);
  made.setActive(true);
  return &made;
}

void PoolMgr::PushObj(const std::string& name, Ref<SceneObject> obj) {
  HOTFIX(this, name, obj);
  if (!obj) return;
  // Both parents are made on demand, and again after they are gone.
  if (!poolObj) poolObj = Scene::root().addChild("PoolTest");
  PoolData& pool = poolDic[name];
  if (!pool.fatherObj) pool.fatherObj = poolObj->addChild(obj->name);
  obj->setActive(false);
  obj->setParent(*pool.fatherObj, Keep::Local);
  pool.poolQue.push_back(obj);
}

void PoolMgr::Clear() {
  HOTFIX(this);
  poolDic.clear();
  poolObj = nullptr;
}
