// A whole town of ground tiles and everything that moves on it, beside the bare draw calls of the same
// triangles.
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "bench/recorder.h"
#include "engine/app.h"
#include "engine/camera.h"
#include "engine/drawing.h"
#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/spriteRenderer.h"

namespace {

constexpr int side = 100;  // tiles
constexpr float tileWidth = 1.8f, tileHeight = 0.9f;

const Sprite& diamond() {
  static const Sprite sprite = [] {
    constexpr int width = 180, height = 90;
    std::vector<uint8_t> rgba;
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x) {
        // The distances from the middle, each weighted by the other side, add up to at most width
        // * height inside the diamond. The middle (90, 45) gives 0, the left tip (0, 45) gives
        // 16200 and is just inside, and the corner (0, 0) gives 32400 and becomes transparent.
        const bool inside =
            std::abs(x * 2 - width) * height + std::abs(y * 2 - height) * width <= width * height;
        rgba.insert(rgba.end(), {158, 211, 106, uint8_t(inside ? 255 : 0)});
      }
    return Sprite(Texture::fromPixels(width, height, rgba.data()));
  }();
  return sprite;
}

// The benchmarks share one town, which the first of them builds. Whatever one adds to the scene is
// there for the next unless it is removed.
Camera& town() {
  static Ref<Camera> camera;
  if (camera) return *camera;
  // Has to be set before the app opens its window. The last 0 keeps a driver that the environment
  // already names.
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  App::open({"benchmark", {1920, 1080}});
  camera = Scene::root().addChild("camera").add<Camera>();
  SceneObject& map = Scene::root().addChild("map");
  for (int i = 0; i < side * side; ++i) {
    SceneObject& tile = map.addChild("tile");
    const int x = i % side, y = i / side;
    // Turns the grid by 45 degrees and flattens it, with the town's middle near the origin: tile
    // (0, 0) lies at (0, 45) and tile (99, 99) at (0, -44.1).
    tile.setPosition({float(x - y) * tileWidth / 2, float(side - x - y) * tileHeight / 2});
    // Six layers on 10,000 tiles make 60,000 pictures.
    for (int order = 0; order < 6; ++order) {
      SpriteRenderer& picture = tile.addChild("picture").add<SpriteRenderer>();
      picture.sprite = diamond();
      picture.sortingOrder = order;
    }
  }
  return *camera;
}

// Over the town and back, between the nearest and the farthest view.
void travel(Camera& camera, int step) {
  // Runs from -1 at step 0 through 0 at step 100 to 0.99 at step 199. The half height is thus 13
  // at the ends of the way and 2 in the middle.
  const float way = float(step % 200) / 100 - 1;
  camera.object().setPosition({way * 20, way * 10});
  camera.halfHeight = 2 + 11 * std::abs(way);
}

void frame(benchmark::State& state) {
  Camera& camera = town();
  const auto target = Texture::blank(1920, 1080);
  drawScreen(App::renderer(), target);  // the first one sorts everything
  int step = 0;
  for (auto _ : state) {
    travel(camera, step++);
    drawScreen(App::renderer(), target);
  }
}
BENCHMARK(frame)->Name("tiles/frame")->Unit(benchmark::kMillisecond)->Iterations(200);

// Takes the triangles without drawing them, which leaves the walk through the scene and the
// sorting.
Blind blind;

void walk(benchmark::State& state) {
  Camera& camera = town();
  int step = 0;
  for (auto _ : state) {
    travel(camera, step++);
    drawScreen(blind);
  }
}
BENCHMARK(walk)->Name("tiles/walk alone")->Unit(benchmark::kMillisecond)->Iterations(200);

// People and cars: each one moves, and comes nearer or goes farther away, in every frame.
void animated(benchmark::State& state) {
  Camera& camera = town();
  travel(camera, 0);
  std::vector<Ref<SceneObject>> movers;
  for (int i = 0; i < 2000; ++i) {
    SceneObject& mover = Scene::root().addChild("mover");
    mover.add<SpriteRenderer>().sprite = diamond();
    movers.push_back(mover);
  }
  float time = 0;
  for (auto _ : state) {
    time += 0.016f;
    for (size_t i = 0; i < movers.size(); ++i) {
      const float way = std::sin(time + float(i)) * 20;
      // The third coordinate shifts by up to 0.2 either way, so the depth of a mover changes along
      // with its place.
      movers[i]->setPosition({way, float(i % 40) - 20, float(i % 40) + way * 0.01f});
    }
    drawScreen(blind);
  }
  // The town outlives this benchmark, so the movers are taken out again and freed at once.
  for (const Ref<SceneObject>& mover : movers) mover->destroy();
  Loop::freeBuried();
}
BENCHMARK(animated)->Name("2000 moving objects")->Unit(benchmark::kMillisecond)->Iterations(200);

void bare(benchmark::State& state) {
  Camera& camera = town();
  const auto target = Texture::blank(1920, 1080);
  // One recording for each step of the journey, made before the clock starts. The timed loop then
  // replays them without touching the scene.
  std::vector<Recorder> recorded(200);
  for (int step = 0; step < 200; ++step) {
    travel(camera, step);
    drawScreen(recorded[step]);
  }
  size_t quads = 0;
  int step = 0;
  for (auto _ : state) {
    recorded[step % 200].play(App::renderer(), target);
    // Reads the same recording that was just played, as the step goes up only after the index is
    // taken.
    quads += recorded[step++ % 200].quads;
  }
  state.counters["quads"] = benchmark::Counter(double(quads), benchmark::Counter::kAvgIterations);
}
BENCHMARK(bare)->Name("tiles/bare draw calls")->Unit(benchmark::kMillisecond)->Iterations(200);

}  // namespace
