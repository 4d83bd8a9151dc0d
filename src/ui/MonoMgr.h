/*
 * Lets managers outside the scene hear each frame: MonoMgr adds their delegates to the updateEvent
 * of its single controller, whose frame() fires it. A listener stays until it is removed.
 */
#pragma once

#include "engine/object.h"
#include "ui/BaseManager.h"

// Gives frames to managers that are no components.
class MonoController : public Component {
 public:
  Signal<> updateEvent;

  void frame(float) override { updateEvent(); }
  static void members(Class&);
};

class MonoMgr : public BaseManager<MonoMgr> {
 public:
  MonoMgr();
  void AddUpdateListener(Delegate<> action) { controller->updateEvent.add(std::move(action)); }
  void RemoveUpdateListener(const Delegate<>& action) { controller->updateEvent.remove(action); }

 private:
  Ref<MonoController> controller;
};
