#pragma once

#include "core/tables/task.h"

// Leads the player to where a task is done: a window, a building or a field.
struct TaskJump {
  static void OnClickSkip(int taskCompJump);  // by the bare number of the place
  static void OnClickSkip(Row<TaskCompJsonData> taskComp);
  static bool knows(int place);

  static void members(Class&);
};
