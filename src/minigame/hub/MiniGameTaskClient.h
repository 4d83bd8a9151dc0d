#pragma once

#include "engine/class.h"

// Tells the server what the player does inside a game, for the tasks that count it.
struct MiniGameTaskClient {
  enum TaskType { Syns = 411, Link = 412 };

  static void sendTask(int activityId, TaskType taskType, int Num, int id);  // so many of an item
  static void members(Class&);
};
