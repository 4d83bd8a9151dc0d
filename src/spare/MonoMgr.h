#pragma once

#include "core/BaseManager.h"
#include "engine/object.h"

// Lives through the whole run and gives frames to managers that are no components.
class MonoController : public Component {
 public:
  Signal<> updateEvent;

  // Called every frame, from now on, until it answers false.
  Routine run(std::function<bool()> step);

  void frame(float) override { updateEvent(); }
  static void members(Class&);
};

class MonoMgr : public BaseManager<MonoMgr> {
 public:
  MonoMgr();
  void AddUpdateListener(Delegate<> action);
  void RemoveUpdateListener(const Delegate<>& action);
  Routine StartCoroutine(std::function<bool()> step);
  static void members(Class&);

 private:
  Ref<MonoController> controller;
};
