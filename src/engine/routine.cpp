#include "engine/routine.h"

#include <utility>

#include "engine/loop.h"
#include "engine/object.h"
#include "engine/time.h"

namespace {

std::vector<std::shared_ptr<Routine::State>> routines;

void kill(Routine::State& state) {
  state.stopped = true;
  state.waiting = nullptr;
  if (state.running) return;  // it ends at its next wait
  if (auto handle = std::exchange(state.handle, nullptr)) handle.destroy();
}

const bool stepping = Loop::at(Phase::Routines, [] { Routines::step(false); });
const bool ending = Loop::at(Phase::EndOfFrame, [] { Routines::step(true); });

}  // namespace

void Routine::stop() {
  if (state) kill(*state);
}

bool Routine::running() const {
  return state && state->handle && !state->stopped;
}

void Routine::promise_type::unhandled_exception() {
  try {
    throw;
  } catch (const std::exception& problem) {
    Log::exception(problem);
  } catch (...) {
    Log::write(LogType::Exception, "a routine threw something unknown");
  }
}

bool Routines::begin(const std::shared_ptr<Routine::State>& state, Component& owner) {
  if (!owner.object().activeInScene()) {
    Log::warning("no routine starts on the hidden object ", owner.object().name);
    return false;
  }
  state->owner = owner;
  state->running = true;
  owner.hasRoutines_ = true;
  routines.push_back(state);
  return true;
}

void Routines::wait(const std::shared_ptr<Routine::State>& state, Waiting& what) {
  state->running = false;
  state->waiting = &what;
  if (!state->owner || !state->owner->object().activeInScene()) state->stopped = true;
}

void Routines::end(Component& owner) {
  owner.hasRoutines_ = false;
  for (const auto& state : std::vector(routines))
    if (state->owner == &owner) kill(*state);
}

void Routines::step(bool endOfFrame) {
  const auto now = routines;  // those that start in this step wait for the next
  for (const auto& state : now) {
    if (state->stopped || !state->owner) kill(*state);
    if (!state->waiting || state->waiting->endOfFrame != endOfFrame) continue;
    bool over = false, failed = true;
    state->running = true;  // whoever answers may end the routine
    guarded([&] {
      over = state->waiting->over();
      failed = false;
    });
    state->running = false;
    if (failed || state->stopped)
      kill(*state);
    else if (over)
      resume(*state);
  }
  std::erase_if(routines, [](const auto& state) { return !state->handle; });
}

void Routines::resume(Routine::State& state) {
  state.waiting = nullptr;
  state.running = true;
  state.handle.resume();
  state.running = false;
  if (state.stopped) kill(state);
}

NextFrame nextFrame() {
  return {Time::frame};
}
bool NextFrame::over() const {
  return Time::frame > began;
}
UntilTime seconds(float seconds) {
  return {Time::now + seconds};
}
bool UntilTime::over() const {
  return Time::now >= time;
}
