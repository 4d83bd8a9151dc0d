// The whole town while the player drags it to and fro, beside the bare draw calls of the same pictures; and
// how long it takes to build.
#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdlib>

#include "bench/recorder.h"
#include "core/DataManager.h"
#include "core/LoadExcelData.h"
#include "engine/app.h"
#include "engine/assets.h"
#include "engine/catalogue.h"
#include "engine/drawing.h"
#include "engine/loop.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/spriteRenderer.h"
#include "map/CameraManager.h"
#include "map/URoadManager.h"
#include "map/UTerrainManager.h"

namespace {

constexpr float frameTime = 1.0f / 45;
constexpr int steps = 200;

void openContent() {
  static const bool opened = [] {
    Log::print(false);
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    App::open({"benchmark", {1920, 1080}});
    Catalogue::openPackage();
    if (!Catalogue::open(programFolder() / "content")) return false;
    Scene::root().addChild("LoadGD").add<DataManager>();
    LoadExcelData::LoadGameData();
    while (!LoadExcelData::finished) Loop::frame(frameTime);
    return true;
  }();
  if (!opened) throw std::runtime_error("pack the content first: client --pack BUILD/content");
}

// Answers the longest frame, in milliseconds.
double buildTown(SceneObject& ground) {
  using Watch = std::chrono::steady_clock;
  double longest = 0;
  Loop::frame(frameTime);
  Tarn::UTerrainManager::instance->startInit();
  const auto roads = ground.inChildren<Tarn::URoadManager>()[0];
  while (!roads->initover) {
    const auto began = Watch::now();
    Loop::frame(frameTime);
    longest = std::max(longest, std::chrono::duration<double, std::milli>(Watch::now() - began).count());
  }
  return longest;
}

void building(benchmark::State& state) {
  openContent();
  double longest = 0;
  for (auto _ : state) {
    SceneObject& ground = copy(*Assets::prefab("Prefab/Map/Ground.prefab"));
    longest = std::max(longest, buildTown(ground));
    state.PauseTiming();
    ground.destroy();
    Loop::frame(frameTime);
    state.ResumeTiming();
  }
  state.counters["longest frame, ms"] = longest;
}
BENCHMARK(building)->Name("town/building it")->Unit(benchmark::kMillisecond)->Iterations(5);

void settle() {
  static bool settled = false;
  if (settled) return;
  settled = true;
  openContent();
  buildTown(copy(*Assets::prefab("Prefab/Map/Ground.prefab")));
  const Sprite house =
      Assets::load<Atlas>("Art/Map/Building/Weather/BuildingAtlas.spriteatlas")->sprites.begin()->second;
  for (int i = 0; i < 300; ++i) {
    SpriteRenderer& picture = Scene::find("Building")->addChild("house").add<SpriteRenderer>();
    picture.sprite = house;
    picture.sortingLayer = "Building";
    picture.object().setPosition(
        Tarn::UTerrainManager::instance->calMapPos(25 + i % 20 * 3, 25 + i / 20 * 4));
  }
  Input::touch(0, TouchPhase::Began, {960, 540});
  Loop::frame(frameTime);
}

// A finger that draws circles, from the nearest view to the farthest.
void drag(int step) {
  const float turn = float(step % steps) / steps * 6.2832f;
  CameraManager::instance->MainCamera->halfHeight = 7.5f - 3.5f * std::cos(turn);
  Input::touch(0, TouchPhase::Moved, {960 + 800 * std::sin(turn), 540 + 400 * std::sin(2 * turn)});
  Loop::frame(frameTime);
}

void frame(benchmark::State& state) {
  settle();
  int step = 0;
  for (auto _ : state) drag(step++);
}
BENCHMARK(frame)->Name("town/frame")->Unit(benchmark::kMillisecond)->Iterations(steps);

void bare(benchmark::State& state) {
  settle();
  std::vector<Recorder> recorded(steps);
  for (int step = 0; step < steps; ++step) {
    drag(step);
    drawScreen(recorded[size_t(step)]);
  }
  size_t quads = 0, step = 0;
  for (auto _ : state) {
    recorded[step].play(App::renderer(), nullptr);
    quads += recorded[step++ % steps].quads;
  }
  state.counters["quads"] = benchmark::Counter(double(quads), benchmark::Counter::kAvgIterations);
}
BENCHMARK(bare)->Name("town/bare draw calls")->Unit(benchmark::kMillisecond)->Iterations(steps);

}  // namespace
