// A scroll view with a thousand cells of a picture, a name and a number, beside one that has only those that
// can be seen.
#include <benchmark/benchmark.h>

#include "bench/recorder.h"
#include "engine/app.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/contentFitter.h"
#include "engine/drawing.h"
#include "engine/image.h"
#include "engine/layoutGroup.h"
#include "engine/loop.h"
#include "engine/mask.h"
#include "engine/scene.h"
#include "engine/scrollView.h"
#include "engine/text.h"

namespace {

// The position counts from the new object's anchor, and the reference stays owned by the parent.
SceneObject& child(SceneObject& parent, Vec2 at, Vec2 size) {
  SceneObject& made = parent.addChild("panel");
  made.setSize(size);
  made.setAnchored(at);
  return made;
}

// Gives a cell two pictures, a button and two texts, one of them outlined, so a thousand cells
// hold two thousand texts.
void fill(SceneObject& cell, int number) {
  cell.add<Image>().color = {1, 0.96f, 0.88f, 1};
  cell.add<Button>();
  child(cell, {0, 20}, {80, 80}).add<Image>().color = {0.55f, 0.8f, 0.25f, 1};
  child(cell, {0, -45}, {130, 30}).add<Text>().setText("小麦");
  Text& count = child(cell, {30, -15}, {80, 30}).add<Text>();
  count.outline = {1, 1, 1, 1};
  count.setText(std::to_string(number));
}

// Eight in a row, five rows in the window.
ScrollView& list(int cells) {
  SceneObject& canvas = Scene::root().addChild("canvas");
  canvas.add<Canvas>();
  SceneObject& around = child(canvas, {}, {1240, 800});
  SceneObject& view = around.addChild("view");
  view.setAnchors({0, 0}, {1, 1});
  view.add<Mask>();
  SceneObject& content = view.addChild("content");
  // Both anchors and the pivot lie on the edge y = 1, so the content keeps that edge in place when
  // the fitter changes its height.
  content.setAnchors({0, 1}, {1, 1});
  content.setPivot({0.5f, 1});
  GridLayout& grid = content.add<GridLayout>();
  // Eight cells take 8 * 140 + 7 * 16 = 1232 of the 1240 units, and a ninth would not fit. Five
  // rows take 814, slightly more than the 800 of the window.
  grid.cell = {140, 150};
  grid.spacing = {16, 16};
  content.add<ContentFitter>();
  for (int i = 0; i < cells; ++i) fill(content.addChild("cell"), i);
  return around.add<ScrollView>();
}

void scroll(benchmark::State& state) {
  App::open({.title = "benchmark", .headless = true});
  ScrollView& view = list(int(state.range(0)));
  Blind blind;
  int step = 0;
  for (auto _ : state) {
    // Goes from 0 to 0.995 in 200 frames and then jumps back to 0, so the set of visible cells
    // keeps changing.
    view.setPosition({0, float(step++ % 200) / 200});
    Loop::frame(0.016f);
    drawScreen(blind);
  }
  Scene::reset();
}
// 40 cells are the five rows of the window; 1000 make 125 rows.
BENCHMARK(scroll)->Name("cells/frame")->Arg(1000)->Arg(40)->Unit(benchmark::kMicrosecond);

void fillList(benchmark::State& state) {
  for (auto _ : state) {
    list(1000).position();
    // Clearing the scene stays off the clock, and without it each round would add another canvas
    // beside the earlier ones.
    state.PauseTiming();
    Scene::reset();
    state.ResumeTiming();
  }
}
BENCHMARK(fillList)->Name("cells/making 1000")->Unit(benchmark::kMillisecond);

}  // namespace
