/*
 * Keeps the claims that have gone out in one table by task, apart from the buttons, so that they
 * outlive the rows which each list makes anew. send notes the claim and the connection it used,
 * show drops it when a list settles it, and the buttons ask waits on every frame.
 */
#include "task/TaskClaim.h"

#include <unordered_map>

#include "engine/group.h"
#include "game/Task.pb.h"
#include "inventory/InventoryManager.h"
#include "net/NetManager.h"
#include "net/awaited.h"
#include "task/taskGoals.h"

MEMBERS(TaskClaim, Component)

namespace {

struct Claim {
  Net::Awaited sent;
  std::weak_ptr<Net::ClientSocket> line;
};
std::unordered_map<int, Claim> claims;  // by task

}  // namespace

void TaskClaim::show(SceneObject& button, const TaskInfo& task) {
  const auto claim = claims.find(task.taskid());
  // A task that is still to be rewarded although its claim no longer waits may be claimed afresh,
  // so the entry goes then too.
  if (claim != claims.end() && (task.state() != toreward || !claim->second.sent.waits())) claims.erase(claim);
  button.need<TaskClaim>().task = task.taskid();
}

bool TaskClaim::send(int task, bool doubled) {
  TaskGetRewardReq request;
  request.set_taskid(task);
  request.set_repaytype(doubled);
  Claim& claim = claims[task];
  claim.line = Net::Connection::socket();
  if (!claim.sent.send(request)) return false;
  InventoryManager::sellOperateId = InventoryManager::awaitsReward;
  return true;
}

// When the line has broken, only a list that comes over the next one tells whether the claim has arrived.
bool TaskClaim::waits(int task) {
  const auto claim = claims.find(task);
  return claim != claims.end() &&
         (claim->second.sent.waits() || claim->second.line.lock() != Net::Connection::socket());
}

void TaskClaim::frame(float) {
  object().need<Group>().interactable = !waits(task);
}
