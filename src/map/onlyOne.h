#pragma once

#include "engine/scene.h"

// The one component of its kind: the known one, else what the scene has, else a new object with one.
template <class T>
Ref<T> onlyOne(Ref<T>& known) {
  if (!known) known = Scene::findComponent<T>(true);
  if (!known) known = Scene::root().addChild(std::string(Class::of<T>().name)).template add<T>();
  return known;
}
