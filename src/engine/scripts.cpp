/*
 * Sets up the Lua environment and runs texts in it. State's constructor opens the libraries, cuts
 * them down with a Lua text and then adds the engine's values and objects; Scripts adds the game's
 * part. Texts pass through loadText, whether from run, check or a script's `require`. The set
 * `begun` holds modules that are running or have failed, which is what hasFailed looks at.
 */
#include "engine/scripts.h"

#include "engine/hotfix.h"
#include "engine/luaBridge.h"
#include "engine/time.h"

namespace {

// A text alone: prepared programs could do anything.
void loadText(lua_State* lua, const std::string& text, const std::string& chunk) {
  // "t" refuses precompiled chunks. The "@" makes Lua treat the name as a file's, so messages
  // begin like "main:12:". On success the function is left on the stack, for the caller to call or
  // pop.
  if (luaL_loadbufferx(lua, text.data(), text.size(), ("@" + chunk).c_str(), "t") == LUA_OK) return;
  // Copied before the pop, after which Lua may free its own string.
  const std::string problem = lua_tostring(lua, -1);
  lua_pop(lua, 1);
  throw std::runtime_error(problem);
}

std::string textOf(const std::string& module, const std::vector<Scripts::Loader>& loaders) {
  for (const Scripts::Loader& loader : loaders)
    if (auto text = loader(module)) return *text;
  throw std::runtime_error("there is no module " + module);
}

// A module runs once, even if it fails: its timers and listeners may stand. Later requests get what it
// returned.
int require(lua_State* lua) {
  const std::string module = luaL_checkstring(lua, 1);
  luaL_getsubtable(lua, LUA_REGISTRYINDEX, LUA_LOADED_TABLE);
  if (lua_getfield(lua, 2, module.c_str()) != LUA_TNIL) return 1;
  Scripts::State& state = Scripts::State::of(lua);
  if (state.begun.contains(module)) throw std::runtime_error(module + " has failed, or requires itself");
  // A copy, so that a loader which adds another doesn't disturb the loop over them.
  const auto loaders = state.loaders;
  loadText(lua, textOf(module, loaders), module);
  // Only after loading: a module that is missing or can't be parsed may be asked for again. If the
  // call below fails, the name stays in the set.
  state.begun.insert(module);
  lua_pushvalue(lua, 1);
  lua_call(lua, 1, 1);
  // Nil would look like a module that was never loaded, so true is stored in its place.
  if (lua_isnil(lua, -1)) lua_pushboolean(lua, true);
  lua_pushvalue(lua, -1);
  lua_setfield(lua, 2, module.c_str());
  state.begun.erase(module);
  return 1;
}

void openLibraries(lua_State* lua) {
  const luaL_Reg whole[] = {{LUA_GNAME, &luaopen_base},        {LUA_TABLIBNAME, &luaopen_table},
                            {LUA_STRLIBNAME, &luaopen_string}, {LUA_MATHLIBNAME, &luaopen_math},
                            {LUA_UTF8LIBNAME, &luaopen_utf8},  {LUA_COLIBNAME, &luaopen_coroutine},
                            {LUA_OSLIBNAME, &luaopen_os},      {LUA_DBLIBNAME, &luaopen_debug}};
  for (const luaL_Reg& one : whole) {
    luaL_requiref(lua, one.name, one.func, true);
    lua_pop(lua, 1);
  }
}

// Takes away whatever reaches files, processes or the inside of the program; and what fails in a coroutine is
// logged.
const std::string harmless = R"(
  local load = load
  function _G.load(text, name, _, ...) return load(text, name, "t", ...) end
  dofile, loadfile = nil, nil
  os = {time = os.time, clock = os.clock, date = os.date, difftime = os.difftime}
  debug = {traceback = debug.traceback}
  package.loaded.os, package.loaded.debug = os, debug
  local resume = coroutine.resume
  function coroutine.resume(routine, ...)
    local ready = coroutine.status(routine) == "suspended"
    local answer = table.pack(resume(routine, ...))
    if ready and not answer[1] then Log.error(debug.traceback(routine, answer[2])) end
    return table.unpack(answer, 1, answer.n)
  end
)";

}  // namespace

void Lua::addLanguage(lua_State* lua) {
  openLibraries(lua);
  lua_register(lua, "require", &function<require>);
  lua_newtable(lua);
  // `package.loaded` is the very table that `require` looks in, so the replaced `os` and `debug`
  // are what it gives.
  luaL_getsubtable(lua, LUA_REGISTRYINDEX, LUA_LOADED_TABLE);
  lua_setfield(lua, -2, "loaded");
  lua_setglobal(lua, "package");
  loadText(lua, harmless, "language");
  call(lua, 0);
}

Scripts::State::State() : lua(Lua::open(memory)) {
  *static_cast<State**>(lua_getextraspace(lua)) = this;
  Lua::addLanguage(lua);
  Lua::addValues(lua);
  Lua::addObjects(lua);
}

Scripts::State::~State() {
  lua_close(lua);
}

Scripts::Scripts() : state(std::make_shared<State>()) {
  Lua::addGame(*state);
}

Scripts::~Scripts() {
  for (const std::string& hook : state->hooks) Hotfix::fill(hook, nullptr);
  Lua::endTimers(*state);
}

void Scripts::addLoader(Loader loader) {
  state->loaders.push_back(std::move(loader));
}

bool Scripts::hasFailed() const {
  return state->ended || !state->begun.empty();
}

void Scripts::check(const std::string& text, const std::string& chunk) {
  loadText(state->lua, text, chunk);
  lua_pop(state->lua, 1);
}

Values Scripts::run(const std::string& text, const std::string& chunk) {
  if (!onMainThread()) throw std::logic_error("scripts run on the main thread only");
  // Holds the state until the call returns, even if this Scripts is destroyed meanwhile.
  const auto running = state;  // a script may end its environment
  running->makeRoom();
  loadText(running->lua, text, chunk);
  return Lua::call(running->lua, 0);
}
