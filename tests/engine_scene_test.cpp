// The life of scene objects: who is called when, and what is left when something has gone.
#include <gmock/gmock.h>

#include "engine/hotfix.h"
#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/time.h"

using testing::ElementsAre;
using testing::IsEmpty;

static std::vector<std::string> calls;

class LifeWitness : public Component {
 public:
  Ref<SceneObject> partner;
  int count = 0;
  std::function<void()> inShown, inHidden, inFrame;

  void created() override { note("created"); }
  void shown() override { note("shown"), run(inShown); }
  void started() override { note("started"); }
  void frame(float) override { run(inFrame); }
  void hidden() override { note("hidden"), run(inHidden); }
  void destroyed() override { note("destroyed"); }
  void tick() { ++count; }
  int answer(int value) {
    HOTFIX_VALUE(this, value);
    return value;
  }
  Routine steps(int times) {
    for (int i = 0; i < times; ++i) {
      ++count;
      co_await nextFrame();
    }
  }
  Routine endsItself() {
    co_await until([this] { return object().setActive(false), true; });
    ++count;
  }
  static void members(Class&);

 private:
  void note(const std::string& call) { calls.push_back(call + " " + object().name); }
  static void run(const std::function<void()>& call) {
    if (call) call();
  }
};
MEMBERS(LifeWitness, Component, partner, count, tick, answer)

namespace {

class SceneTest : public testing::Test {
 protected:
  void SetUp() override { calls.clear(); }
  void TearDown() override { Scene::reset(); }

  static std::unique_ptr<SceneObject> family(bool active) {
    auto parent = SceneObject::make("parent");
    parent->setActive(active);
    parent->add<LifeWitness>();
    parent->addChild("child").add<LifeWitness>();
    SceneObject& off = parent->addChild("off");
    off.setActive(false);
    off.add<LifeWitness>();
    return parent;
  }
};

TEST_F(SceneTest, CreatesParentsFirstThenShowsThenStarts) {
  SceneObject& parent = Scene::root().adopt(family(true));
  EXPECT_THAT(calls, ElementsAre("created parent", "created child", "shown parent", "shown child"));
  calls.clear();
  Loop::frame(0.1f);
  EXPECT_THAT(calls, ElementsAre("started parent", "started child"));
  calls.clear();
  parent.find("off")->setActive(true);
  parent.setActive(false);
  parent.destroy();
  EXPECT_THAT(calls, ElementsAre("created off", "shown off", "hidden parent", "hidden child", "hidden off",
                                 "destroyed parent", "destroyed child", "destroyed off"));
}

TEST_F(SceneTest, MakesAHiddenWindowReadyWithoutShowingIt) {
  SceneObject& window = Scene::root().adopt(family(false));
  EXPECT_THAT(calls, ElementsAre("created parent", "created child"));
  calls.clear();
  window.destroy();
  EXPECT_THAT(calls, ElementsAre("destroyed parent", "destroyed child"));
}

TEST_F(SceneTest, RefsAreNoneTogetherAfterTheCallsAndNotBefore) {
  SceneObject& parent = Scene::root().adopt(family(true));
  Ref<SceneObject> child = parent.find("child");
  Ref<LifeWitness> witness = child->get<LifeWitness>();
  bool sawAll = false;
  witness->inHidden = [&] {
    sawAll = child && child->parent() == &parent && child->siblingIndex() == 0 && witness;
  };
  parent.destroy();
  EXPECT_TRUE(sawAll);
  EXPECT_FALSE(child);
  EXPECT_FALSE(witness);
  EXPECT_THROW(witness->tick(), MissingObject);
}

TEST_F(SceneTest, AFailingOrVanishingHandlerStopsNothingElse) {
  SceneObject& a = Scene::root().addChild("a");
  SceneObject& b = Scene::root().addChild("b");
  SceneObject& c = Scene::root().addChild("c");
  int frames = 0;
  a.add<LifeWitness>().inFrame = [&] { throw std::runtime_error("broken"); };
  b.add<LifeWitness>().inFrame = [&] { c.destroy(), b.destroy(); };
  c.add<LifeWitness>().inFrame = [&] { ADD_FAILURE() << "called after its end"; };
  Scene::root().addChild("d").add<LifeWitness>().inFrame = [&] { ++frames; };
  Loop::frame(0.1f);
  Loop::frame(0.1f);
  EXPECT_EQ(frames, 2);
}

TEST_F(SceneTest, WalksChildrenThatShrink) {
  SceneObject& list = Scene::root().addChild("list");
  for (int i = 0; i < 5; ++i)
    list.addChild("row").add<LifeWitness>().inHidden = [&] {
      if (list.childCount() > 1) list.child(list.childCount() - 1).destroy();
    };
  list.destroyChildren();
  EXPECT_EQ(list.childCount(), 0);
}

TEST_F(SceneTest, WhatGoesWhileItsParentIsHiddenEndsLikeAnythingElse) {
  SceneObject& parent = Scene::root().adopt(family(true));
  const Ref<SceneObject> child = parent.find("child");
  const Routine routine = child->get<LifeWitness>()->steps(10);
  calls.clear();
  parent.get<LifeWitness>()->inHidden = [&] { child->destroy(); };
  parent.setActive(false);
  EXPECT_THAT(calls, ElementsAre("hidden parent", "hidden child", "destroyed child"));
  EXPECT_FALSE(routine.running());
}

TEST_F(SceneTest, ACopyRefersToItselfAndKeepsWhatIsShown) {
  SceneObject& row = Scene::root().adopt(family(true));
  row.get<LifeWitness>()->partner = row.find("child");
  row.get<LifeWitness>()->count = 7;
  row.find("child")->get<LifeWitness>()->partner = Scene::root();
  SceneObject& twin = copy(row);
  EXPECT_EQ(twin.get<LifeWitness>()->partner, twin.find("child"));
  EXPECT_EQ(twin.get<LifeWitness>()->count, 7);
  EXPECT_EQ(twin.find("child")->get<LifeWitness>()->partner, &Scene::root());  // outside stays outside
}

TEST_F(SceneTest, DestroysTheOldSceneBeforeTheNewOneIsMade) {
  Scene::setMaker([](const std::string& name) {
    auto root = SceneObject::make(name);
    root->addChild(name + " object").add<LifeWitness>();
    return root;
  });
  Scene::load("first");
  Loop::frame(0.1f);
  Scene::keep(Scene::root().addChild("kept"));
  SceneLoad load = Scene::loadLater("second");
  load.allowActivation(false);
  Loop::frame(0.1f);
  Loop::frame(0.1f);
  EXPECT_FALSE(load.over());
  EXPECT_EQ(Scene::current(), "first");
  calls.clear();
  load.allowActivation(true);
  Loop::frame(0.1f);
  EXPECT_THAT(calls, ElementsAre("hidden first object", "destroyed first object", "created second object",
                                 "shown second object", "started second object"));
  EXPECT_TRUE(Scene::find("kept"));
}

TEST_F(SceneTest, RoutinesEndWithTheirObjectAndStartOnNoHiddenOne) {
  SceneObject& object = Scene::root().addChild("object");
  LifeWitness& witness = object.add<LifeWitness>();
  Routine routine = witness.steps(10);
  EXPECT_EQ(witness.count, 1);  // the first part runs inside the call
  Loop::frame(0.1f);
  EXPECT_EQ(witness.count, 2);
  object.setActive(false);
  EXPECT_FALSE(routine.running());
  EXPECT_FALSE(witness.steps(10).running());
  object.setActive(true);
  Loop::frame(0.1f);
  EXPECT_EQ(witness.count, 2);
  const Routine last = witness.endsItself();
  Loop::frame(0.1f);
  EXPECT_FALSE(last.running());
  EXPECT_EQ(witness.count, 2);
}

// A pool takes back what a window has borrowed, also when the window goes with its scene.
TEST_F(SceneTest, WhatMovesAwayWhileItsSceneEndsHasEndedToo) {
  SceneObject& window = Scene::root().addChild("window");
  SceneObject& borrowed = window.addChild("borrowed");
  window.add<LifeWitness>().inHidden = [&] {
    borrowed.setActive(false);
    borrowed.setParent(Scene::root().addChild("pool"));
  };
  const Routine routine = borrowed.add<LifeWitness>().steps(10);
  Scene::reset();
  EXPECT_FALSE(routine.running());
  EXPECT_THAT(calls, testing::IsSupersetOf({"hidden borrowed", "destroyed borrowed"}));
}

TEST_F(SceneTest, FindsWhoBearsATagNow) {
  const auto named = [](const std::string& tag) {
    std::vector<std::string> names;
    for (const Ref<SceneObject>& one : Scene::withTag(tag)) names.push_back(one->name);
    return names;
  };
  SceneObject& list = Scene::root().addChild("list");
  for (const char* name : {"first", "second", "third"}) list.addChild(name);
  for (int i : {2, 0, 1}) list.child(i).setTag("cell");
  EXPECT_THAT(named("cell"), ElementsAre("first", "second", "third"));  // as they stand in the tree
  list.child(0).toBack();
  list.child(2).toBack();
  EXPECT_THAT(named("cell"), ElementsAre("third", "first", "second"));

  list.child(0).setActive(false);
  list.child(1).destroy();
  list.child(1).setTag("other");
  EXPECT_THAT(named("cell"), IsEmpty());
  list.child(0).setActive(true);
  copy(list).name = "another";
  EXPECT_THAT(named("cell"), ElementsAre("third", "third"));
  EXPECT_THAT(named("other"), ElementsAre("second", "second"));
  const auto outside = copyOutside(list);  // such as a template
  EXPECT_THAT(named("cell"), ElementsAre("third", "third"));
}

TEST_F(SceneTest, FollowingAMissingPartThrows) {
  SceneObject& object = Scene::root().addChild("object");
  EXPECT_FALSE(object.get<LifeWitness>());
  EXPECT_THROW(object.get<LifeWitness>()->tick(), MissingObject);
  EXPECT_THROW(object.find("board/title")->setActive(true), MissingObject);
  EXPECT_EQ(object.inParents<LifeWitness>(), nullptr);
}

TEST_F(SceneTest, AnObjectMayBeDestroyedAfterATime) {
  Ref<SceneObject> coin = Scene::root().addChild("coin");
  coin->destroyAfter(0.3f);
  Loop::frame(0.2f);
  EXPECT_TRUE(coin);
  Loop::frame(0.2f);
  EXPECT_FALSE(coin);
}

TEST_F(SceneTest, DelayedCallsFireOnHiddenObjectsAndCanBeCancelledByMethod) {
  SceneObject& object = Scene::root().addChild("object");
  LifeWitness& witness = object.add<LifeWitness>();
  witness.later(0.3f, &LifeWitness::tick);
  object.setActive(false);
  for (int i = 0; i < 4; ++i) Loop::frame(0.1f);
  EXPECT_EQ(witness.count, 1);
  witness.every(0.1f, 0.1f, &LifeWitness::tick);
  Loop::frame(0.11f);
  Loop::frame(0.1f);
  witness.cancel(&LifeWitness::tick);
  Loop::frame(0.5f);
  EXPECT_EQ(witness.count, 3);
}

TEST_F(SceneTest, KeepsWorldOrLocalPlaceWhenItChangesItsParent) {
  SceneObject& far = Scene::root().addChild("far");
  far.setPosition({10, 5});
  far.setScale(2);
  SceneObject& thing = Scene::root().addChild("thing");
  thing.setPosition({3, 1});
  thing.setParent(far, Keep::World);
  EXPECT_NEAR(thing.worldPosition().x, 3, 1e-4);
  EXPECT_NEAR(thing.position().x, -3.5, 1e-4);
  thing.setParent(Scene::root(), Keep::Local);
  EXPECT_NEAR(thing.worldPosition().x, -3.5, 1e-4);
}

TEST_F(SceneTest, StretchesBoxesWithTheirParent) {
  SceneObject& board = Scene::root().addChild("board");
  board.setSize({400, 200});
  SceneObject& bar = board.addChild("bar");
  bar.setAnchors({0, 0}, {1, 0});
  bar.setSize({380, 20});
  bar.setAnchored({0, 15});
  board.setSize({600, 300});
  EXPECT_EQ(bar.size(), (Vec2{580, 20}));
  EXPECT_EQ(bar.position().xy(), (Vec2{0, -135}));
}

TEST_F(SceneTest, AScriptTakesTheMethodsPlaceAndMayCallIt) {
  LifeWitness& witness = Scene::root().addChild("object").add<LifeWitness>();
  const char* answer = "LifeWitness.answer";
  ASSERT_TRUE(Hotfix::fill(answer, [&](const Values& given) -> Values {
    return {toValue(witness.answer(given[1].as<int>()) * 2)};
  }));
  EXPECT_EQ(witness.answer(4), 8);
  Hotfix::fill(answer, [](const Values&) -> Values { throw std::runtime_error("broken script"); });
  EXPECT_THROW(witness.answer(4), std::runtime_error);
  Hotfix::fill(answer, nullptr);
  EXPECT_EQ(witness.answer(4), 4);
}

}  // namespace
