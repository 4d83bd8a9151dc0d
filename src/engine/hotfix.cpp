/*
 * Lets scripts take over hooked methods and falls back to the method itself when a script fails.
 * Names given by scripts are resolved through a directory that joins the slots of the linker
 * section with the members of the classes, and filling a slot publishes a new list of
 * replacements. A hooked call picks one of them, runs it and keeps what original() has done in a
 * shared record, so that the work isn't repeated after a mistake. The calls under way form a chain
 * from the innermost outwards, which tells a nested call which replacements it has to pass by.
 */
#include "engine/hotfix.h"

#include <climits>
#include <set>
#include <unordered_map>

#include "engine/component.h"
#include "engine/scripts.h"
#include "engine/signature.h"

// Set by the linker around the section that HOTFIX writes its slots into; none when no method is hooked.
extern "C" {
// Weak, so that a program without hooks still links: both addresses are then null and all() loops
// over nothing.
extern HotfixSlot __start_hotfixes[] __attribute__((weak));
extern HotfixSlot __stop_hotfixes[] __attribute__((weak));
}

namespace {

struct Hook {
  HotfixSlot* slot;
  Signature signature;
  const Member* method = nullptr;  // none when scripts can't call it
};

// All hooked methods, and by which names scripts find them.
struct Directory {
  // Stands in the order of the section, since HotfixSlot::method() uses a slot's position there as
  // its index here.
  std::vector<Hook> hooks;
  std::unordered_multimap<std::string, Hook*> byName;

  Directory() {
    for (HotfixSlot* slot : HotfixSlot::all()) hooks.push_back({slot, Signature(slot->signature)});
    // Pointers into `hooks` are taken only once it has its final size; adding a hook later could
    // leave them dangling.
    for (Hook& hook : hooks) byName.emplace(hook.signature.name, &hook);
    for (const Class* type : Class::all())
      for (const Member& member : type->own)
        if (member.call) link(member, str(type->path, ".", member.name));
  }

 private:
  void link(const Member& method, const std::string& name) {
    if (!method.function.empty()) return linkFunction(method, name);
    const auto [first, last] = byName.equal_range(name);
    for (auto found = first; found != last; ++found) take(*found->second, method);
  }
  // The function may lie in a namespace that its neighbours needn't write.
  void linkFunction(const Member& method, const std::string& name) {
    // The dot put before both sides makes whole names match: "A.f" fits the hook "N.A.f", but not
    // "BA.f".
    const std::string function = dotted(method.function);
    for (Hook& hook : hooks)
      if (("." + hook.signature.name).ends_with("." + function) && take(hook, method))
        byName.emplace(name, &hook);
  }
  // Overloads share a name, so the parameter types decide. True means that the types fit, even if
  // the hook keeps the method it had, so that linkFunction() files the further name as well.
  static bool take(Hook& hook, const Member& method) {
    if (*method.signature != *hook.slot->parameters) return false;
    if (!hook.method || method.own) hook.method = &method;  // a second name comes without the body
    return true;
  }
};

// Built on first use and kept from then on, so the Hook pointers handed out stay valid.
const Directory& directory() {
  static const Directory all;
  return all;
}

// A method as scripts write it: "Express.openExpress(int)".
struct Asked {
  std::string type, method;
  std::optional<std::string> parameters;
  bool withObject = false;  // "nameEdit:changeName"

  // For "Express.openExpress(int)" `open` is 19 and `dot` is 7, which gives "Express",
  // "openExpress" and the parameters "int". Without parentheses `parameters` stays unset, which is
  // different from the empty list of "f()".
  explicit Asked(std::string_view name) {
    const size_t open = std::min(name.find('('), name.size());
    // Searches only before the parenthesis, as parameter types may contain dots and colons
    // themselves.
    const size_t dot = name.substr(0, open).find_last_of(".:");
    if (dot != name.npos) type = name.substr(0, dot), withObject = name[dot] == ':';
    // Without a dot, npos + 1 wraps round to 0, so the method is everything before the
    // parenthesis.
    method = name.substr(dot + 1, open - dot - 1);
    if (open < name.size())
      parameters = Signature::plainParameters(name.substr(open + 1, name.rfind(')') - open - 1));
  }
};

using Hooks = std::vector<const Hook*>;

// Gives all overloads filed under the name, whatever parameters were asked for.
Hooks formsIn(const std::string& type, const Asked& asked) {
  Hooks forms;
  const auto [first, last] =
      directory().byName.equal_range(type.empty() ? asked.method : type + "." + asked.method);
  for (auto one = first; one != last; ++one) forms.push_back(one->second);
  return forms;
}

[[noreturn]] void askWhich(const Hooks& forms) {
  std::string problem = "say which one:";
  for (const Hook* hook : forms) problem += " " + hook->signature.text();
  throw std::invalid_argument(problem);
}

// Null when nothing fits, so that find() can go on with the base; throws when several overloads
// are left to choose from.
const Hook* hookIn(const std::string& type, const Asked& asked) {
  Hooks found = formsIn(type, asked);
  if (asked.parameters)
    std::erase_if(found, [&](auto* one) { return one->signature.parameters != *asked.parameters; });
  if (found.size() > 1) askWhich(found);
  return found.empty() ? nullptr : found[0];
}

struct Place {
  HotfixSlot* slot = nullptr;
  const Class* level = nullptr;  // whose objects are meant; none for all
};

// The class' own method, or that of the nearest base.
Place find(const Asked& asked) {
  const Class* const type = Class::named(asked.type);
  const Hook* hook = hookIn(type ? type->path : asked.type, asked);
  for (const Class* base = type; base && !hook; base = base->base) hook = hookIn(base->path, asked);
  if (!hook) {
    // Forms are left here only if the name exists but the given parameters fit none of them; the
    // message then lists those that there are.
    const Hooks others = formsIn(type ? type->path : asked.type, asked);
    if (!others.empty()) askWhich(others);
    return {};
  }
  const std::string& name = hook->signature.name;
  const Class* owner = Class::named(name.substr(0, name.rfind('.')));
  // A hook without a listed method counts as one with objects.
  const bool ofObjects = !hook->method || !hook->method->isStatic;
  if (asked.withObject && !ofObjects) throw std::invalid_argument(name + " has no object: write a dot");
  // Only a class that inherits the method gets a level of its own. If B derives from A and only
  // A.f is hooked, "A.f" is replaced for all and "B.f" for objects of B.
  if (!owner || !type || owner == type || !type->is(*owner)) return {hook->slot};
  // A level is compared with the class of the object at each call, and only components tell
  // theirs.
  if (!ofObjects || !type->is(Class::of<Component>()))
    throw std::invalid_argument(name + " can only be replaced for all");
  return {hook->slot, type};
}

// How far a replacement's level lies above an object's class. What is for all objects lies farthest.
constexpr int forAll = INT_MAX - 1, notFor = INT_MAX;
// For C derived from B derived from A, level C gives 0 and level A gives 2. An object of unknown
// class has no steps to count, so just the replacements for all fit it.
int distance(const Class* type, const Class* level) {
  if (!level) return forAll;
  for (int steps = 0; type; type = type->base, ++steps)
    if (type == level) return steps;
  return notFor;
}

// A static inside the function, because add() runs from static initialisers, which may come before
// those of this file.
std::vector<Hotfix::Table>& tables() {
  static std::vector<Hotfix::Table> all;
  return all;
}

}  // namespace

// --- The slots ---

std::vector<HotfixSlot*> HotfixSlot::all() {
  std::vector<HotfixSlot*> slots;
  for (HotfixSlot* slot = __start_hotfixes; slot != __stop_hotfixes; ++slot) slots.push_back(slot);
  return slots;
}

std::string HotfixSlot::name() const {
  return Signature(signature).text();
}

const Member* HotfixSlot::method() const {
  // The subtraction gives the slot's position in the section, so this works only for slots that
  // stand there, not for copies.
  return directory().hooks[size_t(this - __start_hotfixes)].method;
}

// Builds a new list rather than changing the old one, with at most one entry for each level. A
// call that is running has copied its replacement and so keeps the body alive even when the list
// is deleted.
void HotfixSlot::fill(const Class* level, Value::Function body) {
  std::vector<Replacement> now;
  if (const auto* before = scripts.load()) now = *before;
  const auto old = std::ranges::find(now, level, &Replacement::level);
  // Has to come before the old entry is erased and `body` is moved from, as it reads both.
  Hotfix::tellChange(name(), old == now.end() ? nullptr : old->body.get(), body);
  if (old != now.end()) now.erase(old);
  if (body) now.push_back({level, std::make_shared<Value::Function>(std::move(body))});
  // An empty list is stored as null, so that filled() is false and the method skips the script
  // path altogether.
  delete scripts.exchange(now.empty() ? nullptr : new std::vector<Replacement>(std::move(now)));
}

// --- Calls ---

// Of the replacements for the object it is the nearest to its class that doesn't run for it already.
HotfixCall::HotfixCall(const HotfixSlot& slot, HotfixSelf self)
    : slot(slot), self(self), original(std::make_shared<Original>()) {
  const auto* component = dynamic_cast<const Component*>(self.target);
  const Class* const type = component ? &component->type() : nullptr;
  // With replacements for C and for all, a first call on a C has passed -1 and takes C's at
  // distance 0. Its original() has passed 0 and takes the one for all; the original() of that
  // finds nothing farther, so the method's own body runs.
  const int passed = passedBy(type);
  int best = notFor;
  for (const Replacement& one : *slot.scripts.load())
    if (const int far = distance(type, one.level); far > passed && far < best && !hasEnded(*one.body)) {
      best = far;
      script = one;
    }
  innermost = this;
}

// A marker without a body or arguments, which goOn() puts into the chain just before it calls the
// method.
HotfixCall::HotfixCall(const HotfixSlot& slot, const Class* level, std::shared_ptr<Original> original)
    : slot(slot), awaited(true), original(std::move(original)) {
  script.level = level;
  innermost = this;
}

// Looks outwards for the nearest call of this method on the same object and returns how far its
// level lies. -1 means there is none, so that even distance 0 is still ahead.
int HotfixCall::passedBy(const Class* type) const {
  for (HotfixCall* call = outer; call; call = call->outer) {
    if (&call->slot != &slot) continue;
    // The first call to arrive claims the marker for its object; later calls on other objects then
    // don't count as passing it.
    if (std::exchange(call->awaited, false)) call->self = self;
    if (call->self.object != self.object) continue;
    call->original->begun = true;
    return distance(type, call->script.level);
  }
  return -1;
}

Values HotfixCall::run(bool answers, Values given) {
  // Must be set before the script runs: original() finds its call by these, and withoutScript()
  // goes on with them.
  arguments = std::move(given);
  Values results;
  const bool fine = succeeds([&] {
    results = (*script.body)(*arguments);
    if (answers && results.empty()) throw WrongValue("the function returns nothing");
  });
  if (!fine) return withoutScript(answers);
  // One that only goes on with the method leaves its `out` arguments as they are then.
  return results.empty() && original->answer ? *original->answer : results;
}

// `read` may run twice, first with the script's results and after a mistake with the method's.
// What it wrote the first time must therefore be overwritten by the second; mistakes in the second
// run aren't caught here.
void HotfixCall::take(bool answers, const Values& results,
                      const std::function<void(const Values&)>& read) const {
  if (!succeeds([&] { read(results); })) read(withoutScript(answers));
}

// Catches just these two kinds of exception as the script's mistake; others go on to the caller.
bool HotfixCall::succeeds(const std::function<void()>& step) const {
  const auto log = [this](const std::string& mistake) {
    tellMistake(Signature(slot.signature).name, mistake);
    return false;
  };
  try {
    step();
    return true;
  } catch (const ScriptError& mistake) {
    return log(mistake.what());
  } catch (const WrongValue& mistake) {
    return log(str(placeOf(*script.body), ": ", mistake.what()));
  }
}

// The order matters: a failure of the method is thrown again, an answer it gave is used again, and
// only then is it decided whether the method still has to run.
Values HotfixCall::withoutScript(bool answers) const {
  if (original->problem) std::rethrow_exception(original->problem);
  if (original->answer) return *original->answer;
  if (original->begun && !answers) return {};
  // Set before the method runs, so that an original() the script has kept won't run it once more.
  original->closed = true;
  try {
    return goOn(slot, script.level, *arguments, original);
  } catch (const PassedOn& problem) {
    // Unwrapped, so the caller catches the exception that the method itself threw.
    std::rethrow_exception(problem.cause);
  }
}

// Empty when the script hasn't called original(), so there is nothing further to wait for.
Routine HotfixCall::routine() const {
  return original->answer ? original->answer->at(0).as<Routine>() : Routine();
}

Values HotfixCall::goOn(const HotfixSlot& slot, const Class* level, Values given,
                        const std::shared_ptr<Original>& original) {
  const Member* const listed = slot.method();
  if (!listed) throw std::logic_error(slot.name() + " is missing in MEMBERS");
  Member method = *listed;
  method.direct = true;
  Instance self;
  if (!method.isStatic) {
    self = given.empty() ? Instance() : Instance::of(given[0]);
    if (!self.object) throw WrongValue("original() needs the object first");
    // The object travels separately, so only the real arguments stay in `given`.
    given.erase(given.begin());
  }
  // Must be alive during the call below: the hook at the start of the method finds it through
  // passedBy() and skips the levels already run.
  const HotfixCall passing(slot, level, original);
  const ScriptTurn ofOriginal;  // which may take its time
  try {
    original->answer = method.call(method, self.object, given);
    return *original->answer;
  } catch (const WrongValue&) {
    throw;  // the script's own mistake
  } catch (const std::exception& problem) {
    // passedBy() clears this flag when the hook is entered; until then the exception is passed on
    // without being recorded as the method's.
    if (passing.awaited) throw;  // likewise: what it has given isn't there
    original->problem = std::current_exception();
    throw PassedOn(problem, original->problem);
  }
}

Value::Function Hotfix::original() {
  // Markers of goOn() have no arguments and are passed over, as no script runs in them.
  const HotfixCall* call = HotfixCall::innermost;
  while (call && !call->arguments) call = call->outer;
  if (!call) throw std::logic_error("original belongs into what hotfix() has put in a method's place");
  // Copies the arguments and shares the record, so the function still works after the call has
  // ended.
  return [&slot = call->slot, level = call->script.level, of = *call->arguments,
          original = call->original](const Values& given) {
    if (original->closed) return original->answer.value_or(Values());
    return HotfixCall::goOn(slot, level, given.empty() ? of : given, original);
  };
}

void Hotfix::acted() {
  // The chain is plain shared state of the main thread, where alone filled() lets scripts answer.
  if (!onMainThread()) return;
  for (HotfixCall* call = HotfixCall::innermost; call; call = call->outer) call->original->begun = true;
}

// Logs the same text once in a frame: a mistake made three times in one frame appears once, and
// again in the next frame if it persists.
void tellMistake(std::string_view method, std::string_view mistake) {
  static std::set<std::string> told;
  static int64_t frame = 0;
  if (std::exchange(frame, Time::frame) != Time::frame) told.clear();
  const std::string text = str(method, ": ", mistake);
  if (told.insert(text).second) Log::exception(ScriptError(text));
}

// --- By name ---

std::vector<std::string> Hotfix::names() {
  std::vector<std::string> names;
  for (const HotfixSlot* slot : HotfixSlot::all()) {
    std::string& name = names.emplace_back(slot->name());
    // Only the dot before the method's name is changed, so the search ends at the parenthesis.
    const size_t dot = name.substr(0, name.find('(')).rfind('.');
    if (dot != name.npos && slot->method() && !slot->method()->isStatic) name[dot] = ':';
  }
  for (const Table& table : tables()) {
    const auto more = table.names();
    names.insert(names.end(), more.begin(), more.end());
  }
  return names;
}

// Slots come before tables, and the first table that accepts the name ends the search. The script
// is moved only where the function returns right after, so the tables still get it whole.
bool Hotfix::fill(std::string_view name, Value::Function script) {
  if (const Place place = find(Asked(name)); place.slot) {
    place.slot->fill(place.level, std::move(script));
    return true;
  }
  for (const Table& table : tables())
    if (table.fill(name, script)) return true;
  return false;
}

// Silent in the two ordinary cases, a first script and the removal of an existing one.
void Hotfix::tellChange(std::string_view name, const Value::Function* before, const Value::Function& now) {
  if (before && now)
    Log::warning(name, ": the script of ", placeOf(now), " takes the place of that of ", placeOf(*before));
  if (!before && !now) Log::warning(name, ": there is no script to take out");
}

bool Hotfix::add(Table table) {
  // Tables are asked in the order in which they were added.
  tables().push_back(table);
  return true;
}
