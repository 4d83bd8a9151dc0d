// How touches find their handlers, and what else the player's hands do.
#include <SDL.h>
#include <gmock/gmock.h>

#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/device.h"
#include "engine/keyboard.h"
#include "engine/loop.h"
#include "engine/pointer.h"
#include "engine/press.h"
#include "engine/scene.h"
#include "engine/spriteRenderer.h"

using testing::ElementsAre;
using testing::IsEmpty;

static std::vector<std::string> calls;
static std::function<void()> inDown, inClick;

class TouchPlate : public Visual {
 public:
  void draw(Painter&) override {}
  static void members(Class&);
};
MEMBERS(TouchPlate, Visual)

class TouchHandler : public Component {
 public:
  static void members(Class&);

 protected:
  void note(const std::string& call) { calls.push_back(object().name + " " + call); }
};
MEMBERS(TouchHandler, Component)

class TouchPressed : public TouchHandler {
 public:
  void OnPointerDown(const PointerEvent&) override { note("down"), inDown ? inDown() : void(); }
  void OnPointerUp(const PointerEvent&) override { note("up"); }
  void OnPointerClick(const PointerEvent&) override { note("click"), inClick ? inClick() : void(); }
  static void members(Class&);
};
MEMBERS(TouchPressed, TouchHandler)

class TouchCrossed : public TouchHandler {
 public:
  void OnPointerEnter(const PointerEvent&) override { note("enter"); }
  void OnPointerExit(const PointerEvent&) override { note("exit"); }
  static void members(Class&);
};
MEMBERS(TouchCrossed, TouchHandler)

class TouchDragged : public TouchHandler {
 public:
  Vec2 way;
  void OnBeginDrag(const PointerEvent&) override { note("begin"); }
  void OnDrag(const PointerEvent& event) override { way += event.delta; }
  void OnEndDrag(const PointerEvent&) override { note("end"); }
  void OnScroll(const PointerEvent& event) override { note(str("scroll ", event.scroll)); }
  static void members(Class&);
};
MEMBERS(TouchDragged, TouchHandler)

class TouchFilter : public Component {
 public:
  bool through = false;
  bool IsRaycastLocationValid(Vec2) override { return !through; }
  static void members(Class&);
};
MEMBERS(TouchFilter, Component)

// A list with a button in it, on a screen of interface units.
struct TouchTest : testing::Test {
  SceneObject& canvas = [&]() -> SceneObject& {
    Screen::resize({1920, 1080});
    SceneObject& made = Scene::root().addChild("canvas");
    made.add<Canvas>();
    return made;
  }();
  SceneObject& list = plate(canvas, "list", {0, 0}, {600, 400});
  SceneObject& button = plate(list, "button", {100, 0}, {200, 100});
  SceneObject& label = plate(button, "label", {0, 0}, {50, 50});

  static SceneObject& plate(SceneObject& parent, const std::string& name, Vec2 at, Vec2 size) {
    SceneObject& made = parent.addChild(name);
    made.setSize(size);
    made.setAnchored(at);
    made.add<TouchPlate>();
    return made;
  }
  // Interface units, from the middle of the screen.
  static void touch(TouchPhase phase, Vec2 at, int id = 0) {
    Input::touch(id, phase, at + Vec2{960, 540});
    Loop::frame(0.02f);
  }
  static void press(Vec2 at) { touch(TouchPhase::Began, at); }
  static void move(Vec2 at) { touch(TouchPhase::Moved, at); }
  static void release(Vec2 at) { touch(TouchPhase::Ended, at); }
  static std::vector<std::string> under(Vec2 at) {
    std::vector<std::string> names;
    for (const auto& object : Input::under(at + Vec2{960, 540})) names.push_back(object->name);
    return names;
  }
};

TEST_F(TouchTest, APressOnALabelReachesAllHandlersOfTheNearestObjectThatHasSome) {
  list.add<TouchPressed>();
  button.add<TouchPressed>();
  button.add<TouchPressed>();
  press({100, 0});
  release({110, 0});
  EXPECT_THAT(calls, ElementsAre("button down", "button down", "button up", "button up", "button click",
                                 "button click"));
}

TEST_F(TouchTest, AReleaseBesideTheButtonIsNoClick) {
  button.add<TouchPressed>();
  press({100, 0});
  release({-100, 0});
  EXPECT_THAT(calls, ElementsAre("button down", "button up"));
}

TEST_F(TouchTest, AListDraggedByAButtonInItLetsTheButtonGoWithoutAClick) {
  auto& dragged = list.add<TouchDragged>();
  button.add<TouchPressed>();
  press({100, 0});
  move({105, 0});  // a trembling finger
  EXPECT_THAT(calls, ElementsAre("button down"));
  move({130, 0});
  move({120, 0});
  release({120, 0});
  EXPECT_THAT(calls, ElementsAre("button down", "button up", "list begin", "list end"));
  EXPECT_EQ(dragged.way, (Vec2{15, 0}));
}

TEST_F(TouchTest, AnIconThatIsDraggedItselfKeepsItsPress) {
  button.add<TouchPressed>();
  button.add<TouchDragged>();
  press({100, 0});
  move({150, 0});
  release({150, 0});
  EXPECT_THAT(calls, ElementsAre("button down", "button begin", "button up", "button click", "button end"));
}

TEST_F(TouchTest, EnterAndExitFollowTheHeldFinger) {
  button.add<TouchCrossed>();
  Input::movePointer({1060, 540});
  Loop::frame(0.02f);
  press({-100, 0});
  EXPECT_THAT(calls, IsEmpty());
  move({100, 0});
  move({-100, 0});
  move({100, 0});
  release({100, 0});
  EXPECT_THAT(calls, ElementsAre("button enter", "button exit", "button enter", "button exit"));
}

TEST_F(TouchTest, FindsWhatIsDrawnOnTopAndPassesWhatTakesNoTouches) {
  SceneObject& over = plate(canvas, "over", {100, 0}, {80, 80});
  auto& filter = over.add<TouchFilter>();
  plate(over, "child", {0, 0}, {20, 20});
  SceneObject& higher = Scene::root().addChild("higher");
  higher.toBack();
  higher.add<Canvas>().order = 1;
  SceneObject& top = plate(higher, "top", {100, 0}, {10, 10});
  EXPECT_THAT(under({100, 0}), ElementsAre("top", "child", "over", "label", "button", "list"));
  EXPECT_THAT(under({100, 30}), ElementsAre("over", "button", "list"));

  filter.through = true;  // with everything below it
  top.get<TouchPlate>()->touchable = false;
  button.get<TouchPlate>()->setEnabled(false);
  list.setActive(false);
  EXPECT_THAT(under({100, 0}), IsEmpty());
  list.setActive(true);
  EXPECT_THAT(under({100, 0}), ElementsAre("label", "list"));
}

TEST_F(TouchTest, ATouchHitsWhatCoversTheRest) {
  SceneObject& veil = plate(canvas, "veil", {100, 0}, {80, 80});
  press({100, 0});
  EXPECT_EQ(Input::touches()[0].hit, Ref(veil));
  EXPECT_THAT(under({100, 0}), testing::Contains("button"));
  move({180, 0});
  EXPECT_EQ(Input::touches()[0].hit, Ref(button));
}

TEST_F(TouchTest, DisabledHandlersLeaveTheTouchToThoseAbove) {
  list.add<TouchPressed>();
  button.add<TouchPressed>().setEnabled(false);
  press({100, 0});
  EXPECT_THAT(calls, ElementsAre("list down"));
}

TEST_F(TouchTest, WhatIsHiddenWhileItIsHeldHearsOfTheEnd) {
  button.add<TouchPressed>();
  button.add<TouchDragged>();
  press({100, 0});
  move({150, 0});
  list.setActive(false);
  release({150, 0});
  EXPECT_THAT(calls, ElementsAre("button down", "button begin", "button up", "button end"));
}

TEST_F(TouchTest, HandlersMayDestroyWhatIsTouched) {
  button.add<TouchPressed>();
  button.add<TouchPressed>();
  inDown = [this, first = true]() mutable {
    if (std::exchange(first, false)) list.destroy();
  };
  press({100, 0});
  release({100, 0});
  EXPECT_THAT(calls, ElementsAre("button down"));
}

TEST_F(TouchTest, AFailingHandlerStopsNothingElse) {
  button.add<TouchPressed>();
  button.add<TouchPressed>();
  inClick = [] { throw std::runtime_error("a failing handler"); };
  press({100, 0});
  release({100, 0});
  EXPECT_THAT(calls, testing::Contains("button click").Times(2));
}

TEST_F(TouchTest, TwoFingersPressTwoButtons) {
  SceneObject& other = plate(canvas, "other", {-600, 0}, {100, 100});
  button.add<TouchPressed>();
  other.add<TouchPressed>();
  touch(TouchPhase::Began, {100, 0}, 0);
  touch(TouchPhase::Began, {-600, 0}, 1);
  EXPECT_EQ(Input::touches().size(), 2u);
  touch(TouchPhase::Ended, {100, 0}, 0);
  touch(TouchPhase::Canceled, {-600, 0}, 1);
  EXPECT_THAT(calls, ElementsAre("button down", "other down", "button up", "button click", "other up"));
}

// --- Taps that are quicker than the eye ---

struct QuickTaps : TouchTest {
  SceneObject& other = plate(canvas, "other", {100, 0}, {200, 100});
  QuickTaps() {
    button.add<TouchPressed>();
    other.add<TouchPressed>();
    other.setActive(false);
    inClick = [this] { other.setActive(true); };  // a window opens under the finger
  }

  static void tap(Vec2 at) {
    press(at);
    release(at);
  }
  static void wait(float seconds) {
    for (; seconds > 0.01f; seconds -= 0.02f) Loop::frame(0.02f);
  }
  // From one press to the next. The finger trembles.
  static void tapOn(int times, float rhythm) {
    for (int i = 0; i < times; ++i, wait(rhythm - 0.04f)) tap({100 + float(i % 2) * 30, 0});
  }
  static int clicks(const std::string& name) {
    return int(std::count(calls.begin(), calls.end(), name + " click"));
  }
};

// A second and a third tap too many do no harm, and who means what has come waits for no more than these.
TEST_F(QuickTaps, MeanWhatStoodThereBeforeAndThenWhatHasCome) {
  for (const float rhythm : {0.2f, 0.3f, 0.4f, 0.45f}) {
    SCOPED_TRACE(rhythm);
    calls.clear();
    tapOn(3, rhythm);
    EXPECT_THAT(calls, ElementsAre("button down", "button up", "button click"));
    tapOn(5, rhythm);
    EXPECT_EQ(clicks("other"), 5);
    wait(1);
    other.setActive(false);
    wait(1);
  }
}

TEST_F(QuickTaps, AreTakenFromWhoHasLooked) {
  tap({100, 0});
  wait(0.6f);
  tap({100, 0});
  EXPECT_EQ(clicks("other"), 1);
}

// The answer to the first tap is late, and the player taps again: before he can see that it has come, or to
// it.
TEST_F(QuickTaps, OfSomebodyWhoHasWaitedMeanWhatHeCanHaveSeen) {
  inClick = nullptr;
  for (const bool sees : {false, true}) {
    SCOPED_TRACE(sees);
    other.setActive(false);
    wait(4);
    calls.clear();
    tap({100, 0});
    wait(1.5f);
    other.setActive(true);
    wait(sees ? 0.36f : 0.2f);
    tap({100, 0});
    EXPECT_EQ(clicks("other"), int(sees));
  }
}

TEST_F(QuickTaps, DontCountFramesInWhichNothingIsDrawn) {
  tap({100, 0});
  Loop::frame(1);
  tap({100, 0});
  EXPECT_EQ(clicks("other"), 0);
}

TEST_F(QuickTaps, GoOnWhenANoteHasPassedOverTheButton) {
  inClick = nullptr;
  tap({100, 0});
  other.setActive(true);
  wait(0.2f);
  tap({100, 0});
  other.setActive(false);
  wait(0.1f);
  tap({100, 0});
  EXPECT_EQ(clicks("button"), 2);
  EXPECT_EQ(clicks("other"), 0);
}

TEST_F(QuickTaps, BecomeAHoldThatIsNoClick) {
  tap({100, 0});
  press({100, 0});
  wait(0.4f);
  EXPECT_EQ(calls.back(), "button click");
  wait(0.2f);
  EXPECT_EQ(calls.back(), "other down");
  release({100, 0});
  EXPECT_EQ(calls.back(), "other up");
}

TEST_F(QuickTaps, AreTakenWhereNothingHasChanged) {
  inClick = nullptr;
  SceneObject& next = plate(canvas, "next", {230, 0}, {60, 100});
  next.add<TouchPressed>();
  for (int i = 0; i < 3; ++i) {
    tap({190, 0});
    tap({210, 0});  // close by
  }
  EXPECT_EQ(clicks("button"), 3);
  EXPECT_EQ(clicks("next"), 3);
}

TEST_F(QuickTaps, AreTakenOnAPlayground) {
  canvas.add<Playground>();
  tap({100, 0});
  tap({100, 0});
  EXPECT_EQ(clicks("other"), 1);
}

// A mini game ends, also after a while in which he only looks on.
TEST_F(QuickTaps, DontReachWhatComesOverAPlayground) {
  inClick = nullptr;
  button.add<Playground>();
  SceneObject& result = plate(canvas, "result", {0, 0}, {1600, 900});
  result.add<TouchPressed>();
  for (const bool drags : {false, true}) {
    SCOPED_TRACE(drags);
    result.setActive(false);
    wait(1);
    press({100, 0});
    if (drags) move({190, 0});
    release({190, 0});
    wait(4);
    result.setActive(true);
    wait(0.1f);
    tap({-600, 0});
    EXPECT_EQ(clicks("result"), 0);
  }
  wait(1);
  tap({-600, 0});
  EXPECT_EQ(clicks("result"), 1);
}

TEST_F(QuickTaps, CanPullAtOnce) {
  other.add<TouchDragged>();
  tap({100, 0});
  press({100, 0});
  move({150, 0});
  release({150, 0});
  EXPECT_THAT(calls, ElementsAre("button down", "button up", "button click", "other down", "other begin",
                                 "other up", "other end"));
}

TEST_F(QuickTaps, OfTwoFingersAreToldApart) {
  SceneObject& far = plate(canvas, "far", {-600, 0}, {100, 100});
  far.add<TouchPressed>();
  tap({100, 0});
  tap({-600, 0});
  tap({100, 0});
  tap({-600, 0});
  EXPECT_EQ(clicks("far"), 2);
  EXPECT_EQ(clicks("other"), 0);
}

TEST_F(QuickTaps, DontGoOnToTheNextOrder) {
  inClick = [this] { meansAnew(list); };
  tap({100, 0});
  tap({100, 0});
  EXPECT_EQ(clicks("button"), 1);
  wait(0.6f);
  press({100, 0});
  meansAnew(list);  // while it is held
  release({100, 0});
  EXPECT_EQ(clicks("button"), 1);
}

// Not even the first one, nor when he has just tapped beside it.
TEST_F(QuickTaps, DontMeanWhatHasChangedAsTheFingerCameDown) {
  inClick = nullptr;
  plate(canvas, "next", {230, 0}, {60, 100}).add<TouchPressed>();
  for (const bool beside : {false, true}) {
    SCOPED_TRACE(beside);
    calls.clear();
    if (beside) tap({210, 0});
    wait(1);
    meansAnew(list);
    wait(0.1f);
    tap({190, 0});
    EXPECT_EQ(clicks("button"), 0);
    wait(0.1f);
    tap({190, 0});
    EXPECT_EQ(clicks("button"), 1);
    wait(4);
  }
}

// Such as those at the other rows of a list in which he has just answered one.
TEST_F(QuickTaps, AreTakenWhenTheAnswerToAnotherHasJustCome) {
  inClick = nullptr;
  tap({-600, 0});
  wait(0.3f);
  meansAnew(list);
  tap({100, 0});
  EXPECT_EQ(clicks("button"), 1);
}

TEST_F(QuickTaps, FallOnTheMapOnlyFromTheMap) {
  Scene::root().addChild("camera").add<Camera>().halfHeight = 5.4f;
  const auto house = [](const std::string& name) -> SceneObject& {
    SceneObject& made = Scene::root().addChild(name);
    made.setPosition(Vec2{5, 0});
    made.add<TouchPressed>();
    made.add<SpriteRenderer>();
    made.add<CircleCollider>().radius = 1;
    return made;
  };
  SceneObject &front = house("front"), &window = plate(canvas, "window", {500, 0}, {300, 300});
  house("rear").setActive(false);
  window.add<TouchPressed>();
  inClick = [&] { window.setActive(false); };
  tap({500, 0});
  tap({500, 0});
  EXPECT_EQ(clicks("front"), 0);
  wait(0.6f);
  tap({500, 0});
  front.setActive(false);
  Scene::root().find("rear")->setActive(true);
  tap({500, 0});
  EXPECT_EQ(clicks("rear"), 1);
}

TEST_F(TouchTest, AnObjectOfTheMapIsFoundByItsColliderBelowTheInterface) {
  Scene::root().addChild("camera").add<Camera>().halfHeight = 5.4f;  // 100 pixels to a world unit
  auto house = [](const std::string& name, Vec2 at, int order) -> SceneObject& {
    SceneObject& made = Scene::root().addChild(name);
    made.setPosition(at);
    made.add<TouchPressed>();
    SceneObject& picture = made.addChild(name + " picture");
    picture.add<SpriteRenderer>().sortingOrder = order;
    picture.add<CircleCollider>().radius = 1;
    return made;
  };
  house("front", {5, 0}, 2);
  house("rear", {5.5f, 0}, 1);
  EXPECT_THAT(under({520, 0}), ElementsAre("front picture", "rear picture"));
  press({520, 0});
  release({520, 0});
  EXPECT_THAT(calls, ElementsAre("front down", "front up", "front click"));

  calls.clear();
  plate(canvas, "window", {500, 0}, {300, 300});
  press({520, 0});
  EXPECT_THAT(calls, IsEmpty());
}

TEST_F(TouchTest, TheWheelTurnsTheListUnderTheMouse) {
  list.add<TouchDragged>();
  Input::movePointer({1060, 540});
  Input::turnWheel(2);
  Loop::frame(0.02f);
  EXPECT_FLOAT_EQ(Input::wheel(), 2);
  Loop::frame(0.02f);
  EXPECT_FLOAT_EQ(Input::wheel(), 0);
  EXPECT_THAT(calls, ElementsAre("list scroll 2"));
}

// --- What the window sends ---

static SDL_Event mouse(Uint32 type, int x, int y, Uint32 which = 0) {
  SDL_Event event{};
  event.type = type;
  event.button = {type, 0, 1, which, SDL_BUTTON_LEFT, 0, 1, 0, x, y};
  return event;
}

static SDL_Event finger(Uint32 type, SDL_FingerID id, float x, float y, SDL_TouchID device = 7) {
  SDL_Event event{};
  event.type = type;
  event.tfinger.touchId = device;
  event.tfinger.fingerId = id;
  event.tfinger.x = x;
  event.tfinger.y = y;
  return event;
}

TEST_F(TouchTest, ATapBetweenTwoFramesIsSeenInTwo) {
  button.add<TouchPressed>();
  Input::feed(mouse(SDL_MOUSEBUTTONDOWN, 1060, 540));
  Input::feed(mouse(SDL_MOUSEBUTTONUP, 1060, 540));
  Loop::frame(0.02f);
  ASSERT_EQ(Input::touches().size(), 1u);
  EXPECT_EQ(Input::touches()[0].phase, TouchPhase::Began);
  Loop::frame(0.02f);
  EXPECT_EQ(Input::touches()[0].phase, TouchPhase::Ended);
  Loop::frame(0.02f);
  EXPECT_THAT(Input::touches(), IsEmpty());
  EXPECT_THAT(calls, ElementsAre("button down", "button up", "button click"));
}

TEST_F(TouchTest, AFingerIsReportedOnceUnderALowNumber) {
  Input::feed(finger(SDL_FINGERDOWN, 5000, 0.5f, 0.25f));
  Input::feed(mouse(SDL_MOUSEBUTTONDOWN, 960, 270, SDL_TOUCH_MOUSEID));
  Input::feed(finger(SDL_FINGERDOWN, 1, 0.5f, 0.25f, SDL_MOUSE_TOUCHID));
  Loop::frame(0.02f);
  Input::feed(finger(SDL_FINGERMOTION, 5000, 0.5f, 0.5f));
  Input::feed(finger(SDL_FINGERDOWN, 6000, 0, 0));
  Loop::frame(0.02f);
  const auto& touches = Input::touches();
  ASSERT_EQ(touches.size(), 2u);
  EXPECT_EQ(touches[0].id, 0);
  EXPECT_EQ(touches[0].at, (Vec2{960, 540}));  // from the bottom
  EXPECT_EQ(touches[0].delta, (Vec2{0, -270}));
  EXPECT_EQ(touches[1].id, 1);
}

// --- Keyboard and device ---

class TouchField : public Component, public Typist {
 public:
  std::string text;
  void OnPointerDown(const PointerEvent&) override { Keyboard::give(*this); }
  void typed(const std::string& more) override { text += more; }
  void composing(const std::string& part, int) override { text += "[" + part + "]"; }
  void keyPressed(const KeyPress& press) override { text += "<" + press.key + ">"; }
  void keyboardGone() override { text += "."; }
  Rect typingPlace() const override { return {}; }
  static void members(Class&);
};
MEMBERS(TouchField, Component)

TEST_F(TouchTest, TheFieldThatWasPressedGetsWhatIsTyped) {
  auto& field = button.add<TouchField>();
  Keyboard::type("lost");
  press({100, 0});
  release({100, 0});
  Keyboard::compose("yun", 3);
  Keyboard::type("云");
  Keyboard::press({"Return"});
  Loop::frame(0.02f);
  EXPECT_EQ(field.text, "[yun]云<Return>");
  press({-500, 0});
  Keyboard::type("lost");
  Loop::frame(0.02f);
  EXPECT_EQ(field.text, "[yun]云<Return>.");
  EXPECT_FALSE(Keyboard::owner());
}

TEST_F(TouchTest, AKeyGoesDownOnce) {
  Input::key("Escape", true);
  Loop::frame(0.02f);
  EXPECT_TRUE(Input::keyDown("Escape"));
  Loop::frame(0.02f);
  EXPECT_FALSE(Input::keyDown("Escape"));
  EXPECT_TRUE(Input::keyHeld("Escape"));
  Input::key("Escape", false);
  Loop::frame(0.02f);
  EXPECT_FALSE(Input::keyHeld("Escape"));
}

TEST(DeviceTest, OpensNothingButWebAddresses) {
  std::vector<std::string> opened;
  Device::openAddressesBy([&](const std::string& address) { opened.push_back(address); });
  for (const char* wrong : {"file:///etc/passwd", "--help", "https://a b", "javascript:x", ""})
    EXPECT_FALSE(Device::openAddress(wrong)) << wrong;
  EXPECT_TRUE(Device::openAddress("https://example.org/a?b=c&d"));
  EXPECT_THAT(opened, ElementsAre("https://example.org/a?b=c&d"));
}
