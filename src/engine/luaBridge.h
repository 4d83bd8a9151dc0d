#pragma once

#include <lauxlib.h>
#include <lua.h>
#include <lualib.h>

#include <map>
#include <mutex>
#include <set>
#include <typeinfo>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/class.h"
#include "engine/scripts.h"

// Functions of scripts that the program no longer holds. It may let go of them on any thread.
class DroppedFunctions {
 public:
  void add(int reference);
  bool free(lua_State* lua);  // false when there was none

 private:
  std::mutex lock;
  std::vector<int> references;
};

struct ScriptMemory {
  size_t taken = 0;      // bytes, of all scripts together
  bool refused = false;  // somebody has wanted more than there is
};

// What the parts of a script environment share.
struct Scripts::State : std::enable_shared_from_this<State> {
  ScriptMemory memory;
  lua_State* const lua;
  std::vector<Loader> loaders;
  std::set<std::string> hooks;             // that scripts have filled
  std::set<std::string> begun;             // modules that are running, or have failed
  std::set<std::string> unknown;           // names that scripts have asked for in vain
  bool ended = false;                      // a function, which isn't called any more
  std::map<std::string, double> patience;  // in seconds, with functions from where one ran without end
  const std::shared_ptr<DroppedFunctions> dropped = std::make_shared<DroppedFunctions>();
  // By Lua's identity, so that a listener can be taken back.
  std::unordered_map<const void*, std::weak_ptr<Value::Function>> functions;
  std::pair<std::string, std::exception_ptr> passed;  // an error of Lua's, and what it stands for

  State();
  ~State();
  void freeFunctions();  // that the program has dropped
  void makeRoom();       // after somebody has wanted too much memory
  static State& of(lua_State* lua) { return **static_cast<State**>(lua_getextraspace(lua)); }
};

namespace Lua {

// --- Values on Lua's stack ---

void push(lua_State* lua, const Value& value);
int pushAll(lua_State* lua, const Values& values);  // answers how many
Value take(lua_State* lua, int index);
Values takeAll(lua_State* lua, int first);  // from there to the top
void pushObject(lua_State* lua, const AnyRef& object);
void pushLook(lua_State* lua, const std::shared_ptr<Look>& look);

// Calls the function below `arguments` on the stack; an error is thrown, with the script's line.
Values call(lua_State* lua, int arguments);

// --- Functions of ours that scripts call ---

// Each call into the game begins with it: a few of them may take longer than all instructions around them.
void watch(lua_State* lua);
// What the body throws becomes an error in the script, at its line.
void raise(lua_State* lua, const std::exception& problem);
template <int (*body)(lua_State*)>
int function(lua_State* lua) {
  try {
    return body(lua);
  } catch (const std::exception& problem) {  // Lua's own errors pass
    raise(lua, problem);
  }
  return lua_error(lua);
}

// --- C++ values inside of Lua ---

template <class T>
T* held(lua_State* lua, int index) {
  return static_cast<T*>(luaL_testudata(lua, index, typeid(T).name()));
}
template <class T>
void hold(lua_State* lua, T value) {
  new (lua_newuserdatauv(lua, sizeof(T), 0)) T(std::move(value));
  luaL_setmetatable(lua, typeid(T).name());
}
// What scripts can do with held values of the type. They can't get at the table itself.
template <class T>
void describe(lua_State* lua, std::initializer_list<luaL_Reg> operations) {
  luaL_newmetatable(lua, typeid(T).name());
  for (const luaL_Reg& one : operations) {
    lua_pushcfunction(lua, one.func);
    lua_setfield(lua, -2, one.name);
  }
  lua_pushcfunction(lua, [](lua_State* lua) {
    static_cast<T*>(lua_touserdata(lua, 1))->~T();
    lua_pushnil(lua);  // a script's own __gc may still find the value
    lua_setmetatable(lua, 1);
    return 0;
  });
  lua_setfield(lua, -2, "__gc");
  lua_pushboolean(lua, false);
  lua_setfield(lua, -2, "__metatable");
  lua_pop(lua, 1);
}

// --- The parts of a new environment ---

lua_State* open(ScriptMemory& memory);
void addValues(lua_State* lua);
void addObjects(lua_State* lua);
void addLanguage(lua_State* lua);
void addGame(Scripts::State& state);
void endTimers(const Scripts::State& state);

}  // namespace Lua
