// Changes over time: what is seen in each frame, and which completions run.
#include <gmock/gmock.h>

#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/spriteRenderer.h"
#include "engine/tween.h"

using testing::ElementsAre;

class TweenWitness : public Component {
 public:
  float value = 0;
  std::vector<std::string> steps;

  Routine waits(Tween tween) {
    steps.push_back("waits");
    co_await tween;
    steps.push_back("goes on");
  }
  static void members(Class&);
};
MEMBERS(TweenWitness, Component, value)

struct TweenTest : testing::Test {
  SceneObject& object = Scene::root().addChild("icon");
  std::vector<std::string> calls;

  std::function<void()> call(const std::string& name) {
    return [this, name] { calls.push_back(name); };
  }
  static void frames(int count) {
    for (int i = 0; i < count; ++i) Loop::frame(0.1f);
  }
};

TEST_F(TweenTest, MovesFromWhereItStandsAndTellsWhenItIsThere) {
  const Tween tween = Tween::move(object, {100, 0}, 1).ease(Ease::Linear).then(call("there"));
  object.setPosition({50, 0});  // before its first step
  frames(5);
  EXPECT_NEAR(object.position().x, 75, 0.1f);
  EXPECT_TRUE(calls.empty());
  frames(5);
  EXPECT_EQ(object.position(), Vec3(100, 0));
  EXPECT_THAT(calls, ElementsAre("there"));
  EXPECT_TRUE(tween.over());
}

TEST_F(TweenTest, TakesItsTimeWithNowhereToGoAndCompletesOnAFrameAlsoWithoutTime) {
  Tween::move(object, {}, 0.5f).then(call("stayed"));
  Tween::move(object, {}, 0).then(call("at once"));
  EXPECT_TRUE(calls.empty());
  frames(4);
  EXPECT_THAT(calls, ElementsAre("at once"));
  frames(1);
  EXPECT_THAT(calls, ElementsAre("at once", "stayed"));
}

TEST_F(TweenTest, GoesOnWhileItsObjectIsHiddenAndEndsWithIt) {
  SceneObject& other = Scene::root().addChild("other");
  Tween::moveX(object, 10, 0.5f).then(call("hidden one"));
  Tween::moveX(other, 10, 0.5f).then(call("destroyed one"));
  object.setActive(false);
  other.destroy();
  frames(6);
  EXPECT_FLOAT_EQ(object.position().x, 10);
  EXPECT_THAT(calls, ElementsAre("hidden one"));
}

TEST_F(TweenTest, StoppedOnesStayWhereTheyAreAndNeverComplete) {
  auto& sprite = object.add<SpriteRenderer>();
  auto& witness = object.add<TweenWitness>();
  Tween::moveX(object, 10, 1).ease(Ease::Linear).then(call("moved")).ifStopped(call("stopped"));
  Tween::opacity(sprite, 0, 1).then(call("faded"));
  Sequence(witness).append(Tween::scale(object, 2, 1)).call(call("scaled"));
  Tween::value(witness, &TweenWitness::value, 1, 1).then(call("counted"));
  Tween::run(witness, 1, nullptr).by(sprite).then(call("owned"));
  frames(5);
  Tween::stop(object);  // with its looks, but not what its components count
  Tween::stopBy(sprite);
  frames(10);
  EXPECT_NEAR(object.position().x, 5, 0.1f);
  EXPECT_GT(sprite.color.a, 0.1f);
  EXPECT_FLOAT_EQ(witness.value, 1);
  EXPECT_THAT(calls, ElementsAre("stopped", "counted"));
}

TEST_F(TweenTest, RelativeOnesAddUpAndAxesAreIndependent) {
  object.setPosition({10, 10});
  Tween::move(object, {100, 0}, 0.5f).relative();
  Tween::move(object, {20, 0}, 0.3f).relative();
  Tween::moveY(object, 50, 0.5f);
  frames(5);
  EXPECT_NEAR(object.position().x, 130, 0.01f);
  EXPECT_NEAR(object.position().y, 50, 0.01f);
}

TEST_F(TweenTest, TurnsTheShortestWayAndFollowsItsCurveBeyondTheEnd) {
  object.turn(350);
  Tween::turn(object, 10, 1).ease(Ease::Linear);
  Tween::scale(object, 2, 1).ease(*Curve::parse("0 0  0.5 1.5  1 1"));
  frames(5);
  EXPECT_NEAR(object.rotation().z, 360, 0.1f);
  EXPECT_NEAR(object.scale().x, 2.5f, 0.01f);
  frames(5);
  EXPECT_FLOAT_EQ(object.rotation().z, 10);
  EXPECT_FLOAT_EQ(object.scale().x, 2);
}

TEST_F(TweenTest, ASequencePlaysItsPartsInTurn) {
  Sequence(object)
      .append(Tween::moveX(object, 10, 0.2f).then(call("right")))
      .join(Tween::moveY(object, 5, 0.1f).then(call("up")))
      .wait(0.2f)
      .call(call("call"))
      .append(Tween::moveX(object, 0, 0.2f))
      .delay(0.1f)
      .then(call("end"));
  frames(2);
  EXPECT_GT(object.position().x, 0);
  EXPECT_THAT(calls, ElementsAre("up"));
  frames(2);
  EXPECT_THAT(calls, ElementsAre("up", "right"));
  EXPECT_FLOAT_EQ(object.position().x, 10);
  frames(1);
  EXPECT_THAT(calls, ElementsAre("up", "right", "call"));
  frames(2);
  EXPECT_FLOAT_EQ(object.position().x, 0);
  EXPECT_THAT(calls, ElementsAre("up", "right", "call", "end"));
}

TEST_F(TweenTest, LoopsBeginAgainWhereTheyBeganAndYoyosComeBack) {
  SceneObject& swing = Scene::root().addChild("swing");
  Sequence(object)
      .append(Tween::moveX(object, 10, 0.2f).ease(Ease::Linear))
      .append(Tween::scale(object, 3, 0.2f))
      .call(call("round"))
      .loop(2);
  Tween::moveX(swing, 10, 0.2f).ease(Ease::Linear).yoyo();
  frames(3);
  EXPECT_NEAR(swing.position().x, 5, 0.01f);  // on its way back
  frames(2);
  EXPECT_NEAR(object.position().x, 5, 0.01f);
  EXPECT_FLOAT_EQ(object.scale().x, 1);
  EXPECT_THAT(calls, ElementsAre("round"));
  frames(10);
  EXPECT_FLOAT_EQ(object.scale().x, 3);
  EXPECT_THAT(calls, ElementsAre("round", "round"));
}

TEST_F(TweenTest, ACompletionMayStartStopAndDestroy) {
  SceneObject& other = Scene::root().addChild("other");
  Tween::moveX(object, 1, 0.1f).then([&] {
    Tween::moveX(object, 2, 0.1f).then(call("second"));
    Tween::stop(other);
    other.destroy();
    throw std::runtime_error("a failing completion");
  });
  Tween::moveX(other, 1, 0.1f).then(call("other"));
  Sequence loop(object);
  loop.append(Tween::run(object, 0.1f, nullptr)).call([&] { loop.stop(); }).call(call("after the stop"));
  frames(1);
  EXPECT_TRUE(calls.empty());
  frames(1);
  EXPECT_THAT(calls, ElementsAre("second"));
}

TEST_F(TweenTest, ARoutineWaitsForIt) {
  auto& witness = object.add<TweenWitness>();
  witness.waits(Tween::moveX(object, 1, 0.3f));
  frames(2);
  EXPECT_THAT(witness.steps, ElementsAre("waits"));
  frames(2);
  EXPECT_THAT(witness.steps, ElementsAre("waits", "goes on"));
}

TEST(CurveTest, ReadsSmoothAndGivenSlopes) {
  const Curve smooth = *Curve::parse("0 0  0.7 1.1  1 1");
  EXPECT_FLOAT_EQ(smooth(0), 0);
  EXPECT_FLOAT_EQ(smooth(0.7f), 1.1f);
  EXPECT_GT(smooth(0.8f), 1.1f);  // it passes the point without a corner
  EXPECT_FLOAT_EQ(smooth(2), 1);
  const Curve flat = *Curve::parse("0 0 0; 1 1 0");
  EXPECT_FLOAT_EQ(flat(0.5f), 0.5f);
  EXPECT_LT(flat(0.1f), 0.05f);
  EXPECT_FLOAT_EQ((*Curve::parse(flat.text()))(0.1f), flat(0.1f));
  for (const char* wrong : {"0 0 1", "0 0  1 x", "1 0  0 1", "0 0; 1"})
    EXPECT_FALSE(Curve::parse(wrong)) << wrong;
}
