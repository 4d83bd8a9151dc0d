#include "engine/luaBridge.h"

#include <algorithm>

#include "engine/time.h"

void DroppedFunctions::add(int reference) {
  std::lock_guard hold(lock);
  references.push_back(reference);
}

bool DroppedFunctions::free(lua_State* lua) {
  std::lock_guard hold(lock);
  for (int reference : references) luaL_unref(lua, LUA_REGISTRYINDEX, reference);
  return !std::exchange(references, {}).empty();
}

void Scripts::State::freeFunctions() {
  if (dropped->free(lua)) std::erase_if(functions, [](auto& one) { return one.second.expired(); });
}

namespace {

using HeldFunction = std::shared_ptr<Value::Function>;

void needRoom(lua_State* lua) {
  if (!lua_checkstack(lua, 8)) throw WrongValue("there are too many values for a script");
}

// --- Functions of scripts ---

struct ScriptFunction {
  std::weak_ptr<Scripts::State> owner;
  std::shared_ptr<DroppedFunctions> dropped;
  int reference;
  mutable bool starved = false;  // it has wanted too much memory
  mutable bool ended = false;    // it has done so again, or ran without end

  ~ScriptFunction() { dropped->add(reference); }
};

// What the program holds of it. After the environment's end it does nothing.
struct ScriptCall {
  std::shared_ptr<const ScriptFunction> function;

  Values operator()(const Values& arguments) const {
    if (!onMainThread()) throw std::logic_error("scripts run on the main thread only");
    const auto owner = function->owner.lock();
    if (!owner || function->ended) return {};
    owner->makeRoom();
    needRoom(owner->lua);
    lua_rawgeti(owner->lua, LUA_REGISTRYINDEX, function->reference);
    try {
      return Lua::call(owner->lua, Lua::pushAll(owner->lua, arguments));
    } catch (const EndlessScript&) {
      owner->ended = function->ended = true;
      throw;
    } catch (const StarvedScript& problem) {
      if (!std::exchange(function->starved, true)) throw;
      owner->ended = function->ended = true;
      throw ScriptError(str(problem.what(), " again, and it isn't called any more"));
    }
  }
};

Value takeFunction(lua_State* lua, int index) {
  if (lua_iscfunction(lua, index) && lua_getupvalue(lua, index, 1)) {
    const auto* ours = Lua::held<HeldFunction>(lua, -1);
    lua_pop(lua, 1);
    if (ours) return {*ours};
  }
  Scripts::State& state = Scripts::State::of(lua);
  state.freeFunctions();
  auto& known = state.functions[lua_topointer(lua, index)];
  if (const HeldFunction held = known.lock()) return {held};
  lua_pushvalue(lua, index);
  const int reference = luaL_ref(lua, LUA_REGISTRYINDEX);
  std::shared_ptr<const ScriptFunction> function(
      new ScriptFunction{state.weak_from_this(), state.dropped, reference});
  const auto held = std::make_shared<Value::Function>(ScriptCall{std::move(function)});
  known = held;
  return {held};
}

int callHeld(lua_State* lua) {
  Lua::watch(lua);
  const HeldFunction* held = Lua::held<HeldFunction>(lua, lua_upvalueindex(1));
  if (!held) throw MissingObject();  // collected before the script's own finalizer
  const HeldFunction function = *held;
  return Lua::pushAll(lua, (*function)(Lua::takeAll(lua, 1)));
}

void pushFunction(lua_State* lua, const HeldFunction& function) {
  const auto* script = function->target<ScriptCall>();
  if (script && script->function->dropped == Scripts::State::of(lua).dropped) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, script->function->reference);
    return;
  }
  Lua::hold(lua, function);
  lua_pushcclosure(lua, &Lua::function<callHeld>, 1);
}

// --- Tables ---

void pushList(lua_State* lua, const Values& values) {
  lua_createtable(lua, int(values.size()), 0);
  for (size_t i = 0; i < values.size(); ++i) {
    Lua::push(lua, values[i]);
    lua_rawseti(lua, -2, lua_Integer(i + 1));
  }
}

// Lua's tables have no order, but some of the game's have. Maps come back sorted by their keys, or in the
// order that is kept behind the table.
bool sortsBefore(const Value& a, const Value& b) {
  if (a.held.index() != b.held.index()) return a.held.index() < b.held.index();
  if (const auto* whole = std::get_if<int64_t>(&a.held)) return *whole < std::get<int64_t>(b.held);
  if (const auto* text = std::get_if<std::string>(&a.held)) return *text < std::get<std::string>(b.held);
  return false;
}

void keepOrder(lua_State* lua, const Value::Pairs& pairs) {
  if (std::ranges::is_sorted(pairs, sortsBefore, &Value::Pairs::value_type::first)) return;
  lua_createtable(lua, 0, int(pairs.size()));
  for (size_t i = 0; i < pairs.size(); ++i) {
    if (pairs[i].first.none()) continue;
    Lua::push(lua, pairs[i].first);
    lua_pushinteger(lua, lua_Integer(i));
    lua_rawset(lua, -3);
  }
  lua_setmetatable(lua, -2);
}

// Answers whether the table had one.
bool restoreOrder(lua_State* lua, int index, Value::Pairs& pairs) {
  std::ranges::sort(pairs, sortsBefore, &Value::Pairs::value_type::first);
  if (!lua_getmetatable(lua, index)) return false;
  const int kept = lua_gettop(lua);
  bool ordered = false;
  std::ranges::stable_sort(pairs, {}, [&](const auto& pair) {
    Lua::push(lua, pair.first);
    const bool known = lua_rawget(lua, kept) == LUA_TNUMBER;
    const lua_Integer place = known ? lua_tointeger(lua, -1) : LUA_MAXINTEGER;  // new ones are last
    lua_settop(lua, kept);
    ordered |= known;
    return place;
  });
  lua_pop(lua, 1);
  return ordered;
}

void pushMap(lua_State* lua, const Value::Pairs& pairs) {
  lua_createtable(lua, 0, int(pairs.size()));
  for (const auto& [key, value] : pairs) {
    if (key.none()) continue;
    Lua::push(lua, key);
    Lua::push(lua, value);
    lua_rawset(lua, -3);
  }
  keepOrder(lua, pairs);
}

Value takeValue(lua_State* lua, int index, int depth);

// A table whose keys count from 1, with few gaps, is a list.
Value listOrMap(std::shared_ptr<Value::Pairs> pairs) {
  int64_t last = 0;
  for (const auto& [key, value] : *pairs) {
    const int64_t* place = std::get_if<int64_t>(&key.held);
    if (!place || *place < 1) return {pairs};
    last = std::max(last, *place);
  }
  if (pairs->empty() || size_t(last) > 2 * pairs->size()) return {pairs};
  auto list = std::make_shared<Values>(size_t(last));
  for (auto& [key, value] : *pairs) (*list)[size_t(key.whole() - 1)] = std::move(value);
  return {list};
}

Value takeTable(lua_State* lua, int index, int depth) {
  if (depth > 50) throw WrongValue("a table that holds itself can't be handed over");
  needRoom(lua);
  auto pairs = std::make_shared<Value::Pairs>();
  for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1)) {
    const int top = lua_gettop(lua);
    pairs->emplace_back(takeValue(lua, top - 1, depth + 1), takeValue(lua, top, depth + 1));
  }
  if (restoreOrder(lua, index, *pairs)) return {pairs};
  return listOrMap(std::move(pairs));
}

// --- All values ---

Value takeValue(lua_State* lua, int index, int depth) {
  switch (lua_type(lua, index)) {
    case LUA_TNIL:
      return {};
    case LUA_TBOOLEAN:
      return {bool(lua_toboolean(lua, index))};
    case LUA_TNUMBER:
      if (lua_isinteger(lua, index)) return {int64_t(lua_tointeger(lua, index))};
      return {double(lua_tonumber(lua, index))};
    case LUA_TSTRING: {
      size_t size = 0;
      const char* text = lua_tolstring(lua, index, &size);
      return {std::string(text, size)};
    }
    case LUA_TTABLE:
      return takeTable(lua, index, depth);
    case LUA_TFUNCTION:
      return takeFunction(lua, index);
    case LUA_TUSERDATA:
      if (auto* object = Lua::held<AnyRef>(lua, index)) return {*object};
      if (auto* look = Lua::held<std::shared_ptr<Look>>(lua, index)) return {*look};
      break;
  }
  throw WrongValue(str(luaL_tolstring(lua, index, nullptr),
                       " is no value; a class is followed by a dot, only an object by a colon"));
}

// Of the function on the top of the stack.
std::string takePlace(lua_State* lua) {
  lua_Debug about;
  lua_getinfo(lua, ">S", &about);
  return str(about.short_src, ":", about.linedefined);
}

// How long a function may run. One that is made anew with each call would hold up the game for ever.
double patienceWith(lua_State* lua, int function) {
  const auto& patience = Scripts::State::of(lua).patience;
  if (patience.empty()) return ScriptTurn::longest;
  lua_pushvalue(lua, function);
  const auto known = patience.find(takePlace(lua));
  return known == patience.end() ? ScriptTurn::longest : known->second;
}

// Runs before the failing script's calls are left.
int describeError(lua_State* lua) {
  luaL_traceback(lua, lua, luaL_tolstring(lua, 1, nullptr), 1);
  return 1;
}

}  // namespace

bool hasEnded(const Value::Function& function) {
  const auto* script = function.target<ScriptCall>();
  return script && script->function->ended;
}

std::string placeOf(const Value::Function& function) {
  const auto* script = function.target<ScriptCall>();
  const auto owner = script ? script->function->owner.lock() : nullptr;
  if (!owner) return "the program";
  lua_rawgeti(owner->lua, LUA_REGISTRYINDEX, script->function->reference);
  return takePlace(owner->lua);
}

void Lua::push(lua_State* lua, const Value& value) {
  struct Push {
    lua_State* lua;
    void operator()(std::monostate) { lua_pushnil(lua); }
    void operator()(bool truth) { lua_pushboolean(lua, truth); }
    void operator()(int64_t whole) { lua_pushinteger(lua, whole); }
    void operator()(double number) { lua_pushnumber(lua, number); }
    void operator()(const std::string& text) { lua_pushlstring(lua, text.data(), text.size()); }
    void operator()(const AnyRef& object) { pushObject(lua, object); }
    void operator()(const std::shared_ptr<Values>& list) { pushList(lua, *list); }
    void operator()(const std::shared_ptr<Value::Pairs>& pairs) { pushMap(lua, *pairs); }
    void operator()(const HeldFunction& function) { pushFunction(lua, function); }
    void operator()(const std::shared_ptr<Look>& look) { pushLook(lua, look); }
  };
  needRoom(lua);
  std::visit(Push{lua}, value.held);
}

int Lua::pushAll(lua_State* lua, const Values& values) {
  for (const Value& value : values) push(lua, value);
  return int(values.size());
}

Value Lua::take(lua_State* lua, int index) {
  return takeValue(lua, lua_absindex(lua, index), 0);
}

Values Lua::takeAll(lua_State* lua, int first) {
  Values values;
  for (int i = first, last = lua_gettop(lua); i <= last; ++i) values.push_back(take(lua, i));
  return values;
}

Values Lua::call(lua_State* lua, int arguments) {
  struct Tidy {
    lua_State* lua;
    int top;
    ~Tidy() { lua_settop(lua, top); }
  } tidy{lua, lua_gettop(lua) - arguments - 1};
  lua_pushvalue(lua, tidy.top + 1);
  lua_pushcfunction(lua, &describeError);
  lua_rotate(lua, tidy.top + 1, 2);
  const int handler = tidy.top + 2;
  const double patience = patienceWith(lua, tidy.top + 1);
  const ScriptTurn turn(patience);
  const int state = lua_pcall(lua, arguments, LUA_MULTRET, handler);
  if (state == LUA_OK) return takeAll(lua, handler + 1);
  const auto place = [&] {
    lua_settop(lua, handler - 1);
    return takePlace(lua);
  };
  if (state == LUA_ERRMEM) throw StarvedScript(place() + ": not enough memory");  // nobody has described it
  const char* written = lua_tostring(lua, -1);
  const std::string problem = written ? written : "a script failed";
  const auto [text, cause] = std::exchange(Scripts::State::of(lua).passed, {});
  if (cause && problem.starts_with(text)) std::rethrow_exception(cause);
  if (!ScriptTurn::tooLong()) throw ScriptError(problem);
  Scripts::State::of(lua).patience[place()] = std::max(patience / 10, ScriptTurn::shortest);
  throw EndlessScript(problem);
}

void Lua::raise(lua_State* lua, const std::exception& problem) {
  luaL_where(lua, 1);
  lua_pushstring(lua, problem.what());
  lua_concat(lua, 2);
  if (const auto* passed = dynamic_cast<const PassedOn*>(&problem))
    Scripts::State::of(lua).passed = {lua_tostring(lua, -1), passed->cause};
}

void Lua::addValues(lua_State* lua) {
  describe<HeldFunction>(lua, {});
}
