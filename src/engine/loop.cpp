#include "engine/loop.h"

#include <array>
#include <map>

#include "engine/time.h"

namespace {

constexpr size_t phases = size_t(Phase::Cleanup) + 1;

std::array<std::vector<void (*)()>, phases>& steps() {
  static std::array<std::vector<void (*)()>, phases> all;
  return all;
}

enum Listed : uint8_t { Starting = 1, InFrame = 2, InLateFrame = 4, InPhysics = 8 };
std::vector<Ref<Component>> starting, inFrame, inLateFrame, inPhysics;
std::vector<std::unique_ptr<Target>> buried;

}  // namespace

bool Loop::at(Phase phase, void (*step)()) {
  steps()[size_t(phase)].push_back(step);
  return true;
}

void Loop::frame(float seconds) {
  Time::delta = seconds;
  Time::now += seconds;
  ++Time::frame;
  auto run = [](Phase phase) {
    for (auto step : steps()[size_t(phase)]) guarded(step);
  };
  run(Phase::Begin);
  run(Phase::Input);
  started();
  run(Phase::Started);
  physics();
  frames();
  for (Phase phase : {Phase::Frame, Phase::Routines, Phase::Timers, Phase::Tweens}) run(phase);
  lateFrames();
  for (Phase phase : {Phase::LateFrame, Phase::Draw, Phase::EndOfFrame, Phase::Cleanup}) run(phase);
  freeBuried();
}

void Loop::enter(Component& component) {
  auto join = [&](std::vector<Ref<Component>>& list, Listed flag) {
    if (component.listed_ & flag) return;
    component.listed_ |= flag;
    list.push_back(component);
  };
  const unsigned takes = component.type().handles;
  if (takes & hStarted && !component.started_) join(starting, Starting);
  if (takes & hFrame) join(inFrame, InFrame);
  if (takes & hLateFrame) join(inLateFrame, InLateFrame);
  if (takes & hPhysics) join(inPhysics, InPhysics);
}

// Calls those that are shown now, in the order in which they came; the hidden ones leave the list.
template <class Call>
void Loop::callAll(std::vector<Ref<Component>>& list, uint8_t flag, Call call) {
  const size_t count = list.size();  // what comes during the walk waits for the next frame
  size_t kept = 0;
  for (size_t i = 0; i < count; ++i) {
    const Ref<Component> ref = list[i];
    if (Component* component = ref.get(); component && component->shown_) guarded([&] { call(*component); });
    Component* left = ref.get();
    if (!left) continue;
    if (left->shown_)
      list[kept++] = ref;
    else
      left->listed_ &= ~flag;
  }
  list.erase(list.begin() + kept, list.begin() + count);
}

void Loop::started() {
  std::vector<Ref<Component>> now;
  now.swap(starting);
  for (const Ref<Component>& ref : now) {
    Component* component = ref.get();
    if (!component) continue;
    component->listed_ &= ~Starting;
    if (!component->shown_ || component->started_) continue;  // it starts when it is shown again
    component->started_ = true;
    guarded([&] { component->started(); });
  }
}

void Loop::frames() {
  callAll(inFrame, InFrame, [](Component& c) { c.frame(Time::delta); });
}

void Loop::lateFrames() {
  callAll(inLateFrame, InLateFrame, [](Component& c) { c.lateFrame(); });
}

void Loop::physics() {
  static float left = 0;
  left = std::min(left + Time::delta,
                  10 * Time::physicsStep);  // after a long pause the steps aren't made up for
  for (; left >= Time::physicsStep; left -= Time::physicsStep) {
    callAll(inPhysics, InPhysics, [](Component& c) { c.physics(); });
    for (auto step : steps()[size_t(Phase::Physics)]) guarded(step);
  }
}

void Loop::bury(std::unique_ptr<Target> gone) {
  buried.push_back(std::move(gone));
}

void Loop::freeBuried() {
  while (!buried.empty()) {
    auto now = std::move(buried);
    buried.clear();
  }
}
