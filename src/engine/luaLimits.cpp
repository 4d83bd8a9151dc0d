// A script may neither run for ever nor take all memory: the game would stand still, or end, for everybody.
#include <cstdlib>
#include <ctime>
#include <utility>

#include "engine/luaBridge.h"

namespace {

constexpr int often = 100'000;         // instructions between two looks at the clock
constexpr size_t largest = 256 << 20;  // bytes

// Of this thread alone: nobody is blamed for what a debugger or a busy device takes.
double clockOfThread() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

// An error that the script catches comes again with the next instruction, until nothing of the call is left.
void look(lua_State* lua, lua_Debug* instruction) {
  const bool over = ScriptTurn::tooLong();
  for (lua_State* one : {lua, Scripts::State::of(lua).lua})
    lua_sethook(one, &look, LUA_MASKCOUNT, over ? 1 : often);
  if (!over) return;
  luaL_where(lua, instruction ? 0 : 1);
  lua_pushstring(lua, "this runs without end, and isn't called any more");
  lua_concat(lua, 2);
  lua_error(lua);
}

void* allocate(void* of, void* block, size_t before, size_t wanted) {
  ScriptMemory& memory = *static_cast<ScriptMemory*>(of);
  if (!block) before = 0;  // it tells the kind of what is made
  if (wanted > before && memory.taken + wanted - before > largest) {
    memory.refused = true;
    return nullptr;
  }
  void* const now = wanted ? std::realloc(block, wanted) : (std::free(block), nullptr);
  if (now || !wanted) memory.taken += wanted - before;
  return now;
}

}  // namespace

ScriptTurn::ScriptTurn(double patience)
    : patience(patience), paused(outer && outer->began ? clockOfThread() : 0) {
  running = this;
}

ScriptTurn::~ScriptTurn() {
  running = outer;
  if (paused) outer->began += clockOfThread() - paused;
}

bool ScriptTurn::tooLong() {
  if (!running) return false;
  const double now = clockOfThread();
  if (!running->began) running->began = now;
  return now - running->began > running->patience;
}

// In need Lua itself collects only what has no finalizer, and often that is all there is: the next script
// would find no memory either.
void Scripts::State::makeRoom() {
  lua_Debug running;
  if (!memory.refused || lua_getstack(lua, 0, &running)) return;
  memory.refused = false;
  freeFunctions();
  lua_gc(lua, LUA_GCCOLLECT);
}

void Lua::watch(lua_State* lua) {
  static long last = 0;
  timespec now;
  clock_gettime(CLOCK_MONOTONIC_COARSE, &now);  // costs next to nothing, and stands still for milliseconds
  if (std::exchange(last, now.tv_nsec) != now.tv_nsec) look(lua, nullptr);
}

lua_State* Lua::open(ScriptMemory& memory) {
  lua_State* const lua = lua_newstate(&allocate, &memory);
  if (!lua) throw std::bad_alloc();
  // Nothing else can fail outside of a call.
  lua_atpanic(lua, [](lua_State*) -> int { throw StarvedScript("not enough memory"); });
  lua_sethook(lua, &look, LUA_MASKCOUNT, often);
  return lua;
}
