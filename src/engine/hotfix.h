#pragma once

#include <atomic>

#include "engine/class.h"
#include "engine/time.h"

// Where a script may put its own body of one method. All slots stand in a section of the program of their
// own, so that they can be listed before any was called.
struct alignas(32) HotfixSlot {
  const char* signature;  // as the compiler writes it
  std::atomic<const Value::Function*> script{nullptr};
  bool busy = false;  // its script is running: a call from there reaches the method's own body

  bool filled() const { return script.load(std::memory_order_relaxed) && onMainThread() && !busy; }
  // An error in the script goes to the method's caller; the method's own body does not run.
  Values run(const Values& arguments);

  void fill(Value::Function function);
  void clear();
  static std::vector<HotfixSlot*> all();
  // By "nameEdit.changeName"; a method with overloads needs its parameters, "Express.openExpress(int)".
  // None when there is none.
  static HotfixSlot* find(std::string_view method);
};

// What scripts can step into, by name: the methods above, and what further tables offer.
namespace Hotfix {

std::vector<std::string> names();
// False when nothing has this name. An empty function takes the script out again.
bool fill(std::string_view name, Value::Function script);

struct Table {
  std::vector<std::string> (*names)();
  bool (*fill)(std::string_view name, Value::Function script);
};
bool add(Table table);  // from a static initialiser

}  // namespace Hotfix

// One argument of a hooked method, with the type it was declared with.
template <class D>
struct HotfixArgument {
  using T = std::remove_reference_t<D>;
  const T& value;

  // A script hands back the `out` arguments as further results.
  void take(const Values& results, size_t& next) const {
    if constexpr (std::is_lvalue_reference_v<D> && !std::is_const_v<T> && std::is_copy_assignable_v<T>)
      if (next < results.size()) const_cast<T&>(value) = results[next++].template as<T>();
  }
};

// What a hooked method returns when a script has answered for it.
struct HotfixAnswer {
  Value value;
  template <class T>
  operator T() const {
    return value.as<T>();
  }
};

template <class... D>
HotfixAnswer hotfixRun(HotfixSlot& slot, bool answers, HotfixArgument<D>... arguments) {
  const Values results = slot.run(Values{toValue(arguments.value)...});
  [[maybe_unused]] size_t next = answers ? 1 : 0;
  (arguments.take(results, next), ...);
  return {answers && !results.empty() ? results[0] : Value{}};
}

// The first line of a method that scripts may replace, with `this` and its arguments.
#define HOTFIX(...)                     \
  HOTFIX_SLOT                           \
  if (hotfixSlot.filled()) [[unlikely]] \
  return void(HOTFIX_RUN(false, __VA_ARGS__))
#define HOTFIX_VALUE(...)               \
  HOTFIX_SLOT                           \
  if (hotfixSlot.filled()) [[unlikely]] \
  return HOTFIX_RUN(true, __VA_ARGS__)
#define HOTFIX_ROUTINE(...)             \
  HOTFIX_SLOT                           \
  if (hotfixSlot.filled()) [[unlikely]] \
  co_return void(HOTFIX_RUN(false, __VA_ARGS__))
// The last line of a constructor: the script runs after it.
#define HOTFIX_AFTER(...)               \
  HOTFIX_SLOT                           \
  if (hotfixSlot.filled()) [[unlikely]] \
  HOTFIX_RUN(false, __VA_ARGS__)

#define HOTFIX_SLOT \
  static constinit HotfixSlot hotfixSlot __attribute__((section("hotfixes"), used)){__PRETTY_FUNCTION__};
#define HOTFIX_RUN(answers, ...) hotfixRun(hotfixSlot, answers FOR_EACH(HOTFIX_ARGUMENT, __VA_ARGS__))
#define HOTFIX_ARGUMENT(x)        \
  , HotfixArgument<decltype(x)> { \
    x                             \
  }
