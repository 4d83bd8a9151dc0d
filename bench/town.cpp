// The whole town while the player drags it to and fro, beside the bare draw calls of the same pictures; and
// how long it takes to build.
#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <sstream>

#include "bench/recorder.h"
#include "building/UBuildingManager.h"
#include "core/DataManager.h"
#include "core/LoadExcelData.h"
#include "core/tables/hero.h"
#include "engine/app.h"
#include "engine/assets.h"
#include "engine/catalogue.h"
#include "engine/drawing.h"
#include "engine/loop.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/texture.h"
#include "engine/time.h"
#include "game/BuildingMsg.pb.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroMovingManager.h"
#include "hero/HeroRoadManager.h"
#include "map/CameraManager.h"
#include "map/LoadingData.h"
#include "map/UTerrainManager.h"
#include "map/Water.h"
#include "map/townDrawing.h"

namespace {

constexpr float frameTime = 1.0f / 45;
constexpr int steps = 200;

void openContent() {
  // The static runs this once in a process. A failure is remembered too, so later calls throw as
  // well without trying again.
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

// What a new player has, as the server would tell it.
std::shared_ptr<const BuildingInitRes> buildings() {
  // The path is relative, so the benchmark has to be started from the folder that holds server/.
  std::ostringstream text;
  text << std::ifstream("server/towns/home.buildings").rdbuf();
  auto world = std::make_shared<BuildingInitRes>();
  for (const TownDrawing::Cell& cell : TownDrawing::read(text.str()).cells) {
    BuildingInfo& info = *world->mutable_infos()->add_datas();
    // The id follows from the cell: x 3, y 7 gives 20307. It is unique as long as y stays below
    // 100.
    info.set_id(20000 + cell.x * 100 + cell.y);
    info.mutable_pro()->set_modelid(cell.thing("building"));
    info.mutable_pro()->mutable_location()->set_x(cell.x);
    info.mutable_pro()->mutable_location()->set_y(cell.y);
  }
  return world;
}

// Answers the longest frame, in milliseconds.
double buildTown() {
  using Watch = std::chrono::steady_clock;
  // Covers the frames of the loop below; the one before startInit is not timed.
  double longest = 0;
  Loop::frame(frameTime);
  Tarn::UTerrainManager::instance->startInit();
  LoadingData::buildingInitData = buildings();
  const size_t all = size_t(LoadingData::buildingInitData->infos().datas_size());
  // The dictionary has to be empty at the start, or the buildings of an earlier round would end
  // the loop too soon. It also has to reach the full number, so a building that never gets in
  // would keep the loop running.
  while (UBuildingManager::buildingDic.size() < all) {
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
    longest = std::max(longest, buildTown());
    // Taking the town down is not part of building it. The dictionary is emptied here for the next
    // round's count.
    state.PauseTiming();
    ground.destroy();
    UBuildingManager::clear();
    Loop::frame(frameTime);
    state.ResumeTiming();
  }
  // The worst single frame of all rounds, not an average.
  state.counters["longest frame, ms"] = longest;
}
BENCHMARK(building)->Name("town/building it")->Unit(benchmark::kMillisecond)->Iterations(5);

// Builds the town that the benchmarks below share and leaves it standing. The finger is put down
// in the middle of the 1920 x 1080 screen and not lifted, so that drag can go on with moves alone.
void settle() {
  static bool settled = false;
  if (settled) return;
  settled = true;
  openContent();
  copy(*Assets::prefab("Prefab/Map/Ground.prefab"));
  buildTown();
  Input::touch(0, TouchPhase::Began, {960, 540});
  Loop::frame(frameTime);
}

// A finger that draws circles, from the nearest view to the farthest.
void drag(int step) {
  // One turn takes 200 steps. The half height goes from 4 at step 0 to 11 at step 100 and back. As
  // y uses twice the angle, the finger draws a lying eight: at step 25 it is near (1526, 940). It
  // stays between 160 and 1760 across and between 140 and 940 in height, and so on the screen.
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
BENCHMARK(frame)
    ->Name("town/frame")
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(steps);

// The harbour on a small screen, half of which is sea, with it and without.
void shore(benchmark::State& state) {
  settle();
  constexpr Vec2 screen{1280, 720};
  // The size is put back at the end, because drag reckons with the larger screen.
  const Vec2 before = Screen::size();
  Screen::resize(screen);
  Camera& camera = *CameraManager::instance->MainCamera;
  camera.object().setPosition({14, -60, -200});
  camera.halfHeight = float(state.range(0));
  // The second argument, 0 or 1. This is not undone, but the last combination has the sea switched
  // on.
  Water::sInstance->setEnabled(state.range(1));
  const auto target = Texture::blank(int(screen.x), int(screen.y));
  for (auto _ : state) {
    // Loop::frame does not run here, so the time is moved on by hand; what is measured is the
    // drawing alone.
    Time::now += frameTime;
    drawScreen(App::renderer(), target);
  }
  Screen::resize(before);
}
BENCHMARK(shore)
    ->Name("town/half of it sea")
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond)
    ->ArgNames({"zoom", "sea"})
    ->ArgsProduct({{5, 10}, {0, 1}})
    ->Iterations(steps);

// A dozen heroes walk through it.
void streets(benchmark::State& state) {
  settle();
  const auto heroes = std::make_shared<HeroInfosRes>();
  // Makes one hero for each row of the star table, with the model as its id, so that no two share
  // one.
  for (const auto& [model, stars] : HeroStarJsonData::dataDic) {
    HeroInfo& hero = *heroes->add_heros();
    hero.set_id(model);
    hero.set_modelid(model);
  }
  HeroManagerPlus::updateInfos(heroes);
  // The heroes stay in the shared town, so a benchmark that runs after this one has them in its
  // pictures too.
  for (int i = 0; i < 12; ++i) HeroRoadManager::instance->initHero();
  int step = 0;
  for (auto _ : state) drag(step++);
  // Reports how many there really are, which need not be the number asked for.
  state.counters["heroes"] = double(HeroRoadManager::instance->heros.size());
}
BENCHMARK(streets)->Name("town/frame with heroes")->Unit(benchmark::kMillisecond)->Iterations(steps);

void bare(benchmark::State& state) {
  settle();
  std::vector<Recorder> recorded(steps);
  // Goes through the same 200 steps as the frame benchmark, off the clock, and keeps the draw
  // calls of each.
  for (int step = 0; step < steps; ++step) {
    drag(step);
    drawScreen(recorded[size_t(step)]);
  }
  size_t quads = 0, step = 0;
  for (auto _ : state) {
    // Indexed without a remainder: the fixed number of iterations equals the number of recordings,
    // which keeps the step in range. Raising one means raising the other.
    recorded[step].play(App::renderer(), nullptr);
    quads += recorded[step++ % steps].quads;
  }
  state.counters["quads"] = benchmark::Counter(double(quads), benchmark::Counter::kAvgIterations);
}
BENCHMARK(bare)
    ->Name("town/bare draw calls")
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(steps);

}  // namespace
