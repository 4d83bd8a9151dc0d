// What it costs a request that everything lasts: selling something in a town that has stood for a while, with
// a file and without one.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "server/game.h"
#include "server/items.h"
#include "server/town.h"

namespace {

void request(benchmark::State& state, const std::filesystem::path& file) {
  Server server({.file = file});
  Player& player = server.player(10001);
  for (auto _ : state)
    server.serve([&] {
      benchmark::DoNotOptimize(player.of<Standing>().buildings.size());
      player.of<Bag>().items[Bag::Coin].num += 1;
    });
}

void RequestInMemory(benchmark::State& state) {
  request(state, {});
}
BENCHMARK(RequestInMemory)->Unit(benchmark::kMicrosecond);

void RequestWithAFile(benchmark::State& state) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "town-benchmark";
  std::filesystem::create_directories(folder);
  request(state, folder / "town.db");
  std::filesystem::remove_all(folder);
}
BENCHMARK(RequestWithAFile)->Unit(benchmark::kMicrosecond);

}  // namespace
