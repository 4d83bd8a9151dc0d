#pragma once

// The one instance of a manager that is no component: made when it is first asked for, and never replaced.
template <class T>
class BaseManager {
 public:
  static T& GetInstance() {
    static T instance;
    return instance;
  }
};

// GetInstance() as scripts call it: KNOWN_AS(PoolMgr, GetInstance, managerOf<PoolMgr>)
template <class T>
T* managerOf() {
  return &T::GetInstance();
}
