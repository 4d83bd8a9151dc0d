#pragma once

#include <string>

#include "engine/class.h"

// Tells the server what happens inside a game.
struct MiniGameTaskClient {
  enum TaskType { Syns = 411, Link = 412 };

  // So many of an item, for the tasks that count them.
  static void sendTask(int activityId, TaskType taskType, int Num, int id);
  static void sendCost(int activityId);  // a point of vitality, for a stage
  // The result is in the game's own words.
  static void sendEnd(int activityId, bool isWin, const std::string& result);
  // The line was broken: what the server may not have heard of.
  static void sendAgain();
  static int untoldCosts(int activityId);  // points of vitality that it hasn't said are paid
  static void initListener();
  static void members(Class&);
};
