// Newcomers are led by the hand: a finger that touches only what the guide points at comes to the end.
#include "task/Guide.h"

#include "core/tables/task.h"
#include "game/Guide.pb.h"
#include "server/guide.h"
#include "server/heroes.h"
#include "server/items.h"
#include "server/player.h"
#include "tests/support/town.h"

using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

class Newcomer : public InTown {
 protected:
  void SetUp() override {
    server.of<Newcomers>().guided = true;
    townName.clear();
    comeIn();
    ASSERT_TRUE(until([] { return bool(seen("跳过")); }, 60));
  }

  static std::string step() { return tableKey(Guide::instance->GuideId, Guide::instance->GuideStep); }

  static Vec2 onScreen(const Ref<SceneObject>& target) {
    const UBuilding* building = target->get<UBuilding>();
    if (!building) return target->inParents<Canvas>()->toScreen(target->worldRect().center());
    const float w = float(building->width), h = float(building->height);
    return CameraManager::instance->MainCamera->toScreen(building->object().worldPosition() +
                                                         Vec3{(w + h) / 2, h / 2});
  }
  // From the thing over everything that looks like its destination.
  void pull(const Ref<SceneObject>& thing, const Ref<SceneObject>& to) {
    std::vector<Vec2> way{onScreen(thing)};
    for (const Ref<SceneObject>& one : Scene::withTag(to->tag())) way.push_back(onScreen(one));
    Input::touch(0, TouchPhase::Began, way[0]);
    frames();
    for (size_t i = 1; i < way.size(); ++i)
      for (int part = 1; part <= 8; ++part) {
        Input::touch(0, TouchPhase::Moved, way[i - 1] + (way[i] - way[i - 1]) * (float(part) / 8));
        frames();
      }
    Input::touch(0, TouchPhase::Ended, way.back());
    frames();
  }
  // What a player does who can't read: closes what is celebrated, and touches what the guide points at.
  void obey() {
    using Mode = Guide::GUIDE_MODE;
    for (const char* celebration : {"太棒了", "收下"})
      if (!seen("overlay") && seen(celebration)) return click(celebration), frames(0.5f);
    const auto row = GuideJsonData::getItemData(step());
    const Ref<SceneObject> target = Guide::instance->TargetStart, end = Guide::instance->TargetEnd;
    if (!Guide::guiding || !row) return frames(0.2f);
    if (row->F_Class == Mode::MSG) return press(Screen::size() * Vec2{0.5f, 0.9f});
    if (!target) return frames(0.2f);
    row->F_Class == Mode::DRAG&& end ? pull(target, end) : press(onScreen(target));
  }
  template <class F>
  bool follow(F arrived) {
    std::string shown;
    for (int touches = 0; touches < 400; ++touches) {
      if (arrived()) return true;
      if (Guide::guiding && step() != std::exchange(shown, step())) {
        frames(0.8f);
        picture("guide_" + step());
      }
      obey();
    }
    ADD_FAILURE() << "the guide stands still at " << step();
    return false;
  }
  bool followTo(const std::string& wanted) {
    return follow([&] { return Guide::guiding && step() == wanted; });
  }
  static bool done(int group) { return !Guide::checkNeedGuide(group, 0); }

  // Out of the game, wherever the player is, and in again.
  void restart() {
    EventManager::backToLogin();
    ASSERT_TRUE(until([] { return bool(seen("进入小镇")); }));
    LoginSession::token = account.gameToken = "another";
    ASSERT_TRUE(Net::NetManager::instance->connect("127.0.0.1", server.game().port()));
    ASSERT_TRUE(until([] { return !covered(); }, 60));
  }
};

TEST_F(Newcomer, HearsTheStoryOfTheTown) {
  frames(4);
  for (int i = 1; i <= 4; ++i) {
    picture(str("story_", i));
    click("next");
    frames(i < 4 ? 6 : 3);
  }
  picture("story_end");
  EXPECT_FALSE(Guide::guiding);
  EXPECT_TRUE(followTo("400_1")) << "the town's name is the first thing";
}

TEST_F(Newcomer, IsLedToTheFirstHero) {
  click("跳过");
  ASSERT_TRUE(follow([] { return done(8); }));
  for (const int lesson : {400, 1, 4, 2}) EXPECT_TRUE(done(lesson)) << lesson;
  EXPECT_FALSE(player.name.empty());
  EXPECT_GE(player.of<Profile>().level, 5);
  EXPECT_GT(player.of<Bag>().count(3001), 0) << "eggs";
  EXPECT_THAT(log, Not(Contains(HasSubstr("the guide goes back"))));
}
