#include "engine/hotfix.h"

#include <benchmark/benchmark.h>

// A method that scripts may replace, beside the same one without its hook; and what a script costs in its
// place.
namespace {

struct Till {
  int coins = 0;

  __attribute__((noinline)) void plain(int count) { coins += count; }
  __attribute__((noinline)) void hooked(int count) {
    HOTFIX(this, count);
    coins += count;
  }
  static void members(Class&);
};
MEMBERS(Till, void, coins, hooked)

template <void (Till::*add)(int)>
void call(benchmark::State& state) {
  Till till;
  for (auto _ : state) {
    (till.*add)(1);
    benchmark::DoNotOptimize(till.coins);
  }
}
BENCHMARK(call<&Till::plain>)->Name("withoutHook");
BENCHMARK(call<&Till::hooked>)->Name("withHook");

void replaced(benchmark::State& state) {
  Hotfix::fill("Till.hooked", [](const Values&) { return Values(); });
  call<&Till::hooked>(state);
  Hotfix::fill("Till.hooked", nullptr);
}
BENCHMARK(replaced);

}  // namespace
