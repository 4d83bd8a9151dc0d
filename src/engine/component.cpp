/*
 * Takes components through being shown, hidden and destroyed, and runs their timed calls. shown_
 * is the state that counts: show() sets it and enters the component in the frame loop and, for
 * world pictures, on the stage, and hide() undoes it. Timers of all owners share one list, which
 * the loop steps in its timer phase.
 */
#include "engine/component.h"

#include "engine/loop.h"
#include "engine/object.h"
#include "engine/stage.h"
#include "engine/time.h"

Component::~Component() = default;

SceneObject& Component::object() const {
  if (!object_) throw MissingObject();
  return *object_;
}

void Component::setEnabled(bool on) {
  if (enabled_ == on) return;
  enabled_ = on;
  // Outside the scene only the wish is kept; show() reads enabled_ when its time comes.
  if (!object_ || !object_->inScene_) return;
  if (on)
    show();
  else
    hide();
}

void Component::show() {
  if (shown_ || !enabled_ || !created_) return;
  shown_ = true;
  if (type().handles & hShown) guarded([&] { shown(); });
  // shown() may have switched the component off again, and then it must not be entered.
  if (!shown_) return;
  Loop::enter(*this);
  if (type().handles & hWorldVisual) Stage::enter(static_cast<WorldVisual&>(*this));
}

void Component::hide() {
  if (!shown_) return;
  shown_ = false;
  if (type().handles & hWorldVisual) Stage::leave(static_cast<WorldVisual&>(*this));
  if (type().handles & hHidden) guarded([&] { hidden(); });
}

void Component::destroy() {
  auto& all = object().components_;
  auto own = std::find_if(all.begin(), all.end(), [this](const auto& one) { return one.get() == this; });
  if (own == all.end()) return;
  if (hasRoutines_) Routines::end(*this);
  hide();
  // The exchange lets destroyed() run at most once, and only after created().
  if (std::exchange(created_, false) && type().handles & hDestroyed) guarded([&] { destroyed(); });
  expire();
  // The calls above may have changed the list of components, so the old iterator can't be used any
  // more.
  own = std::find_if(all.begin(), all.end(), [this](const auto& one) { return one.get() == this; });
  if (own == all.end()) return;
  Loop::bury(std::move(*own));
  all.erase(own);
}

void Component::stopRoutines() {
  Routines::end(*this);
}

// --- Timed calls ---

namespace {

struct Timer {
  AnyRef owner;     // a component, or an object that is to be destroyed
  Delegate<> name;  // none for a closure
  std::function<void()> call;
  double due;
  float interval;
  uint64_t id;
};

std::vector<Timer> timers;
uint64_t lastTimer = 0;

void stepTimers() {
  std::vector<uint64_t> due;
  // Timers whose owner has gone count as due too, so that they are swept out.
  for (const Timer& timer : timers)
    if (!timer.owner || timer.due <= Time::now) due.push_back(timer.id);
  for (uint64_t id : due) {
    auto found = std::find_if(timers.begin(), timers.end(), [id](const Timer& t) { return t.id == id; });
    if (found == timers.end()) continue;  // cancelled by one of the calls before
    // A copy, because the entry may be erased here and the call itself may add or cancel timers.
    const Timer timer = *found;
    if (timer.owner && timer.interval > 0)
      found->due = std::max(timer.due + timer.interval, Time::now - timer.interval);
    else
      timers.erase(found);
    if (timer.owner) guarded(timer.call);
  }
}

const bool stepping = Loop::at(Phase::Timers, &stepTimers);

}  // namespace

void Component::repeat(float first, float interval, Delegate<> call) {
  // With an interval of 0 it is called once and then removed.
  timers.push_back({this, call, call, Time::now + first, interval, ++lastTimer});
}

void Component::later(float seconds, std::function<void()> call) {
  timers.push_back({this, {}, std::move(call), Time::now + seconds, 0, ++lastTimer});
}

void Component::cancel(const Delegate<>& call) {
  // Closures have no name, so only cancelAll() or the end of their owner takes them away early.
  std::erase_if(timers, [&](const Timer& timer) { return timer.name && timer.name == call; });
}

void Component::cancelAll() {
  std::erase_if(timers, [this](const Timer& timer) { return timer.owner == this; });
}

bool Component::waiting(const Delegate<>& call) const {
  return std::any_of(timers.begin(), timers.end(),
                     [&](const Timer& timer) { return timer.name && timer.name == call; });
}

void SceneObject::destroyAfter(float seconds) {
  // The owner is the object itself, so cancelAll() on one of its components leaves this timer
  // alone.
  timers.push_back({this, {}, [this] { destroy(); }, Time::now + seconds, 0, ++lastTimer});
}

MEMBERS(Component, void, enabled, setEnabled, active, destroy, object, cancelAll, stopRoutines)
