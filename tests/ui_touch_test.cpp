// Buttons that can be held, icons that are pulled, and texts that wait.
#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "spare/CustomButton.h"
#include "spare/CustomImage.h"
#include "tests/support/play.h"
#include "ui/ExtendButton.h"
#include "ui/IconDrag.h"
#include "ui/loadingwait.h"

class UiTouch : public Play {
 protected:
  static constexpr Vec2 middle{960, 540}, outside{1500, 540};
  SceneObject& canvas = Scene::root().addChild("canvas");
  SceneObject& thing = canvas.addChild("thing");
  int steps = 0, clicks = 0, cancels = 0;

  void SetUp() override {
    canvas.add<Canvas>();
    thing.needBox();
    thing.setSize({200, 100});
    frames();
  }
  ExtendButton& button() {
    ExtendButton& made = thing.add<ExtendButton>();
    made.onLongPress.add([this] { ++steps; });
    made.click.add([this] { ++clicks; });
    made.onPressCancel.add([this] { ++cancels; });
    return made;
  }
  void touch(TouchPhase phase, Vec2 at = middle) {
    Input::touch(0, phase, at);
    frames();
  }
  void hold(float seconds) {
    touch(TouchPhase::Began);
    frames(seconds - step);
    touch(TouchPhase::Ended);
    frames(0.5f);
  }
};

TEST_F(UiTouch, AButtonGoesOnStepByStepWhileItIsHeld) {
  thing.add<Image>();
  thing.add<CustomButton>().onLongPress.add([this] { ++steps; });
  hold(0.1f);
  EXPECT_EQ(steps, 1);
  steps = 0;
  hold(0.78f);
  EXPECT_EQ(steps, 4);  // after 0.5, 0.6 and 0.7 seconds, and the tap
}

TEST_F(UiTouch, AHeldButtonIsNotClicked) {
  button();
  hold(0.3f);
  EXPECT_EQ(std::tuple(steps, clicks, cancels), std::tuple(0, 1, 1));
  hold(0.8f);
  EXPECT_GE(steps, 3);
  EXPECT_EQ(std::tuple(clicks, cancels), std::tuple(1, 2));

  touch(TouchPhase::Began);
  touch(TouchPhase::Moved, outside);
  touch(TouchPhase::Ended, outside);
  EXPECT_EQ(clicks, 1);
}

TEST_F(UiTouch, AButtonThatCannotBeHeldIsClickedOnce) {
  button().longPressLock = true;
  hold(0.8f);
  EXPECT_EQ(std::tuple(steps, clicks, cancels), std::tuple(0, 1, 0));
}

TEST_F(UiTouch, AnIconFollowsTheFingerAndReturns) {
  thing.add<Image>();
  thing.add<IconDrag>();
  const Vec3 rest = thing.worldPosition();
  touch(TouchPhase::Began);
  touch(TouchPhase::Moved, middle + Vec2{60, 0});
  touch(TouchPhase::Moved, middle + Vec2{80, 30});
  EXPECT_EQ(thing.worldPosition().xy(), canvas.get<Canvas>()->fromScreen(middle + Vec2{80, 30}));
  touch(TouchPhase::Ended, middle + Vec2{80, 30});
  EXPECT_EQ(thing.worldPosition().xy(), rest.xy());
}

TEST_F(UiTouch, APictureIsTouchedWithinItsPolygonOnly) {
  thing.add<CustomImage>();
  thing.add<PolygonCollider>().points = {{-100, -50}, {0, -50}, {-100, 50}};
  thing.add<Button>().click.add([this] { ++clicks; });
  hold(0.1f);
  EXPECT_EQ(clicks, 0);
  touch(TouchPhase::Began, middle - Vec2{80, 30});
  touch(TouchPhase::Ended, middle - Vec2{80, 30});
  EXPECT_EQ(clicks, 1);
}

TEST_F(UiTouch, DotsAppearOneByOne) {
  const Text& text = thing.add<Text>();
  thing.add<loadingwait>();
  frames(0.3f);
  EXPECT_EQ(text.text(), "场景加载中.");
  frames(2.5f);
  EXPECT_EQ(text.text(), "场景加载中......");
  frames(0.4f);
  EXPECT_EQ(text.text(), "场景加载中.");
}
