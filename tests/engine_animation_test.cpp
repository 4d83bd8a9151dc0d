// Clips that designers have drawn up: what they move and what they tell.
#include <gmock/gmock.h>

#include "engine/animation.h"
#include "engine/assets.h"
#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/spriteRenderer.h"

using testing::ElementsAre;

class ClipWitness : public Component {
 public:
  std::vector<std::string> calls;
  void upEnd() { calls.push_back("upEnd"); }
  void next() { object().child(0).get<Animator>()->play("idle"); }
  static void members(Class&);
};
MEMBERS(ClipWitness, Component, upEnd, next)

struct AnimationTest : testing::Test {
  SceneObject& house = Scene::root().addChild("house");
  SceneObject& picture = house.addChild("picture");
  SceneObject& flag = picture.addChild("flag");
  ClipWitness& witness = house.add<ClipWitness>();
  SpriteRenderer& sprite = flag.add<SpriteRenderer>();
  Animator& animator = picture.add<Animator>();

  void SetUp() override {
    Assets::provide<std::string>("house.clips", std::make_shared<std::string>(R"(
      <clips>
        <clip name="up">
          <part at="0 0 0  1 0 10" even="true"/>
          <part path="flag" opacity="0 1  1 0" even="true" active="0 true  0.5 false"/>
          <event at="0.5" call="upEnd"/>
        </clip>
        <clip name="idle" loop="true" when="state"><part turn="0 0  1 90" even="true"/><event call="upEnd"/></clip>
        <clip name="jump" when="state 2" length="0.5"><event at="0.2" call="next"/></clip>
        <clip name="lost"><part path="nowhere" at="0 1 1"/><event call="nobody"/></clip>
      </clips>)"));
    animator.clips = Assets::load<Clips>("house.clips");
    ASSERT_TRUE(animator.clips);
    animator.completed.add([this](std::string name) { witness.calls.push_back(name); });
  }
  static void frames(int count) {
    for (int i = 0; i < count; ++i) Loop::frame(0.25f);
  }
};

TEST_F(AnimationTest, MovesWhatItNamesAndTellsWhenItIsOver) {
  animator.play("up");
  animator.speed = 0.5f;
  frames(2);
  EXPECT_FLOAT_EQ(animator.time(), 0.25f);
  EXPECT_EQ(picture.position(), Vec3(0, 2.5f));
  EXPECT_FLOAT_EQ(sprite.color.a, 0.75f);
  EXPECT_TRUE(flag.active());
  EXPECT_THAT(witness.calls, ElementsAre());
  animator.speed = 1;
  frames(4);
  EXPECT_EQ(picture.position(), Vec3(0, 10));
  EXPECT_FALSE(flag.active());
  EXPECT_THAT(witness.calls, ElementsAre("upEnd", "up"));
  EXPECT_EQ(animator.playing(), "");
}

TEST_F(AnimationTest, LoopsTellEachRoundAndBeginAnywhere) {
  animator.play("idle", 0.5f);
  EXPECT_FLOAT_EQ(picture.rotation().z, 45);
  frames(3);
  EXPECT_FLOAT_EQ(picture.rotation().z, 22.5f);
  EXPECT_THAT(witness.calls, ElementsAre("idle", "upEnd"));
}

TEST_F(AnimationTest, ParametersChooseClipsAndEventsMayPlayOthers) {
  animator.set("state", 1);
  EXPECT_EQ(animator.playing(), "idle");
  frames(1);
  animator.set("state", 1);
  EXPECT_FLOAT_EQ(animator.time(), 0.25f);  // goes on
  animator.trigger("state");
  EXPECT_FLOAT_EQ(animator.time(), 0);
  animator.set("state", 2);
  EXPECT_EQ(animator.playing(), "jump");
  frames(1);
  EXPECT_EQ(animator.playing(), "idle");
}

TEST_F(AnimationTest, WhatIsMissingHurtsNothing) {
  animator.play("unknown");
  animator.play("lost");
  frames(2);
  animator.play("up");
  flag.destroy();
  frames(5);
  EXPECT_EQ(picture.position(), Vec3(0, 10));
}

TEST_F(AnimationTest, NamesTheLineOfAMistake) {
  std::vector<std::string> errors;
  const auto subscription = Log::subscribe(Log::On::WritingThread, [&](const LogEntry& entry) {
    if (entry.type == LogType::Error) errors.push_back(entry.text);
  });
  for (const char* wrong :
       {"<clips>\n<clip nam='x'/></clips>", "<clips>\n<clip><part turn='1 0  0 0'/></clip></clips>"}) {
    Assets::provide<std::string>("wrong.clips", std::make_shared<std::string>(wrong));
    EXPECT_FALSE(Assets::load<Clips>("wrong.clips"));
    Assets::release("wrong.clips");
  }
  EXPECT_THAT(errors, testing::Each(testing::HasSubstr("wrong.clips:2")));
}
