#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <string>
#include <vector>

#include "core/cost.h"
#include "core/tables/task.h"
#include "game/Info.names.h"
#include "game/Task.names.h"

// What tasks ask for and give, as all their windows show it.

enum TaskState : int { progressing = 2, toreward = 3, finished = 4 };

using TaskTargets = std::vector<Row<TaskCompJsonData>>;
struct TaskGoals {
  TaskTargets targets;
  std::vector<std::string> describe;  // a text for each of them
};
TaskGoals goalsOf(int task);  // without those that the table lacks

TaskCount countFor(const TaskInfo& task, const TaskCompJsonData& target);  // 0 where nothing is counted
int doneFor(const TaskInfo& task, const TaskCompJsonData& target);
float partOf(int have, int needed);            // up to 1
std::string countOf(double have, int needed);  // "(3/5)", red until it is enough

// Together by item. The activity points have a bar of their own.
ItemCounts rewardsOf(const google::protobuf::RepeatedPtrField<Item>& rewards);
