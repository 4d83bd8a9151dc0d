/*
 * Plays tweens and sequences from one list that the Tweens phase of the loop goes through. What a
 * tween shows is worked out from the time since its birth, not added up frame by frame, so go()
 * can be given an earlier time as well as a later one. step() calls it for tweens that stand
 * alone, showParts() for those in a sequence. go() finds the round and the part of it, and show()
 * hands that to the motion or on to the parts. The list shares the State with the handles, so a
 * tween goes on when its handle is dropped.
 */
#include "engine/tween.h"

#include "engine/loop.h"
#include "engine/time.h"

namespace {

constexpr double tolerance = 1e-4;  // seconds; frames rarely add up exactly

// Goes over a copy, since an action may add to the list that it came from.
void runAll(const std::vector<std::function<void()>>& actions) {
  for (const auto& action : std::vector(actions)) guarded(action);
}

}  // namespace

// Shows the state of things at any time of its life. A sequence that loops sends its parts back and forth.
struct Tween::State {
  struct Part {
    double at;  // seconds from the beginning of the sequence
    std::shared_ptr<State> tween;
  };

  AnyRef target, owner;
  bool hasTarget = false, hasOwner = false;
  std::unique_ptr<Motion> motion;  // none for a sequence or a call
  std::vector<Part> parts;

  double seconds = 0;  // of one round
  double delay = 0;
  int rounds = 1;  // -1 without end
  bool yoyo = false;
  Ease ease = Ease::OutQuad;
  Curve curve;
  std::vector<std::function<void()>> completed, stopped;

  bool inSequence = false;
  double born = Time::now;
  bool begun = false, done = false, ended = false;
  int round = 0;

  bool running() const { return !done && !ended; }
  // An endless tween counts as one round here. A delay of 0.5 and 3 rounds of 2 seconds make 6.5.
  double life() const { return delay + seconds * std::max(rounds, 1); }
  bool isBack(int round) const { return yoyo && round % 2; }

  // Nothing is left that it could change.
  bool gone() const {
    if ((hasTarget && !target) || (hasOwner && !owner)) return true;
    bool changes = false;
    for (const Part& part : parts) {
      // Calls have no say: they neither keep a sequence alive whose objects have gone nor end one
      // that consists of calls alone.
      if (!part.tween->hasTarget && part.tween->parts.empty()) continue;
      if (!part.tween->gone()) return false;
      changes = true;
    }
    return changes;
  }

  bool changes(const Target* whom) const {
    if (Target* own = target.get()) {
      if (own == whom) return true;
      const auto* component = dynamic_cast<const Component*>(own);
      // A tween of a visual component counts as a change of its object, too, but not the other way
      // round.
      if (component && component->type().handles & hVisual && &component->object() == whom) return true;
    }
    return std::any_of(parts.begin(), parts.end(),
                       [whom](const Part& part) { return part.tween->changes(whom); });
  }

  void stop() {
    if (!running()) return;
    // Set before the actions run, so that one of them calling stop() again does nothing.
    ended = true;
    runAll(stopped);
  }

  void go(double time) {
    time -= delay;
    if (ended || time < -tolerance || gone()) return;
    // The round, counted from 0. The tolerance lets a frame that falls a hair short finish it, and
    // the cap keeps the count within an int. With rounds of 0.5 seconds, time 1.2 is in round 2 at
    // part 0.4; without a length all rounds are over at once.
    int now = seconds > 0 ? int(std::min((time + tolerance) / seconds, 1e9)) : std::max(rounds, 0);
    const bool end = rounds >= 0 && now >= rounds;
    // Past its end a finished tween does nothing, so its completions don't repeat. An earlier
    // time, as from a sequence going back, gets through and clears done.
    if (end && done) return;
    // At the end the last round stays in view: a yoyo of 2 rounds ends in round 1, which goes
    // back, and so at part 0.
    if (end) now = std::max(rounds, 1) - 1;
    const double part = end || seconds <= 0 ? 1 : std::clamp(time / seconds - now, 0.0, 1.0);
    show(now, float(isBack(now) ? 1 - part : part));
    // Something run by show() may have stopped this tween; then its completions must not follow.
    done = end && !ended;
    if (done) runAll(completed);
  }

  void show(int now, float part) {
    // Only the first showing calls begin(), so later rounds start from the same value as the
    // first.
    if (!std::exchange(begun, true) && motion) motion->begin();
    if (motion) return motion->show(curve.empty() ? eased(ease, part) : curve(part));
    // The old round is brought to its end first, so that parts which a slow frame jumped over are
    // still shown and completed. round is set last because rewind() puts it to 0.
    if (now != round) {
      showParts(isBack(round) ? 0 : seconds);
      if (!yoyo) rewind();
      round = now;
    }
    showParts(part * seconds);
  }

  // Parts still ahead are rewound from last to first, so where several change the same thing, the
  // earliest decides how it looks. Then those that are due go in order, until a completion stops
  // the sequence.
  void showParts(double time) {
    for (size_t i = parts.size(); i--;)
      if (time < parts[i].at - tolerance) parts[i].tween->rewind();
    for (size_t i = 0; i < parts.size() && !ended; ++i)
      if (time >= parts[i].at - tolerance) parts[i].tween->go(time - parts[i].at);
  }

  void rewind() {
    if (!begun || gone()) return;
    done = false;
    round = 0;
    if (motion) motion->show(curve.empty() ? 0 : curve(0));
    for (size_t i = parts.size(); i--;) parts[i].tween->rewind();
  }
};

namespace {

std::vector<std::shared_ptr<Tween::State>> tweens;

void step(Tween::State& tween) {
  if (tween.gone()) return tween.stop();
  bool failed = true;
  guarded([&] {
    tween.go(Time::now - tween.born);
    failed = false;
  });
  // A tween that throws is stopped, or it would fail again in every frame.
  if (failed) tween.stop();
}

const bool stepping = Loop::at(Phase::Tweens, [] {
  const size_t count = tweens.size();  // what the completions start has its turn in the next frame
  // By index and with a shared pointer of its own, since a completion may add tweens and so move
  // the vector's storage.
  for (size_t i = 0; i < count; ++i)
    if (const auto tween = tweens[i]; tween->running() && !tween->inSequence) step(*tween);
  // Each tween enters the list when it is made, before it can join a sequence. Those that did
  // leave it here and live on in the parts of the sequence.
  std::erase_if(tweens, [](const auto& tween) { return !tween->running() || tween->inSequence; });
});

template <class F>
void stopIf(F condition) {
  // A copy again, since the actions of a stopped tween may start others. Parts are passed over: a
  // sequence stops as a whole.
  for (const auto& tween : std::vector(tweens))
    if (!tween->inSequence && condition(*tween)) tween->stop();
}

}  // namespace

Tween::Tween(AnyTarget target, float seconds, std::unique_ptr<Motion> motion)
    : state(std::make_shared<State>()) {
  state->target = target;
  state->hasTarget = bool(target);
  state->seconds = std::max(seconds, 0.0f);
  state->motion = std::move(motion);
  tweens.push_back(state);
}

// --- How ---

Tween& Tween::ease(Ease ease) {
  state->ease = ease;
  return *this;
}
Tween& Tween::ease(const Curve& curve) {
  state->curve = curve;
  return *this;
}
Tween& Tween::delay(float seconds) {
  state->delay = seconds;
  return *this;
}
Tween& Tween::loop(int rounds) {
  state->rounds = rounds;
  return *this;
}
Tween& Tween::yoyo(int rounds) {
  state->yoyo = true;
  return loop(rounds);
}
Tween& Tween::relative() {
  if (state->motion) state->motion->relative = true;
  return *this;
}
Tween& Tween::by(AnyTarget owner) {
  state->owner = owner;
  state->hasOwner = true;
  return *this;
}
Tween& Tween::then(std::function<void()> completed) {
  if (completed) state->completed.push_back(std::move(completed));
  return *this;
}
Tween& Tween::ifStopped(std::function<void()> stopped) {
  if (stopped) state->stopped.push_back(std::move(stopped));
  return *this;
}

void Tween::stop() {
  if (state) state->stop();
}
bool Tween::running() const {
  return state && state->running();
}

void Tween::stop(AnyTarget target) {
  if (Target* whom = target.get()) stopIf([whom](const State& tween) { return tween.changes(whom); });
}
void Tween::stopBy(AnyTarget owner) {
  if (owner) stopIf([&](const State& tween) { return tween.owner == owner; });
}

// --- Sequences ---

Sequence::Sequence(AnyTarget owner) : Tween(AnyRef(), 0, nullptr) {
  by(owner);
}

// The tween's length is read here once, so its delay and rounds must be set before it is added.
// Append 1 second, join 0.5, wait 0.5, and the next one appended begins at 1.5.
Sequence& Sequence::add(const Tween& tween, double at) {
  tween.state->inSequence = true;
  state->parts.push_back({at, tween.state});
  state->seconds = std::max(state->seconds, at + tween.state->life());
  return *this;
}

Sequence& Sequence::append(const Tween& tween) {
  return add(tween, state->seconds);
}
// Takes the start of the last part, even after a wait().
Sequence& Sequence::join(const Tween& tween) {
  return add(tween, state->parts.empty() ? 0 : state->parts.back().at);
}
Sequence& Sequence::wait(float seconds) {
  state->seconds += seconds;
  return *this;
}
// A tween without length is over as soon as its time comes, and the action runs as its completion.
// rewind() clears done, so a looping sequence can call it again.
Sequence& Sequence::call(std::function<void()> action) {
  Tween call(AnyRef(), 0, nullptr);
  call.then(std::move(action));
  return append(call);
}

Tween Tween::run(AnyTarget owner, float seconds, std::function<void(float)> step) {
  struct Run : Motion {
    std::function<void(float)> step;
    void begin() override {}
    void show(float part) override {
      if (step) step(part);
    }
  };
  auto motion = std::make_unique<Run>();
  motion->step = std::move(step);
  // Linear unless the caller sets another ease, so that step gets the plain share of the time.
  return Tween(owner, seconds, std::move(motion)).ease(Ease::Linear);
}

// --- What moves ---

namespace {

template <float Vec3::* axis, auto get = &SceneObject::position, auto set = &SceneObject::setPosition>
Tween moveAxis(Tween::Object object, float to, float seconds) {
  return Tween::value(
      object, [](const SceneObject& o) { return (o.*get)().*axis; },
      [](SceneObject& o, float value) {
        // The whole vector is read anew at each step and only one axis replaced, so tweens of x
        // and of y can run on the same object together.
        Vec3 place = (o.*get)();
        place.*axis = value;
        (o.*set)(place);
      },
      to, seconds);
}
template <float Vec3::* axis>
constexpr auto moveWorldAxis = &moveAxis<axis, &SceneObject::worldPosition, &SceneObject::setWorldPosition>;

// Angles in degrees, between which one turns the shortest way.
struct Turns {
  Vec3 angles;

  friend Turns operator+(Turns a, Turns b) { return {a.angles + b.angles}; }
  friend Turns operator*(Turns a, float f) { return {a.angles * f}; }
  friend Turns lerp(Turns a, Turns b, float t) {
    const Vec3 way = b.angles - a.angles;
    // Brings the way into -180 to 180. From 350 to 10 it is -340, which becomes 20, so the angle
    // runs from 350 to 370.
    auto shortest = [](float degrees) { return std::remainder(degrees, 360.0f); };
    return {a.angles + Vec3(shortest(way.x), shortest(way.y), shortest(way.z)) * t};
  }
};

}  // namespace

Tween Tween::move(Object object, Vec3 to, float seconds) {
  return value(object, &SceneObject::position, &SceneObject::setPosition, to, seconds);
}
Tween Tween::moveX(Object object, float to, float seconds) {
  return moveAxis<&Vec3::x>(object, to, seconds);
}
Tween Tween::moveY(Object object, float to, float seconds) {
  return moveAxis<&Vec3::y>(object, to, seconds);
}
Tween Tween::moveWorld(Object object, Vec3 to, float seconds) {
  return value(object, &SceneObject::worldPosition, &SceneObject::setWorldPosition, to, seconds);
}
Tween Tween::moveWorldX(Object object, float to, float seconds) {
  return moveWorldAxis<&Vec3::x>(object, to, seconds);
}
Tween Tween::moveWorldY(Object object, float to, float seconds) {
  return moveWorldAxis<&Vec3::y>(object, to, seconds);
}

Tween Tween::scale(Object object, Vec3 to, float seconds) {
  // The type picks the overload of setScale() that takes a Vec3.
  void (SceneObject::*set)(Vec3) = &SceneObject::setScale;
  return value(object, &SceneObject::scale, set, to, seconds);
}
Tween Tween::scale(Object object, float to, float seconds) {
  return scale(object, Vec3(to, to, to), seconds);
}
Tween Tween::size(Object object, Vec2 to, float seconds) {
  return value(object, &SceneObject::size, &SceneObject::setSize, to, seconds);
}

Tween Tween::turn(Object object, float degrees, float seconds) {
  return value(
      object, [](const SceneObject& o) { return Turns{{0, 0, o.rotation().z}}; },
      [](SceneObject& o, Turns turns) { o.setRotation({o.rotation().x, o.rotation().y, turns.angles.z}); },
      Turns{{0, 0, degrees}}, seconds);
}
// Only turns about the view axis add up through the tree.
Tween Tween::rotateWorld(Object object, Vec3 degrees, float seconds) {
  return value(
      object, [](const SceneObject& o) { return Turns{{o.rotation().x, o.rotation().y, o.worldTurn()}}; },
      [](SceneObject& o, Turns turns) {
        // Asked at each step, since the parents may turn meanwhile. For a world angle of 90 below
        // a parent turned by 30, the object's own is 60.
        const float above = o.parent() ? o.parent()->worldTurn() : 0;
        o.setRotation(turns.angles - Vec3(0, 0, above));
      },
      Turns{degrees}, seconds);
}
