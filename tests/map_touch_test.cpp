// What fingers do on the map.
#include "building/UBuilding.h"
#include "engine/collider.h"
#include "engine/image.h"
#include "engine/phonePanel.h"
#include "map/CameraBoundScript.h"
#include "map/UTouchManager.h"
#include "task/Guide.h"
#include "tests/support/ground.h"

using Tarn::UTouchManager;

class MapShed : public UBuilding {
 public:
  inline static std::string told;
  void OnPointerDown(const PointerEvent&) override { told += "down "; }
  void OnPointerUp(const PointerEvent&) override { told += "up "; }
  static void members(Class&);
};
MEMBERS(MapShed, UBuilding)

class MapTouch : public GroundTest {
 protected:
  void SetUp() override {
    GroundTest::SetUp();
    const std::pair<const char*, UTouchManager::Event&> events[] = {
        {"begin", UTouchManager::touchBeginEvent}, {"drag", UTouchManager::dragEvent},
        {"long", UTouchManager::longPressEvent},   {"tap", UTouchManager::tapEvent},
        {"end", UTouchManager::touchEndEvent},
    };
    for (const auto& [name, event] : events)
      event.add([this, name = name](const TouchPlus&) { ++told[name]; });
    UTouchManager::zoomValueEvent.add([this](float value) { zoom = value; });
  }

  // A finger that moves `way` pixels to the right in each of `moves` frames and then rests for `rest` frames.
  std::map<std::string, int> touch(int moves, float way, int rest, float frame = 0.0625f) {
    told.clear();
    Vec2 at{900, 500};
    Input::touch(0, TouchPhase::Began, at);
    frames(1, frame);
    for (int i = 0; i < moves; ++i) {
      Input::touch(0, TouchPhase::Moved, at += {way, 0});
      frames(1, frame);
    }
    frames(rest, frame);
    Input::touch(0, TouchPhase::Ended, at);
    frames(2, frame);
    return told;
  }

  Vec2 place() const { return view().object().position().xy(); }
  static bool seesOnlyTheMap() {
    const Rect seen = view().visible();
    const Vec2 topLeft = CameraBoundScript::instance->CameraClampTopLeftPosition();
    const Vec2 bottomRight = CameraBoundScript::instance->CameraClampBottomRightPosition();
    constexpr float little = 0.01f;
    return seen.x > topLeft.x - little && seen.top() < topLeft.y + little &&
           seen.right() < bottomRight.x + little && seen.y > bottomRight.y - little;
  }

  std::map<std::string, int> told;
  float zoom = 0;
};

TEST_F(MapTouch, BecomesGestures) {
  using Told = std::map<std::string, int>;
  const struct {
    const char* what;
    int moves;
    float way;
    int rest;
    Told told;
  } cases[] = {
      {"a tap", 1, 5, 1, {{"begin", 1}, {"drag", 1}, {"tap", 1}, {"end", 1}}},
      {"held too long for a tap", 0, 0, 8, {{"begin", 1}}},
      {"exactly as far as a tap must not go", 2, 10, 0, {{"begin", 1}, {"drag", 2}}},
      {"a drag", 3, 10, 0, {{"begin", 1}, {"drag", 3}, {"end", 1}}},
      {"a long press, in each frame after the first second", 0, 0, 20, {{"begin", 1}, {"long", 4}}},
  };
  for (const auto& one : cases) EXPECT_EQ(touch(one.moves, one.way, one.rest), one.told) << one.what;
  constexpr float slow = 0.5f;
  EXPECT_EQ(touch(0, 0, 0, slow), (Told{{"begin", 1}, {"tap", 1}, {"end", 1}}))
      << "a tap while the game is busy";
}

TEST_F(MapTouch, TwoFingersZoom) {
  Input::touch(0, TouchPhase::Began, {900, 500});
  Input::touch(1, TouchPhase::Began, {1000, 500});
  frames(1);
  Input::touch(1, TouchPhase::Moved, {1050, 500});
  frames(1);
  EXPECT_FLOAT_EQ(zoom, 0.5f);
}

TEST_F(MapTouch, LeavesTheInterfaceAlone) {
  SceneObject& canvas = Scene::root().addChild("Canvas");
  canvas.add<Canvas>();
  SceneObject& button = canvas.addChild("button");
  button.setSize({400, 400});
  button.add<Image>();
  canvas.setLayer("UI", true);
  frames(1);
  const Vec2 before = place();
  EXPECT_TRUE(touch(12, 30, 0)["end"] == 1);  // leaves the button on its way
  EXPECT_EQ(told["begin"], 0);
  EXPECT_EQ(place(), before);
}

TEST_F(MapTouch, WhoAnswersThePhoneTouchesNothingBelow) {
  for (const int moves : {0, 3}) {  // a tap or a drag before
    touch(moves, 10, 0);
    told.clear();
    Ref<PhonePanel> panel;
    panel = &PhonePanel::open("?", {"好"}, [&](size_t) { panel->close(); });
    frames(60);
    const SceneObject& answer = panel->object().inChildren<Button>().at(0)->object();
    const Vec2 at = answer.inParents<Canvas>()->toScreen(answer.worldRect().center());
    finger(TouchPhase::Began, at);
    finger(TouchPhase::Ended, at);
    frames(1);
    EXPECT_FALSE(panel);
    EXPECT_TRUE(told.empty()) << moves;
  }
}

TEST_F(MapTouch, TheMapStaysUnderTheFingerAndSlidesOn) {
  finger(TouchPhase::Began, {900, 500});
  finger(TouchPhase::Moved, {930, 500});
  const Vec2 start = place();
  EXPECT_EQ(start, (Vec2{0, -47})) << "a trembling finger";
  finger(TouchPhase::Moved, {1100, 500});
  const Vec2 grabbed = view().toWorld({1100, 500}).xy();
  for (float x = 1150; x <= 1300; x += 50) {
    finger(TouchPhase::Moved, {x, 520});
    EXPECT_LT(Vec2::distance(view().toWorld({x, 520}).xy(), grabbed), 0.01f);
  }
  finger(TouchPhase::Ended, {1300, 520});
  const Vec2 released = place();
  frames(30);
  EXPECT_LT(place().x, released.x - 1);
  frames(200);
  const Vec2 rest = place();
  frames(10);
  EXPECT_EQ(place(), rest);
}

TEST_F(MapTouch, ALessonTakesTheMapFromTheFinger) {
  for (const float x : {900.f, 1100.f, 1200.f})
    finger(x == 900 ? TouchPhase::Began : TouchPhase::Moved, {x, 500});
  ASSERT_TRUE(camera().IsPanning);
  Guide::guiding = true;
  finger(TouchPhase::Ended, {1200, 500});
  EXPECT_FALSE(camera().IsPanning) << "buildings refuse the press";
  Guide::guiding = false;
  const Vec2 before = place();
  frames(10);
  EXPECT_EQ(place(), before);
}

TEST_F(MapTouch, TheViewKeepsInsideTheMap) {
  for (const float size : {4.0f, 11.0f})
    for (const Vec2 corner : {Vec2{-500, 0}, Vec2{500, 0}, Vec2{-500, -500}, Vec2{500, -500}}) {
      view().halfHeight = size;
      view().object().setPosition({corner, -200});
      camera().ClampCamera();
      EXPECT_TRUE(seesOnlyTheMap()) << size << " " << corner.x << " " << corner.y;
    }
}

TEST_F(MapTouch, TheZoomSpringsBack) {
  for (int i = 0; i < 5; ++i) {
    Input::turnWheel(1);
    frames(1);
  }
  EXPECT_LT(view().halfHeight, 4);
  EXPECT_GE(view().halfHeight, 2);
  frames(200);
  EXPECT_NEAR(view().halfHeight, 4, 0.01f);
  for (int i = 0; i < 10; ++i) {
    Input::turnWheel(-1);
    frames(1);
  }
  EXPECT_GT(view().halfHeight, 11);
  frames(200);
  EXPECT_NEAR(view().halfHeight, 11, 0.01f);
  EXPECT_TRUE(seesOnlyTheMap());
}

TEST_F(MapTouch, TheCameraGlidesAndTellsWhenItIsThere) {
  int arrived = 0;
  camera().moveMainCameraToPosition(Vec3{500, -50, 0}, [&] { ++arrived; }, 0.5f);
  camera().moveMainCameraToPosition(Vec3{10, -50, 0}, [&] { arrived += 10; }, 0.5f);
  frames(10);
  EXPECT_EQ(arrived, 0);
  frames(30);
  EXPECT_EQ(arrived, 10);  // the first way was given up
  EXPECT_LT(Vec2::distance(place(), {10, -50}), 0.01f);
}

TEST_F(MapTouch, WhileSomethingIsDraggedTheEdgeMovesTheMap) {
  camera().IsUsingUI = true;
  finger(TouchPhase::Began, {1000, 500});
  finger(TouchPhase::Moved, {1400, 500});
  EXPECT_EQ(place(), (Vec2{0, -47}));
  finger(TouchPhase::Moved, {1910, 500});
  frames(49);
  EXPECT_NEAR(place().x, 9, 0.5f);  // in a second, whatever the rate of frames
}

TEST_F(MapTouch, ASmallBuildingIsPressedFromBesideIt) {
  SceneObject& shed = Scene::root().addChild("shed");
  shed.setWorldPosition({3, -46});
  shed.add<MapShed>();
  shed.addChild("picture").add<CircleCollider>().radius = 0.2f;
  frames(1);
  const auto touched = [&](Vec2 at, int held) {
    MapShed::told.clear();
    finger(TouchPhase::Began, view().toScreen(at));
    frames(held);
    finger(TouchPhase::Ended, view().toScreen(at));
    frames(10);
    return MapShed::told;
  };
  EXPECT_EQ(touched({3.4f, -46}, 8), "down up ");
  EXPECT_EQ(touched({3.4f, -46}, 0), "down up ") << "a tap shorter than the search";
  EXPECT_EQ(touched({3.4f, -46}, 20), "down up ") << "no gesture ends this touch";
  EXPECT_EQ(touched({3, -46}, 8), "down up ") << "right on it";
  EXPECT_EQ(touched({4, -46}, 8), "");
}
