/*
 * Fills a pool with inactive copies of one template at the start and finds a free one by its
 * activity in the scene.
 */
#include "spare/ObjectPool.h"

#include "engine/hotfix.h"

Ref<ObjectPool> ObjectPool::SharedInstance;

MEMBERS(ObjectPool, Component, SharedInstance, objectToPool, Parent, pooledObjects, amoutToPool,
        GetPooledObject)
KNOWN_AS(ObjectPool, PullPooledObject, ObjectPool::GetPooledObject)

void ObjectPool::created() {
  SharedInstance = this;
}

void ObjectPool::started() {
  for (int i = 0; i < amoutToPool; ++i) {
    auto made = copyOutside(*objectToPool);
    // Hidden before it is adopted, so that it does not appear below Parent.
    made->setActive(false);
    pooledObjects.push_back(Parent->adopt(std::move(made)));
  }
}

// Nothing is marked as lent: the borrower must activate the object, or the next call may return it
// again.
Ref<SceneObject> ObjectPool::GetPooledObject() {
  HOTFIX_VALUE(this);
  for (const Ref<SceneObject>& object : pooledObjects)
    if (object && !object->activeInScene()) return object;
  return nullptr;
}
