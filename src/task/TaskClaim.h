#pragma once

#include "engine/component.h"
#include "game/Task.names.h"

// Stands on the button that fetches what a task pays. That flies off with the tap, and a list tells later
// that it is paid. Until then it isn't asked for again, and the button is grey, unless the server refuses or
// keeps still for some seconds.
class TaskClaim : public Component {
 public:
  static void show(SceneObject& button, const TaskInfo& task);  // as a list tells of it
  static bool send(int task, bool doubled = false);             // false when it didn't go out
  static bool waits(int task);

  void frame(float) override;
  static void members(Class&);

 private:
  int task = 0;
};
