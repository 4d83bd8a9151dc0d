#include "core/Loom.h"

#include <algorithm>
#include <mutex>
#include <vector>

#include "engine/hotfix.h"
#include "engine/loop.h"
#include "engine/time.h"

MEMBERS(Loom, void,
        (QueueOnMainThread, void(std::function<void(Value)>, Value),
         void(std::function<void(Value)>, Value, float), void(std::function<void()>, float)))

namespace {

struct Delayed {
  std::function<void()> action;
  double time;
};

// Never destroyed, since threads may queue until the very end.
struct Queue {
  std::mutex lock;  // of both lists
  std::vector<std::function<void()>> listNoDelayActions;
  std::vector<Delayed> listDelayedActions;

  std::vector<std::function<void()>> take() {
    std::lock_guard hold(lock);
    std::vector<std::function<void()>> taken = std::exchange(listNoDelayActions, {});
    const auto due = std::stable_partition(listDelayedActions.begin(), listDelayedActions.end(),
                                           [](const Delayed& one) { return one.time > Time::now; });
    for (auto one = due; one != listDelayedActions.end(); ++one) taken.push_back(std::move(one->action));
    listDelayedActions.erase(due, listDelayedActions.end());
    return taken;
  }
};
Queue& queue = *new Queue;

// What an action queues runs in the next frame.
void run() {
  for (const auto& action : queue.take()) guarded(action);
}

const bool running = Loop::at(Phase::Begin, &run);

}  // namespace

void Loom::QueueOnMainThread(std::function<void()> action, float time) {
  HOTFIX(action, time);
  std::lock_guard hold(queue.lock);
  if (time == 0)
    queue.listNoDelayActions.push_back(std::move(action));
  else
    queue.listDelayedActions.push_back({std::move(action), Time::now + time});
}

void Loom::QueueOnMainThread(std::function<void(Value)> action, Value param) {
  QueueOnMainThread(std::move(action), std::move(param), 0);
}

void Loom::QueueOnMainThread(std::function<void(Value)> action, Value param, float time) {
  QueueOnMainThread([action = std::move(action), param = std::move(param)] { action(param); }, time);
}
