#include "task/TaskClaim.h"

#include <unordered_map>

#include "engine/group.h"
#include "game/Task.pb.h"
#include "inventory/InventoryManager.h"
#include "net/awaited.h"
#include "task/taskGoals.h"

MEMBERS(TaskClaim, Component)

namespace {

std::unordered_map<int, Net::Awaited> claims;  // by task

}  // namespace

void TaskClaim::show(SceneObject& button, const TaskInfo& task) {
  if (task.state() != toreward) claims.erase(task.taskid());
  button.need<TaskClaim>().task = task.taskid();
}

bool TaskClaim::send(int task, bool doubled) {
  TaskGetRewardReq request;
  request.set_taskid(task);
  request.set_repaytype(doubled);
  if (!claims[task].send(request)) return false;
  InventoryManager::sellOperateId = InventoryManager::awaitsReward;
  return true;
}

bool TaskClaim::waits(int task) {
  const auto claim = claims.find(task);
  return claim != claims.end() && claim->second.waits();
}

void TaskClaim::frame(float) {
  object().need<Group>().interactable = !waits(task);
}
