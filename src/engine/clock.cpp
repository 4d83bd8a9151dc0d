#include <time.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

#include "engine/sleepers.h"
#include "engine/time.h"

namespace {

using std::chrono::steady_clock;

const std::thread::id mainThread = std::this_thread::get_id();

struct State {
  std::mutex lock;                // of everything below
  std::condition_variable moved;  // the driven time has gone on, or begun
  const steady_clock::time_point start = steady_clock::now();
  bool driven = false;
  double seconds = 0;               // when driven
  std::multimap<int, double> held;  // until when, by those who have asked
  int64_t localShift = 0;           // what the device's clock shows beyond the time that counts here
  int64_t evenShift = 0;            // likewise, for the clock that nobody can set

  double now() const {
    return driven ? seconds : std::chrono::duration<double>(steady_clock::now() - start).count();
  }
  // Millis that the local clock goes by: the system's own, or the driven time.
  int64_t millis() const {
    using namespace std::chrono;
    if (driven) return std::llround(seconds * 1000);
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
  }
  int64_t even() const {
    if (driven) return millis() + evenShift;
    static const int64_t atFirst = millis() - sinceBoot();
    return atFirst + sinceBoot();
  }
  static int64_t sinceBoot() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return int64_t(now.tv_sec) * 1000 + now.tv_nsec / 1'000'000;
  }
};

// Never destroyed, since threads may sleep until the very end.
State& state() {
  static State& only = *new State;
  return only;
}
[[maybe_unused]] const State& begun = state();

}  // namespace

bool onMainThread() {
  // Before the program's own variables are there, nothing else can run.
  return mainThread == std::thread::id() || mainThread == std::this_thread::get_id();
}

int64_t Clock::localMillis() {
  State& clock = state();
  std::lock_guard hold(clock.lock);
  return clock.millis() + clock.localShift;
}

int64_t Clock::evenMillis() {
  State& clock = state();
  std::lock_guard hold(clock.lock);
  return clock.even();
}

double Clock::seconds() {
  State& clock = state();
  std::lock_guard hold(clock.lock);
  return clock.now();
}

void Clock::sleepUntil(double due) {
  State& clock = state();
  std::unique_lock hold(clock.lock);
  while (clock.now() < due) {
    if (clock.driven)
      clock.moved.wait(hold);
    else
      clock.moved.wait_for(hold, std::chrono::duration<double>(due - clock.now()));
  }
}

void Clock::holdUntil(double due, int asker) {
  State& clock = state();
  std::unique_lock hold(clock.lock);
  const auto one = clock.held.emplace(asker, due);
  hold.unlock();
  sleepUntil(due);
  hold.lock();
  clock.held.erase(one);
}

bool Clock::holds(int asker) {
  State& clock = state();
  std::lock_guard hold(clock.lock);
  const auto [begin, end] = clock.held.equal_range(asker);
  return std::any_of(begin, end, [&](const auto& one) { return one.second > clock.now(); });
}

bool Clock::holds() {
  State& clock = state();
  std::lock_guard hold(clock.lock);
  return std::any_of(clock.held.begin(), clock.held.end(),
                     [&](const auto& one) { return one.second > clock.now(); });
}

void Clock::drive(int64_t localMillis) {
  State& clock = state();
  std::lock_guard hold(clock.lock);
  clock.seconds = std::ceil(clock.now() * 1024) / 1024;  // so that whole seconds add up without a rest
  clock.driven = true;
  clock.localShift = clock.evenShift = localMillis - clock.millis();
  clock.moved.notify_all();
}

bool Clock::driven() {
  State& clock = state();
  std::lock_guard hold(clock.lock);
  return clock.driven;
}

void Clock::advance(double seconds) {
  State& clock = state();
  std::lock_guard hold(clock.lock);
  clock.seconds += std::max(seconds, 0.0);
  clock.moved.notify_all();
}

void Clock::setLocal(int64_t localMillis) {
  State& clock = state();
  std::lock_guard hold(clock.lock);
  clock.localShift = localMillis - clock.millis();
}
