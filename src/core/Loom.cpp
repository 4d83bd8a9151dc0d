#include "core/Loom.h"

#include <mutex>
#include <vector>

#include "engine/loop.h"
#include "engine/time.h"

MEMBERS(Loom, void, QueueOnMainThread)

namespace {

struct Delayed {
  std::function<void()> action;
  double time;
};

std::mutex lock;  // of both lists
std::vector<std::function<void()>> listNoDelayActions;
std::vector<Delayed> listDelayedActions;

// What an action queues runs in the next frame.
void run() {
  std::vector<std::function<void()>> now;
  {
    std::lock_guard hold(lock);
    now.swap(listNoDelayActions);
    std::erase_if(listDelayedActions, [&](Delayed& one) {
      if (one.time > Time::now) return false;
      now.push_back(std::move(one.action));
      return true;
    });
  }
  for (const auto& action : now) guarded(action);
}

const bool running = Loop::at(Phase::Begin, &run);

}  // namespace

void Loom::QueueOnMainThread(std::function<void()> action, float time) {
  std::lock_guard hold(lock);
  if (time == 0)
    listNoDelayActions.push_back(std::move(action));
  else
    listDelayedActions.push_back({std::move(action), Time::now + time});
}
