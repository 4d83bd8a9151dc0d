#pragma once

#include <atomic>
#include <optional>
#include <typeinfo>

#include "engine/class.h"
#include "engine/routine.h"
#include "engine/time.h"

// What a script has put in the place of a method: for all objects, or for those of one class.
struct Replacement {
  const Class* level;  // none for all
  std::shared_ptr<const Value::Function> body;
};

// Where scripts may put their own body of one method. All slots stand in a section of the program of their
// own, so that they can be listed before any was called.
struct alignas(32) HotfixSlot {
  const char* signature;             // as the compiler writes it
  const std::type_info* parameters;  // of what HOTFIX was given: `this` and all arguments
  std::atomic<const std::vector<Replacement>*> scripts{nullptr};

  bool filled() const { return scripts.load(std::memory_order_relaxed) && onMainThread(); }
  std::string name() const;      // "Express.openExpress(int)"
  const Member* method() const;  // as scripts call it; none when it is missing in MEMBERS
  void fill(const Class* level, Value::Function body);  // an empty one takes the script out again

  static std::vector<HotfixSlot*> all();
};

// What scripts can step into, by name: the methods above, and what further tables offer.
namespace Hotfix {

// "nameEdit:changeName()" for a method that gets its object first, "Express.init()" for a static one.
std::vector<std::string> names();
// "nameEdit.changeName"; a method with overloads needs its parameters, "Express.openExpress(int)". What a
// class inherits is replaced for its own objects only. False when nothing has this name.
bool fill(std::string_view name, Value::Function script);
// The method that the running script has replaced: its next more general replacement or its own body. Without
// arguments it goes on with those of the call.
Value::Function original();
// Says that something can't be taken back, such as a message to the server: whichever scripts run now have
// done the work of their methods.
void acted();

struct Table {
  std::vector<std::string> (*names)();
  bool (*fill)(std::string_view name, Value::Function script);
};
bool add(Table table);  // from a static initialiser
// Whoever fills a hook says what nobody would notice: that another script loses it, or that there was none.
void tellChange(std::string_view name, const Value::Function* before, const Value::Function& now);

}  // namespace Hotfix

// The object of a call, where there is one. Only components tell their class.
struct HotfixSelf {
  const void* object = nullptr;
  const Target* target = nullptr;

  HotfixSelf() = default;
  template <class T, class... A>
  explicit HotfixSelf(const T& first, const A&...) {
    if constexpr (std::is_pointer_v<T>) object = first;
    if constexpr (std::is_convertible_v<T, const Target*>) target = first;
  }
};

// The call of a hooked method, as long as a script answers for it.
class HotfixCall {
 public:
  HotfixCall(const HotfixSlot& slot, HotfixSelf self);
  ~HotfixCall() { innermost = outer; }
  HotfixCall(const HotfixCall&) = delete;

  explicit operator bool() const { return bool(script.body); }
  // After a mistake in the script the call goes on without it.
  Values run(bool answers, Values given);
  // Results of the wrong kind are a mistake as well: then all of them come from the method itself.
  void take(bool answers, const Values& results, const std::function<void(const Values&)>& read) const;
  Routine routine() const;  // that original() has started

 private:
  friend Value::Function Hotfix::original();
  friend void Hotfix::acted();

  // What has become of the original; the script may keep it for later.
  struct Original {
    bool begun = false;   // or the script has done its work
    bool closed = false;  // it went on without the script, which has failed
    std::optional<Values> answer;
    std::exception_ptr problem;
  };

  bool succeeds(const std::function<void()>& step) const;  // else the script's mistake is logged
  // What original() has answered, or answers now. Work that has begun isn't begun again, unless the caller
  // can't do without an answer.
  Values withoutScript(bool answers) const;
  // The next call of the method, on whatever object, passes by this level and those below.
  HotfixCall(const HotfixSlot& slot, const Class* level, std::shared_ptr<Original> original);
  int passedBy(const Class* type) const;
  static Values goOn(const HotfixSlot& slot, const Class* level, Values given,
                     const std::shared_ptr<Original>& original);

  inline static HotfixCall* innermost = nullptr;
  HotfixCall* const outer = innermost;
  const HotfixSlot& slot;
  HotfixSelf self;
  Replacement script{};
  bool awaited = false;
  std::optional<Values> arguments;  // what the script was given
  const std::shared_ptr<Original> original;
};

template <class, class... A>
using HotfixParameters = void(A...);

// One argument of a hooked method, with the type it was declared with.
template <class D>
struct HotfixArgument {
  using T = std::remove_reference_t<D>;
  static constexpr bool isOut =
      std::is_lvalue_reference_v<D> && !std::is_const_v<T> && std::is_copy_assignable_v<T>;
  const T& value;

  // A script hands back the `out` arguments as further results.
  void take(const Values& results, size_t& next) const {
    if constexpr (isOut)
      if (next < results.size()) const_cast<T&>(value) = results[next++].template as<T>();
  }
};

// What a hooked method returns when a script has answered for it.
struct HotfixAnswer {
  HotfixCall& call;
  Values results;
  std::function<void(const Values&)> takeFurther;  // into the `out` arguments

  template <class T>
  operator T() const {
    std::optional<T> answer;
    call.take(true, results, [&](const Values& from) {
      if constexpr (std::is_default_constructible_v<T>)
        if (from[0].none() && (std::is_same_v<T, bool> || !mayBeNil(toValue(T{})))) refuse("an answer", {});
      answer.emplace(from[0].template as<T>());
      if (takeFurther) takeFurther(from);
    });
    return *std::move(answer);
  }
};

template <class... D>
HotfixAnswer hotfixRun(HotfixCall& call, bool answers, HotfixArgument<D>... arguments) {
  HotfixAnswer answer{call, call.run(answers, Values{toValue(arguments.value)...})};
  if constexpr ((HotfixArgument<D>::isOut || ...)) {
    const auto take = [=](const Values& results) {
      size_t next = answers;
      (arguments.take(results, next), ...);
    };
    if (answers)
      answer.takeFurther = take;
    else
      call.take(false, answer.results, take);
  }
  return answer;
}

// Stands for a routine that scripts have replaced: both go on as long as what they have begun with
// original(), and end together.
struct HotfixRoutine {
  Routine instead;
  bool replaced = false;

  template <class... D>
  HotfixRoutine(const HotfixSlot& slot, HotfixSelf self, HotfixArgument<D>... arguments) {
    HotfixCall call(slot, self);
    if (!call) return;
    replaced = true;
    hotfixRun(call, false, arguments...);
    instead = call.routine();
  }
  HotfixRoutine(const HotfixRoutine&) = delete;
  ~HotfixRoutine() { instead.stop(); }
};

// The first line of a method that scripts may replace, with `this` and all its arguments. Such a method
// stands in the class' MEMBERS, so that scripts can call it, too.
#define HOTFIX(...) HOTFIX_IF_REPLACED(__VA_ARGS__) return void(HOTFIX_RUN(false, __VA_ARGS__))
#define HOTFIX_VALUE(...) HOTFIX_IF_REPLACED(__VA_ARGS__) return HOTFIX_RUN(true, __VA_ARGS__)
#define HOTFIX_ROUTINE(...)                                                                        \
  HOTFIX_IF_FILLED(__VA_ARGS__)                                                                    \
  if (HotfixRoutine hotfixRoutine(hotfixSlot,                                                      \
                                  HotfixSelf(__VA_ARGS__) FOR_EACH(HOTFIX_ARGUMENT, __VA_ARGS__)); \
      hotfixRoutine.replaced) {                                                                    \
    co_await Routine(hotfixRoutine.instead);                                                       \
    co_return;                                                                                     \
  }

#define HOTFIX_IF_FILLED(...)                                                                   \
  static constinit HotfixSlot hotfixSlot __attribute__((section("hotfixes"), used)){            \
      __PRETTY_FUNCTION__, &typeid(HotfixParameters<void FOR_EACH(HOTFIX_TYPE, __VA_ARGS__)>)}; \
  if (hotfixSlot.filled()) [[unlikely]]
#define HOTFIX_IF_REPLACED(...) \
  HOTFIX_IF_FILLED(__VA_ARGS__) \
  if (HotfixCall hotfixCall(hotfixSlot, HotfixSelf(__VA_ARGS__)); hotfixCall)
#define HOTFIX_RUN(answers, ...) hotfixRun(hotfixCall, answers FOR_EACH(HOTFIX_ARGUMENT, __VA_ARGS__))
#define HOTFIX_TYPE(x) , decltype(x)
#define HOTFIX_ARGUMENT(x)        \
  , HotfixArgument<decltype(x)> { \
    x                             \
  }
