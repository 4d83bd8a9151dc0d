#pragma once

#include <vector>

#include "engine/object.h"

// Makes a number of hidden objects beforehand, and lends those that are hidden.
class ObjectPool : public Component {
 public:
  static Ref<ObjectPool> SharedInstance;  // the newest

  std::vector<Ref<SceneObject>> pooledObjects;
  Bound<SceneObject> objectToPool, Parent;
  int amoutToPool = 0;

  Ref<SceneObject> GetPooledObject();  // none when all are in use

  void created() override;
  void started() override;
  static void members(Class&);
};
