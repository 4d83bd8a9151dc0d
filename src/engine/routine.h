#pragma once

#include <coroutine>
#include <exception>
#include <memory>

#include "engine/ref.h"

class Component;

// What a routine waits for; asked once a frame.
class Waiting {
 public:
  virtual ~Waiting() = default;
  virtual bool over() = 0;
  bool endOfFrame = false;  // asked after drawing instead of with the frame
};

// A method that goes on over several frames: co_await nextFrame(), seconds(2), a load, a request or another
// routine. It runs up to its first wait inside the call, and ends when its object is hidden or destroyed.
class Routine {
 public:
  struct State;
  class promise_type;

  Routine() = default;
  explicit Routine(std::shared_ptr<State> state) : state(std::move(state)) {}
  void stop();  // at once, or at its next wait when it is running now
  bool running() const;
  bool over() const { return !running(); }

 private:
  std::shared_ptr<State> state;
};

// Everything that can tell whether it is over can be waited for; a result() is handed back.
template <class W>
concept Awaitable = requires(W w) {
  { w.over() } -> std::convertible_to<bool>;
};

template <Awaitable W>
class Await : public Waiting {
 public:
  Await(W what, std::shared_ptr<Routine::State> routine)
      : what(std::move(what)), routine(std::move(routine)) {
    if constexpr (requires { W::atEndOfFrame; }) endOfFrame = W::atEndOfFrame;
  }
  bool over() override { return what.over(); }
  bool await_ready();
  void await_suspend(std::coroutine_handle<>);
  auto await_resume() {
    if constexpr (requires { what.result(); }) return what.result();
  }

 private:
  W what;
  std::shared_ptr<Routine::State> routine;
};

struct Routine::State {
  std::coroutine_handle<> handle;
  Ref<Component> owner;
  Waiting* waiting = nullptr;
  bool running = false;  // inside a step
  bool stopped = false;
};

// Steps the routines; called by the frame loop.
class Routines {
 public:
  static void step(bool endOfFrame);
  static void end(Component& owner);
  static bool begin(const std::shared_ptr<Routine::State>& state,
                    Component& owner);  // false on a hidden object
  static void wait(const std::shared_ptr<Routine::State>& state, Waiting& what);

 private:
  static void resume(Routine::State& state);
};

class Routine::promise_type {
 public:
  template <class Self, class... A>
  explicit promise_type(Self& self, const A&...) : state(std::make_shared<State>()) {
    state->handle = std::coroutine_handle<promise_type>::from_promise(*this);
    allowed = Routines::begin(state, routineOwner(self));
  }
  Routine get_return_object() { return Routine(allowed ? state : nullptr); }
  auto initial_suspend() noexcept {
    struct Start {
      promise_type& promise;
      bool await_ready() noexcept { return promise.allowed; }
      void await_suspend(std::coroutine_handle<> handle) noexcept { handle.destroy(); }
      void await_resume() noexcept {}
    };
    return Start{*this};
  }
  std::suspend_never final_suspend() noexcept {
    state->running = false;
    state->handle = nullptr;
    return {};
  }
  void return_void() {}
  void unhandled_exception();
  template <Awaitable W>
  Await<W> await_transform(W what) {
    return {std::move(what), state};
  }

 private:
  static Component& routineOwner(Component& self) { return self; }

  std::shared_ptr<State> state;
  bool allowed = false;
};

template <Awaitable W>
bool Await<W>::await_ready() {
  return false;
}
template <Awaitable W>
void Await<W>::await_suspend(std::coroutine_handle<>) {
  Routines::wait(routine, *this);
}

// Routines are methods of components that take their arguments by value: what a lambda has caught, or a
// reference points to, may be gone at the next frame.
template <class Self, class... A>
struct std::coroutine_traits<Routine, Self, A...> {
  static_assert(std::is_base_of_v<Component, std::remove_cvref_t<Self>>,
                "a routine is a method of a component");
  static_assert((!std::is_reference_v<A> && ...), "a routine takes its arguments by value");
  using promise_type = Routine::promise_type;
};

struct NextFrame {
  int64_t began;
  bool over() const;
};
struct EndOfFrame {
  static constexpr bool atEndOfFrame = true;
  bool over() const { return true; }
};
struct UntilTime {
  double time;
  bool over() const;
};
template <class F>
struct UntilTrue {
  F condition;
  bool over() { return condition(); }
};

NextFrame nextFrame();
inline EndOfFrame endOfFrame() {
  return {};
}
UntilTime seconds(float seconds);
template <class F>
UntilTrue<F> until(F condition) {
  return {std::move(condition)};
}
