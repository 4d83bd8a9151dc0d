#pragma once

#include <deque>
#include <string>
#include <unordered_map>

#include "core/BaseManager.h"
#include "engine/object.h"

// Keeps hidden scene objects for their next use, by the name of their template.
class PoolMgr : public BaseManager<PoolMgr> {
 public:
  // A kept object, or a new one; it is active and stands at the scene's root.
  SceneObject& GetObj(const SceneObject& getObj) { return *lend(getObj); }
  Ref<SceneObject> lend(const SceneObject& getObj);
  void PushObj(const std::string& name, Ref<SceneObject> obj);
  void Clear();  // the objects go with their scene

  static void members(Class&);

 private:
  struct PoolData {
    Ref<SceneObject> fatherObj;
    std::deque<Ref<SceneObject>> poolQue;
  };
  std::unordered_map<std::string, PoolData> poolDic;
  Ref<SceneObject> poolObj;
};
