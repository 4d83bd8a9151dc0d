// What scripts have beside the language itself: hooks, timers, the log, scenes and assets.
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "engine/loop.h"
#include "engine/luaBridge.h"
#include "engine/scene.h"
#include "engine/time.h"

namespace {

// --- Hooks ---

void hotfix(const std::weak_ptr<Scripts::State>& owner, const std::string& name, const Value& script) {
  const auto state = owner.lock();
  if (!state) throw std::logic_error("the scripts have ended");
  const auto function = std::get_if<std::shared_ptr<Value::Function>>(&script.held);
  if (!function && !script.none()) throw std::invalid_argument("hotfix needs a function, or nil");
  if (!Hotfix::fill(name, function ? **function : nullptr))
    throw std::invalid_argument("nothing can be replaced under the name " + name);
  if (function)
    state->hooks.insert(name);
  else
    state->hooks.erase(name);
}

// --- Timers ---

struct Timer {
  int64_t id;
  const Scripts::State* owner;
  double due;
  std::optional<double> interval;  // none for a single call
  std::shared_ptr<Value::Function> call;
};
std::vector<Timer> timers;

int64_t addTimer(const Scripts::State* owner, double first, std::optional<double> interval,
                 const Value& call) {
  static int64_t last = 0;
  const auto function = std::get_if<std::shared_ptr<Value::Function>>(&call.held);
  if (!function) throw std::invalid_argument("a timer needs a function");
  timers.push_back({++last, owner, Time::now + first, interval, *function});
  return last;
}

auto timerWith(int64_t id) {
  return std::find_if(timers.begin(), timers.end(), [id](const Timer& timer) { return timer.id == id; });
}

void stepTimers() {
  std::vector<int64_t> due;
  for (const Timer& timer : timers)
    if (timer.due <= Time::now) due.push_back(timer.id);
  for (int64_t id : due) {
    const auto timer = timerWith(id);
    if (timer == timers.end()) continue;  // one of the calls before took it back
    const auto call = timer->call;
    if (timer->interval)
      timer->due = std::max(timer->due + *timer->interval, Time::now - *timer->interval);
    else
      timers.erase(timer);
    guarded([&] { (*call)({}); });
  }
}

const bool stepping = Loop::at(Phase::Timers, &stepTimers);

// --- The log ---

template <LogType type>
int writeLog(lua_State* lua) {
  std::string text;
  for (int i = 1, last = lua_gettop(lua); i <= last; ++i) {
    text += (i > 1 ? " " : "") + std::string(luaL_tolstring(lua, i, nullptr));
    lua_pop(lua, 1);
  }
  Log::write(type, text);
  return 0;
}

void addLog(lua_State* lua) {
  lua_register(lua, "print", &Lua::function<writeLog<LogType::Log>>);
  const luaL_Reg log[] = {{"info", &Lua::function<writeLog<LogType::Log>>},
                          {"warning", &Lua::function<writeLog<LogType::Warning>>},
                          {"error", &Lua::function<writeLog<LogType::Error>>},
                          {nullptr, nullptr}};
  luaL_newlib(lua, log);
  lua_setglobal(lua, "Log");
}

// --- Functions of the program ---

template <class F>
Value offer(F call) {
  return toValue(std::function(call));
}

using Functions = std::map<std::string, Value>;

Functions sceneFunctions() {
  return {{"load", offer(&Scene::load)},
          {"unload", offer(&Scene::unload)},
          {"current", offer(&Scene::current)},
          {"root", offer(&Scene::root)},
          {"find", offer([](const std::string& path) { return Scene::find(path); })},
          {"withTag", offer(&Scene::withTag)},
          {"byNumber", offer(&Scene::byNumber)},
          {"keep", offer([](Ref<SceneObject> one) { Scene::keep(*one); })}};
}

Functions assetFunctions() {
  return {{"exists", offer(&Assets::exists)},
          {"sprite", offer(&Assets::sprite)},
          {"prefab", offer(&Assets::prefab)},
          {"release", offer(&Assets::release)},
          {"text", offer([](const std::string& address) {
             const auto bytes = Assets::bytes(address);
             return bytes ? std::optional(*bytes) : std::nullopt;
           })}};
}

SceneObject& copyOf(Ref<SceneObject> object, SceneObject* parent) {
  return copy(*object, parent);
}

}  // namespace

void Lua::addGame(Scripts::State& state) {
  addLog(state.lua);
  const Scripts::State* owner = &state;
  const Functions all{
      {"hotfix", offer([owner = state.weak_from_this()](const std::string& name, const Value& script) {
         hotfix(owner, name, script);
       })},
      {"hotfixes", offer(&Hotfix::names)},
      {"later",
       offer([owner](double seconds, const Value& call) { return addTimer(owner, seconds, {}, call); })},
      {"every",
       offer([owner](double seconds, const Value& call) { return addTimer(owner, seconds, seconds, call); })},
      {"cancel",
       offer([](int64_t id) { std::erase_if(timers, [id](const Timer& one) { return one.id == id; }); })},
      {"copy", offer(&copyOf)},
      {"Scene", toValue(sceneFunctions())},
      {"Assets", toValue(assetFunctions())}};
  for (const auto& [name, value] : all) {
    push(state.lua, value);
    lua_setglobal(state.lua, name.c_str());
  }
}

void Lua::endTimers(const Scripts::State& state) {
  std::erase_if(timers, [&](const Timer& timer) { return timer.owner == &state; });
}
