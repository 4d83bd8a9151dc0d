// Newcomers are led by the hand: a finger that touches only what the guide points at comes to the end.
#include "task/Guide.h"

#include <set>

#include "building/UBuildingWindow.h"
#include "core/PlayerPrefsOverride.h"
#include "core/tables/item.h"
#include "core/tables/production.h"
#include "core/tables/task.h"
#include "engine/group.h"
#include "game/Exchange.pb.h"
#include "game/Guide.pb.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "logistics/TrainBody.h"
#include "map/LoadingData.h"
#include "net/ClientSocket.h"
#include "production/PlantManager.h"
#include "server/guide.h"
#include "server/heroes.h"
#include "server/items.h"
#include "server/market.h"
#include "server/player.h"
#include "server/tables.h"
#include "social/TalkManager.h"
#include "task/EventPenetrate.h"
#include "tests/support/town.h"
#include "ui/WindowManager.h"

using testing::Contains;
using testing::ElementsAre;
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
  // The step that ends with an act, or one that comes so much later in its lesson.
  static std::string stepOf(const std::string& act, int later = 0) {
    for (const auto& [key, row] : GuideJsonData::dataDic)
      if (row->F_Act == act) return tableKey(row->F_Guide_Group, row->F_Step + later);
    ADD_FAILURE() << "no step ends with " << act;
    return "";
  }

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
  static bool isCovered(const Ref<SceneObject>& target) {
    if (!target->box() || !target->activeInScene()) return false;
    const auto hits = Input::interfaceUnder(onScreen(target));
    return !hits.empty() && !hits.front()->isInside(*target);
  }
  // She tells something, and may also have stepped aside.
  static bool isTaught() { return Guide::guiding || seen("overlay"); }
  // What a player does who can't read: closes what is celebrated, and touches what the guide points at.
  void obey() {
    using Mode = Guide::GUIDE_MODE;
    for (const char* celebration : {"太棒了", "收下"})
      if (!seen("overlay") && seen(celebration)) {
        if (seen(str("您已升级到", Tarn::UserData::level, "级"))) celebrated.push_back(Tarn::UserData::level);
        return click(celebration), frames(0.5f);
      }
    const auto row = GuideJsonData::getItemData(step());
    const Ref<SceneObject> target = Guide::instance->TargetStart, end = Guide::instance->TargetEnd;
    if (!row || !isTaught()) return frames(0.2f);
    if (row->F_Class == Mode::MSG) return press(Screen::size() * Vec2{0.5f, 0.9f});
    if (!target) return frames(0.2f);
    if (const Ref<SceneObject> cross = seen("close");
        row->F_Class == Mode::WAIT && cross && isCovered(target))
      return click(cross);
    row->F_Class == Mode::DRAG&& end ? pull(target, end) : press(onScreen(target));
  }
  template <class F>
  bool follow(F arrived) {
    std::string shown;
    for (int touches = 0; touches < 1000; ++touches) {
      if (arrived()) return true;
      if (Guide::guiding && step() != std::exchange(shown, step())) {
        frames(0.8f);
        if (!meets)
          picture("guide_" + step());
        else if (met.insert(step()).second)
          meets();
      }
      obey();
    }
    picture("guide_stands_still");
    ADD_FAILURE() << "the guide stands still at " << step();
    return false;
  }
  bool followTo(const std::string& wanted) {
    return follow([&] { return Guide::guiding && step() == wanted; });
  }
  static bool done(int group) {
    const auto next = Guide::guidelist.find(group);
    return next != Guide::guidelist.end() && next->second > Tarn::CommonVariable::g_guide_maxstep.at(group);
  }

  // All lessons, in the order in which players come to them.
  void learnEverything() {
    ASSERT_TRUE(follow([] { return done(3); }));
    for (const int lesson : {400, 1, 4, 2, 8}) EXPECT_TRUE(done(lesson)) << lesson;

    const auto alone = [] {
      MainButtonUi::_instance->CloseAllWnd();
      return MainButtonUi::_instance;
    };
    command("item 2 5000");
    for (const int material : {5002, 5003}) command(str("item ", material, " 6"));
    for (const auto& [level, lesson] : {std::pair{7, 800}, {8, 7}, {8, 80}, {10, 100}, {15, 15}}) {
      ASSERT_TRUE(follow([&, level = level, lesson = lesson] {
        if (isTaught() || seen("太棒了") || seen("收下")) return done(lesson);
        alone();
        if (Tarn::UserData::level < level) command("exp 100");
        until([] { return Guide::guiding || seen("太棒了") || seen("收下"); }, 12);
        return done(lesson);
      }));
    }
    const std::pair<int, std::function<void()>> windows[] = {{16, [&] { alone()->OpenMarket(nullptr); }},
                                                             {5, [&] { alone()->OpenRecomTask(); }},
                                                             {6, [&] { alone()->openTask({}); }}};
    for (const auto& [lesson, open] : windows)
      ASSERT_TRUE(follow([&, lesson = lesson, open = open] {
        if (isTaught() || done(lesson)) return done(lesson);
        frames(1);
        open();
        until([] { return Guide::guiding; }, 5);
        return false;
      }));
  }

  std::vector<int> celebrated;  // levels
  std::function<void()> meets;  // is done at each step, when it comes for the first time
  std::set<std::string> met;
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

TEST_F(Newcomer, IsLedThroughAllLessons) {
  server.setDelay(0.4);  // for each answer, one after the other
  click("跳过");
  learnEverything();
  EXPECT_FALSE(player.name.empty());
  EXPECT_GT(player.of<Bag>().count(3001), 0) << "eggs";
  EXPECT_THAT(celebrated, ElementsAre(2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15)) << "each once";
  EXPECT_THAT(log, Not(Contains(HasSubstr("the guide steps aside"))));
}

// At each step the player does something else first: he presses too long, pulls at the map, hits what lies
// beside, leaves the window. And then he lets some time pass.
TEST_F(Newcomer, LosesNoLessonByDoingSomethingElse) {
  click("跳过");
  meets = [this] {
    const auto points = [] { return bool(Guide::instance->TargetStart); };
    const auto row = GuideJsonData::getItemData(step());
    if (!row->F_Start_Ui_Button.empty()) EXPECT_TRUE(until(points, 3)) << "at nothing: " << step();
    if (const Ref<SceneObject> target = Guide::instance->TargetStart) {
      const Vec2 at = onScreen(target);
      Input::touch(0, TouchPhase::Began, at);
      frames(0.4f);
      Input::touch(0, TouchPhase::Ended, at);
      frames(0.2f);
    }
    drag(Screen::size() * Vec2{0.5f, 0.6f}, {90, 40});
    press(Screen::size() * Vec2{0.93f, 0.3f});
    if (const Ref<SceneObject> cross = seen("close"); cross && !isCovered(cross)) press(onScreen(cross));
    frames(10);
  };
  learnEverything();
}

// A friend has sown and built long ago what she asks for, and it is the player who has to learn it.
TEST_F(Newcomer, IsTaughtOnlyAtHome) {
  const auto travel = [this] {
    ASSERT_TRUE(until([] { return covered(); }, 3));
    ASSERT_TRUE(until([] { return !covered(); }, 60));
  };
  PlayerPrefsOverride::SetInt("ShowHelpFriend", 1);
  click("跳过");
  for (const char* act : {"Sowed", "BuildMenuOpened"}) {
    const std::string lesson = stepOf(act);
    ASSERT_TRUE(followTo(lesson));
    LoadingData::askForTown(9003);
    travel();
    command("exp 1000");
    for (int i = 0; i < 15; ++i) {
      for (const char* celebration : {"太棒了", "收下"})
        if (seen(celebration)) click(celebration);
      frames(1);
      ASSERT_FALSE(isTaught()) << step();
    }
    click("btnHome");
    travel();
    EXPECT_EQ(step(), lesson);
    EXPECT_TRUE(until(isTaught, 15));
  }
  EXPECT_THAT(log, Not(Contains(HasSubstr("the object isn't there"))));
}

// The game ends, or the line breaks, at each step: before the player has done it, and when the server has
// done it, but nobody has heard of that.
struct Interruption {
  const char* name;
  bool acts, heard, ends;  // the player; the server, if he does; and the game
};
void PrintTo(const Interruption& one, std::ostream* out) {
  *out << one.name;
}
class Interrupted : public Newcomer, public testing::WithParamInterface<Interruption> {
 protected:
  void interrupt() {
    const auto [name, acts, heard, ends] = GetParam();
    server.game().silent = !heard;
    server.setDelay(1);
    if (acts) obey();
    frames(0.3f);
    if (ends)
      EventManager::backToLogin();
    else
      server.game().drop();
    frames(0.1f);
    server.setDelay(0);
    server.game().silent = false;
    if (ends) comeBack(account);
  }
};
INSTANTIATE_TEST_SUITE_P(Lessons, Interrupted,
                         testing::Values(Interruption{"Ended", false, true, true},
                                         Interruption{"EndedUnderTheAnswer", true, true, true},
                                         Interruption{"RequestLost", true, false, false},
                                         Interruption{"AnswerLost", true, true, false}),
                         [](const auto& tested) { return std::string(tested.param.name); });

TEST_P(Interrupted, GoesOnWithEachLesson) {
  click("跳过");
  meets = [this] { interrupt(); };
  learnEverything();
  const auto built = [&](int type) {
    return std::ranges::count_if(player.of<Standing>().buildings,
                                 [&](const auto& one) { return one.second.type == type; });
  };
  EXPECT_EQ(built(BuildingType::siliaochang), 1);
  EXPECT_EQ(built(BuildingType::danjichang), 1);
  EXPECT_EQ(player.of<Roster>().all.size(), 1);
  Reply unheard(server);
  EXPECT_EQ(serveCustomers(player, unheard).size(), 2) << "counters";
}

TEST_F(Newcomer, IsLedOnASlowLine) {
  server.setDelay(2);
  click("跳过");
  EXPECT_TRUE(follow([] { return done(1); }));
  for (const char* fault : {"the guide steps aside", "生产队列已满"})
    EXPECT_THAT(log, Not(Contains(HasSubstr(fault))));
}

// Taps on and on where the guide points, whatever comes and moves meanwhile.
class Impatient : public Newcomer, public testing::WithParamInterface<float> {};
INSTANTIATE_TEST_SUITE_P(Lessons, Impatient, testing::Values(0.2f, 0.3f, 0.4f, 0.45f),
                         [](const auto& tested) { return str("Every", int(tested.param * 1000), "ms"); });

TEST_P(Impatient, LearnsTheFirstLesson) {
  using Mode = Guide::GUIDE_MODE;
  click("跳过");
  ASSERT_TRUE(followTo("1_1"));
  const auto taps = [this] {
    const auto row = GuideJsonData::getItemData(step());
    const Ref<SceneObject> target = Guide::instance->TargetStart;
    const bool celebrates = !seen("overlay") && (seen("太棒了") || seen("收下"));
    if (celebrates || !Guide::guiding || !row || (row->F_Class == Mode::DRAG && target)) return obey();
    const bool reads = row->F_Class == Mode::MSG || !target;
    tapOn(reads ? Screen::size() * Vec2{0.5f, 0.9f} : onScreen(target), 1, GetParam());
  };
  for (int touches = 0; touches < 400 && !done(1); ++touches) taps();
  EXPECT_TRUE(done(1)) << "stands still at " << step();
  EXPECT_THAT(log, Not(Contains(HasSubstr("the guide steps aside"))));
}

// In the middle of a text, of a building site, of a lesson in a window, and with a hero whom nobody has met.
TEST_F(Newcomer, GoesOnWhereItWas) {
  click("跳过");
  for (const std::string& left : {stepOf("Named"), stepOf("Sowed", 1), stepOf("Completed=105"),
                                  stepOf("Ready=202"), stepOf("TookCards")}) {
    ASSERT_TRUE(followTo(left));
    EventManager::backToLogin();
    comeBack(account);
    EXPECT_FALSE(seen("跳过")) << "the story is told once";
  }
  EXPECT_TRUE(follow([] { return done(8); }));
}

// What a lesson's last step pays brings the level that opens the next one.
TEST_F(Newcomer, IsPaidForWhatABrokenLineLost) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("Named", 1)));
  frames(1);
  server.game().drop();
  ASSERT_TRUE(until([] { return !Net::Connection::socket()->isConnected(); }));
  obey();
  EXPECT_TRUE(done(400));
  EXPECT_TRUE(followTo("1_1"));
}

// He goes on while the line comes back, and what he did last is told first.
TEST_F(Newcomer, IsPaidOnceForEachStepInWhateverOrderTheyAreTold) {
  constexpr int lesson = 2, feed = 2002;
  click("跳过");
  command("level 4");
  for (const int step : {5, 1, 5}) {
    Guide::finishStep(lesson, step);
    frames(0.5f);
    EXPECT_EQ(player.of<Bag>().count(feed), 3) << "after " << step;
  }
}

// The server has done it, but nobody has heard of the new level.
TEST_F(Newcomer, GoesOnWhenTheNewsOfALevelAreLost) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("Named", 1)));
  frames(1);
  server.setDelay(1);
  obey();
  frames(0.5f);
  server.game().drop();
  server.setDelay(0);
  EXPECT_TRUE(followTo("1_1"));
}

// The player does what he is told, and the line breaks under the answer.
TEST_F(Newcomer, GoesOnWithTheLessonAfterABrokenLine) {
  click("跳过");
  for (const char* act : {"Harvested", "Collected=105"}) {
    ASSERT_TRUE(followTo(stepOf(act)));
    frames(1);
    server.game().silent = true;
    obey();
    frames(1);
    server.game().drop();
    server.game().silent = false;
    frames(15);
  }
  EXPECT_TRUE(follow([] { return done(1); }));
}

// The server has never heard of it, and the panel in which he did it has closed by then.
TEST_F(Newcomer, IsLedBackToWhatTheServerHasNotHeard) {
  click("跳过");
  for (const std::string& left : {stepOf("Started=105"), stepOf("Sold")}) {
    ASSERT_TRUE(followTo(left));
    frames(2);
    server.game().silent = true;
    obey();
    frames(0.3f);
    server.game().drop();
    frames(0.1f);
    server.game().silent = false;
    EXPECT_TRUE(follow([&] { return done(left[0] - '0'); })) << left;
  }
  EXPECT_THAT(log, Not(Contains(HasSubstr("the guide steps aside"))));
}

// He begins with another field than the one that the arrow points at, and then goes on as the hand shows it.
TEST_F(Newcomer, SowsAndReapsEverythingByFollowingTheHand) {
  click("跳过");
  for (const auto& [choice, act] : {std::pair{"ChoseField", "Sowed"}, {"ChoseCrops", "Harvested"}}) {
    const std::string lesson = stepOf(act);
    ASSERT_TRUE(followTo(stepOf(choice)));
    ASSERT_TRUE(until([] { return bool(Guide::instance->TargetStart); }, 3));
    frames(1);  // the camera arrives
    const auto land = Scene::withTag(Guide::instance->TargetStart->tag());
    press(onScreen(land[Guide::instance->TargetStart == land[0] ? 1 : 0]));
    ASSERT_TRUE(until([&] { return step() == lesson; }, 2)) << choice;
    for (int fields = 0; fields < 20 && step() == lesson; ++fields, frames(1)) {
      if (!Guide::instance->TargetStart) continue;  // it has gone with the last of them
      const Vec2 thing = onScreen(Guide::instance->TargetStart);
      const SceneObject& hand = *Guide::instance->object().findDeep("hand")->parent();
      Vec2 way;
      for (int parts = 0; parts < 32; ++parts, frames(0.1f))
        if (const Vec2 now = hand.inParents<Canvas>()->toScreen(hand.worldPosition().xy()) - thing;
            now.length() > way.length())
          way = now;
      drag(thing, way);
    }
    EXPECT_NE(step(), lesson);
  }
}

// The seeds come up over the lower part of the screen, and the finger has to begin with that field.
TEST_F(Newcomer, ReachesAlsoAFieldThatLiesLow) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("ChoseField")));
  ASSERT_TRUE(until([] { return bool(Guide::instance->TargetStart); }, 3));
  frames(1);  // the camera arrives
  const Ref<SceneObject> low = Scene::withTag(Guide::instance->TargetStart->tag()).back();
  const Camera& camera = *CameraManager::instance->MainCamera;
  const Vec2 place = Screen::size() * Vec2{0.6f, 0.15f};
  low->setPosition(low->position() + Vec3{camera.toWorld(place).xy() - camera.toWorld(onScreen(low)).xy()});
  press(place);
  ASSERT_TRUE(until([] { return step() == stepOf("Sowed"); }, 2));
  frames(1);
  picture("lowField");
  for (const Ref<SceneObject>& over : Input::interfaceUnder(onScreen(low)))
    EXPECT_FALSE(over->isInside(PlantManager::_instance->object())) << over->name;
}

TEST_F(Newcomer, MayPullTheFeedStraightToTheMachine) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("Started=105")));
  frames(1);
  const Vec2 feed = onScreen(Guide::instance->TargetStart), machine = onScreen(seen("拖入产品"));
  drag(feed, machine - feed);
  EXPECT_TRUE(until([] { return step() == stepOf("Started=105", 1); }, 3));
}

// What a step points at may go: the lesson leads there again. When that doesn't help the player is free, and
// the lesson stays for another time.
TEST_F(Newcomer, IsHeldUpByNothing) {
  click("跳过");
  const std::string choice = stepOf("Placed=105", -1), menu = stepOf("BuildMenuOpened");
  for (const int level : {3, 4}) {
    ASSERT_TRUE(followTo(choice));
    command(str("level ", level));  // its celebration closes the menu
    while (seen("太棒了") || seen("收下")) obey();
    EXPECT_TRUE(until([&] { return step() == menu || !Guide::guiding; }, 12));
  }
  EXPECT_FALSE(Guide::guiding);
  press(onScreen(Scene::withTag("GUIDE_main_1_btn_inventory").at(0)));
  EXPECT_TRUE(until([] { return bool(MainButtonUi::opened<BaseWindow>(WindowType::Inventory)); }, 3));
}

// He may put a building where there is no room for it.
TEST_F(Newcomer, IsPointedAtNoButtonThatIsGrey) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("Placed=105")));
  const auto arrow = [] { return bool(seen("arrownode")); };
  ASSERT_TRUE(until(arrow, 3));
  const Vec2 free = Screen::size() * Vec2{0.6f, 0.3f};
  press(onScreen(UBuildingManager::buildingforTypeDic.at(BuildingType::nongmaoshichang)->object()));
  frames(0.5f);
  picture("guide_no_room");
  EXPECT_FALSE(arrow());
  press(free);
  frames(0.5f);
  EXPECT_TRUE(arrow());
}

// What a lesson has opened doesn't open again by itself as long as the player does something else.
TEST_F(Newcomer, MayLeaveTheWindowsOfALesson) {
  std::set<std::string> left;
  click("跳过");
  meets = [&] {
    const auto row = GuideJsonData::getItemData(step());
    const bool closes = row->F_Act.starts_with("Closed");
    if (row->F_Class != Guide::GUIDE_MODE::WAIT || row->F_Window.empty() || row->F_Stay || closes) return;
    while (seen("太棒了") || seen("收下")) obey();
    const auto opened = [window = std::stoi(row->F_Window)] {
      return MainButtonUi::opened<BaseWindow>(window);
    };
    ASSERT_TRUE(opened()) << step();
    opened()->close();
    pass(1);
    left.insert(row->F_Act);
    const std::string here = step();
    EXPECT_FALSE(until([&] { return opened() && step() == here; }, 8)) << "opened again at " << here;
  };
  learnEverything();
  EXPECT_THAT(left, testing::IsSupersetOf({"Ready=105", "Collected=202", "Repaired=2201", "TrainArrived"}));
}

// Whoever leaves a lesson again and again has his peace until the next login.
TEST_F(Newcomer, IsOfferedALessonThreeTimesMore) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("Collected=202")));
  int times = 0;
  for (; times < 9 && until([] { return Guide::guiding; }, 30); ++times) {
    frames(1);
    click("close");
    EXPECT_TRUE(until([] { return !Guide::guiding; }, 3));
  }
  EXPECT_EQ(times, 4);
  EventManager::backToLogin();
  comeBack(account);
  EXPECT_TRUE(follow([] { return done(2); }));
}

// Nor does a lesson come back between two looks at the map.
TEST_F(Newcomer, IsOfferedALessonWhenHeRests) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("Collected=202")));
  frames(1);
  click("close");
  ASSERT_TRUE(until([] { return !Guide::guiding; }, 3));
  for (int turn = 0; turn < 4; ++turn) {
    moveMap(turn);
    EXPECT_FALSE(until([] { return Guide::guiding; }, 5));
  }
  EXPECT_TRUE(until([] { return Guide::guiding; }, 5)) << "ten seconds after his last touch";
}

// He has sown by himself, and moves the map when it is ripe.
TEST_F(Newcomer, IsNotCalledAwayByRipeCrops) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("Sowed")));
  for (int i = 0; i < 3; ++i, frames(1)) drag(onScreen(Guide::instance->TargetStart), {35, 25});
  ASSERT_TRUE(until([] { return !Guide::guiding; }, 10));
  server.setDelay(0);  // on a slow line his own pauses would be long enough
  pull(Guide::instance->TargetStart, Guide::instance->TargetEnd);
  MainButtonUi::_instance->closePlant();
  for (int turn = 0; turn < 20; ++turn) {
    moveMap(turn);
    EXPECT_FALSE(Guide::guiding);
  }
  EXPECT_TRUE(until([] { return Guide::guiding; }, 3));
}

// She points at what he can do while he waits, and he doesn't wait for her.
TEST_F(Newcomer, IsFollowedAtOnceWhenHePaysForTime) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("Completed=105")));
  frames(1);
  Guide::refused();
  ASSERT_FALSE(Guide::guiding);
  command("item 1 50");
  click(Guide::instance->TargetStart);
  EXPECT_TRUE(until([] { return Guide::guiding; }, 0.5f));
}

// What he tried in vain then says nothing of how he does now.
TEST_F(Newcomer, HasTimeForALessonThatComesBack) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("Sowed")));
  for (int i = 0; i < 3; ++i, frames(1)) drag(onScreen(Guide::instance->TargetStart), {35, 25});
  ASSERT_TRUE(until([] { return !Guide::guiding; }, 10));
  MainButtonUi::_instance->closePlant();
  ASSERT_TRUE(until([] { return Guide::guiding; }, 15));
  frames(3);
  EXPECT_TRUE(Guide::guiding) << step();
}

// The server says no: the player knows it at once, and is free.
TEST_F(Newcomer, IsFreeWhenTheServerRefuses) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("Ready=105")));
  player.of<Bag>().items[Bag::Jewel] = {0};
  obey();
  EXPECT_TRUE(until([] { return !Guide::guiding; }, 1));
  command("item 1 10");
  EXPECT_TRUE(follow([] { return done(1); }));
}

// Nor does the next login take for built what the server has refused.
TEST_F(Newcomer, LearnsToBuildAlthoughTheServerHasRefusedAtFirst) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("Placed=105")));
  frames(1);
  const auto items = std::exchange(player.of<Bag>().items, {});
  obey();
  EXPECT_TRUE(until([] { return !Guide::guiding; }, 1));
  player.of<Bag>().items = items;
  EventManager::backToLogin();
  comeBack(account);
  EXPECT_TRUE(follow([] { return done(1); }));
}

// Who can't pay for the building of the lesson looks for another one.
TEST_F(Newcomer, MayScrollTheBuildMenuOnceHeIsFree) {
  click("跳过");
  ASSERT_TRUE(followTo(stepOf("Placed=105", -1)));
  command("item 2 -100000");
  const Ref<SceneObject> cell = Guide::instance->TargetStart;
  const auto pulled = [&] {
    const float before = onScreen(cell).x;
    drag(onScreen(cell), {-300, 0});
    return before - onScreen(cell).x;
  };
  EXPECT_NEAR(pulled(), 0, 1);
  obey();
  ASSERT_TRUE(until([] { return !Guide::guiding; }, 15));
  EXPECT_GT(pulled(), 100);
}

constexpr int parts = 8;

// The lessons of the table in some parts, so that several run at once.
class BrokenOff : public Newcomer, public testing::WithParamInterface<int> {
 protected:
  // The game is ended, and begun again with so much of everything in store.
  void comeAgain(double each) {
    EventManager::backToLogin();
    Settings::setInt("agreementVersion", 1);
    server.of<Route>().notices.clear();
    until([] { return bool(seen("进入小镇")); }, 600);  // its content is downloaded, whatever the clock says
    {
      std::lock_guard hold(server.lock());
      Bag& bag = player.of<Bag>();
      bag.capacity = 100'000;
      bag.items.clear();
      for (const auto& [id, item] : ItemJsonData::dataDic)
        if (each > 0 && id != Bag::Experience) bag.items[id].num = id == Bag::Coin ? 10'000 : each;
    }
    comeBack(account);
    until([] { return Guide::guiding; }, 2);
  }
  // Some lessons begin with their window.
  void begin(int lesson) {
    using GUIDE_ENTRY = Tarn::CommonVariable::GUIDE_ENTRY;
    MainButtonUi& main = *MainButtonUi::_instance;
    main.CloseAllWnd();
    frames(0.5f);
    if (lesson == GUIDE_ENTRY::RecommendTASK_GUIDE)
      main.OpenRecomTask();
    else if (lesson == GUIDE_ENTRY::DAILYTASK_GUIDE)
      main.openTask({});
    else
      main.invokeTriggerGuide(lesson);
    until([] { return Guide::guiding; }, 3);
  }
  // Obeys until the lesson is over, has let the player go, or comes to what he has never done.
  bool obeyTo(int lesson) {
    const auto arrived = [&] {
      const auto row = GuideJsonData::getItemData(step());
      return !Guide::guiding || done(lesson) || (row && !row->F_Act.empty() && !tried.contains(step()));
    };
    for (int touches = 0; touches < 200 && !arrived(); ++touches) obey();
    return arrived();
  }

  std::set<std::string> tried;
};
INSTANTIATE_TEST_SUITE_P(Lessons, BrokenOff, testing::Range(0, parts));

// The game ends at each step, and a day later the store is empty: orders, train and shop are others by then.
TEST_P(BrokenOff, HoldsNobodyUp) {
  click("跳过");
  command("level 15");
  std::vector<int> lessons;
  int place = 0;
  for (const auto& [lesson, last] : Tarn::CommonVariable::g_guide_maxstep)
    if (place++ % parts == GetParam())
      lessons.push_back(lesson);
    else
      Guide::finishStep(lesson, last);
  if (!std::ranges::count(lessons, Tarn::CommonVariable::GUIDE_ENTRY::NAMING_GUIDE)) player.name = "云上小镇";
  frames(1);
  int days = 0;
  for (const int lesson : lessons) {
    for (bool goesOn = true; goesOn;) {
      comeAgain(50);
      if (done(lesson)) break;
      if (!Guide::guiding) begin(lesson);
      EXPECT_TRUE(obeyTo(lesson)) << "stands still at " << step();
      goesOn = Guide::guiding && !done(lesson);
      if (!goesOn) break;
      const std::string left = step();
      tried.insert(left);
      server.setAhead(86'400. * ++days);
      comeAgain(0);
      EXPECT_TRUE(obeyTo(lesson)) << "broken off at " << left << ", it stands still at " << step();
      const Ref<EventPenetrate> filter = Guide::instance->GetEv();
      const bool lets = filter->raycastMode == EventPenetrate::RAYCAST_MODE::allow;
      const bool free = (lets || !filter->object().activeInScene()) && filter->mainCanvasGroup->blocksTouches;
      EXPECT_TRUE(Guide::guiding || free) << "behind " << left << " nothing can be touched";
    }
    EXPECT_TRUE(done(lesson)) << lesson << " can't be learnt any more behind " << step();
  }
}

// No feature knows the steps by their numbers.
TEST_F(Newcomer, MayBeToldOneMoreThing) {
  auto& steps = GuideJsonData::dataDic;
  const auto last = Tarn::CommonVariable::g_guide_maxstep[1]++;
  for (int step = last; step > 2; --step) steps[tableKey(1, step + 1)] = steps[tableKey(1, step)];
  steps["1_3"] = steps["1_2"];
  click("跳过");
  EXPECT_TRUE(follow([] { return done(1); }));
  EXPECT_EQ(Guide::guidelist[1], last + 2);
}

class GrownTown : public InTown {
 protected:
  void SetUp() override {
    server.of<Newcomers>().settled = true;
    townName.clear();
    InTown::SetUp();
  }
};

// What SETTLED=1 shows: everything can be tried at once.
TEST_F(GrownTown, HasWhatItsBuildingsNeed) {
  frames(1);
  picture("town_settled");
  for (const auto& [id, recipe] : SynthesisJsonData::dataForIDDic)
    EXPECT_LE(recipe->F_unlocking, Tarn::UserData::level) << recipe->F_name;
  EXPECT_EQ(player.of<Roster>().all.size(), 12);
  EXPECT_LT(InventoryManager::nowtotalnum, Tarn::UserData::itemBagNum) << "there is room for more";
  EXPECT_FALSE(Guide::guiding);
}

// A lesson can't be left before the station is repaired, so it brings what that takes.
TEST(GuideLessons, BringWhatARepairTakes) {
  for (const auto& step : Tables::rows("t_guide")) {
    const std::string act = step.value("F_Act", "");
    if (!act.starts_with("Repaired=")) continue;
    std::map<int, int> missing;
    for (const auto& row : Tables::rows("t_building_unlock"))
      if (row["F_building_id"] == std::stoi(act.substr(9)) && row["F_unlock_num"] == 1)
        missing = costOf(row["F_build_start_cost"]);
    EXPECT_THAT(missing, Not(testing::IsEmpty())) << act;
    for (const auto& before : Tables::rows("t_guide"))
      if (before["F_Guide_Group"] == step["F_Guide_Group"] && before["F_Step"] < step["F_Step"])
        for (const auto& [item, count] : costOf(before.value("F_reward", ""))) missing[item] -= count;
    for (const auto& [item, count] : missing) EXPECT_LE(count, 0) << act << " lacks item " << item;
  }
}

class GuideSteps : public InTown {
 protected:
  using Progress = std::map<int, int>;
  int reports() const {
    return int(std::ranges::count_if(log, [](auto& line) { return line.ends_with("FinishGuideReq"); }));
  }
  // From a step on, although the lesson is over.
  static void teach(int lesson, int step) {
    Guide::guidelist[lesson] = step;
    Guide::instance->showGuide(lesson, step);
  }
  // And closes what is celebrated.
  void reachLevel() {
    command(str("level ", Tarn::UserData::level + 1));
    while (until([] { return seen("太棒了") || seen("收下"); }, 3)) click(seen("太棒了") ? "太棒了" : "收下");
  }
  static protocol::GuideListRes list(const Progress& done, std::pair<int, int> last = {}) {
    protocol::GuideListRes all;
    for (const auto& [group, step] : done) {
      all.add_guides()->set_guideid(group);
      all.mutable_guides()->rbegin()->set_step(step);
    }
    if (last.first)
      all.mutable_preguide()->set_guideid(last.first), all.mutable_preguide()->set_step(last.second);
    return all;
  }
};

// The server names what is finished, and what the player was at when the connection ended.
TEST_F(GuideSteps, FollowTheServer) {
  const struct {
    Progress known, told;
    std::pair<int, int> last;
    Progress next;
    int reports;
  } cases[] = {{{}, {{1, 4}}, {}, {{1, 5}}, 0},
               {{}, {{1, 0}}, {3, 2}, {{1, 1}, {3, 2}}, 0},
               {{{3, 9}}, {}, {3, 2}, {{3, 9}}, 0},
               {{{3, 2}}, {}, {3, 2}, {{3, 3}}, 1}};
  for (const auto& one : cases) {
    Guide::guidelist = one.known;
    const int before = reports();
    push(list(one.told, one.last));
    EXPECT_EQ(Guide::guidelist, one.next);
    EXPECT_EQ(reports() - before, one.reports);
  }
  EXPECT_THAT(log, Contains(HasSubstr("你出bug了GuideListRes check guide list")));
}

// Corn is needed for the hens.
TEST_F(GuideSteps, HaveWheatSoldFirst) {
  const char* tag = "GUIDE_inventory_1_item";
  constexpr int wheat = 1001, corn = 1002;
  player.of<Bag>().items = {{corn, {4}}};
  EventManager::backToLogin();
  comeBack(account);
  for (const char* first : {"玉米", "小麦"}) {
    MainButtonUi::_instance->openInventory();
    frames(1);
    ASSERT_EQ(Scene::withTag(tag).size(), 1);
    click(Scene::withTag(tag)[0]);
    EXPECT_TRUE(seen(first));
    MainButtonUi::_instance->CloseAllWnd();
    command(str("item ", wheat, " 3"));
  }
}

// On a slow line she would speak of coins that aren't there, and point at a window below another.
TEST_F(GuideSteps, WaitForWhatIsSold) {
  constexpr int lesson = 4, sells = 4;
  command("item 1001 3");
  MainButtonUi::_instance->openInventory();
  frames(1);
  click(Scene::withTag("GUIDE_inventory_1_item")[0]);
  frames(1);
  teach(lesson, sells);
  ASSERT_TRUE(until([] { return bool(Guide::instance->TargetStart); }, 3));
  server.setDelay(2);
  click(Guide::instance->TargetStart);
  frames(1);
  EXPECT_EQ(Guide::instance->GuideStep, sells);
  EXPECT_TRUE(until([] { return Guide::instance->GuideStep == sells + 1; }, 3));
}

// A new level is celebrated in the empty town. What she had only begun to explain is there next time.
TEST_F(GuideSteps, ExplainNoWindowThatHasGone) {
  using GUIDE_ENTRY = Tarn::CommonVariable::GUIDE_ENTRY;
  MainButtonUi& main = *MainButtonUi::_instance;
  const std::pair<int, std::function<void()>> lessons[] = {
      {GUIDE_ENTRY::RecommendTASK_GUIDE, [&] { main.OpenRecomTask(); }},
      {GUIDE_ENTRY::DAILYTASK_GUIDE, [&] { main.openTask({}); }},
  };
  for (const auto& [lesson, opens] : lessons) {
    Guide::guidelist.erase(lesson);
    opens();
    ASSERT_TRUE(until([lesson = lesson] { return Guide::teaches(lesson); }, 3));
    reachLevel();
    EXPECT_FALSE(Guide::teaches(lesson));
    opens();
    EXPECT_TRUE(until([lesson = lesson] { return Guide::teaches(lesson); }, 3)) << lesson;
    main.CloseAllWnd();
    frames(1);
  }
}

// What she explains in the window of a building is explained there, and not over the town.
TEST_F(GuideSteps, GoOnInTheWindowThatANewLevelHasClosed) {
  constexpr int market = 16, picksShelf = 3, orders = 3, showsMap = 5;
  const auto opens = [this](int window) {
    return until([=] { return bool(MainButtonUi::opened<BaseWindow>(window)); }, 10);
  };
  teach(orders, showsMap);
  Guide::instance->onClick();  // there is nothing to be read yet
  ASSERT_TRUE(opens(WindowType::Express));
  frames(1);
  EXPECT_EQ(Guide::instance->GuideStep, showsMap);
  reachLevel();
  EXPECT_TRUE(opens(WindowType::Express));
  Guide::finishStep(orders, showsMap);
  MainButtonUi::_instance->CloseAllWnd();

  teach(market, picksShelf);
  ASSERT_TRUE(opens(WindowType::Market));
  frames(1);
  click(Guide::instance->TargetStart);
  ASSERT_TRUE(until([] { return Guide::instance->GuideStep == picksShelf + 1; }, 3));
  reachLevel();
  Guide::instance->onClick();  // the text has been read
  EXPECT_TRUE(opens(WindowType::Market));
  EXPECT_EQ(Guide::instance->GuideStep, picksShelf) << "the shelf has gone with the window";
}

// There "建造" lies where "添置" was.
TEST_F(GuideSteps, LetNoTouchThroughToWhatLiesBelowAClosedWindow) {
  constexpr int market = 16, furnishes = 8;
  teach(market, furnishes);
  ASSERT_TRUE(until([] { return bool(seen("点“添置”。")); }, 10));
  frames(1);
  const Vec2 place = middleOf(*Guide::instance->TargetStart);
  server.setDelay(1);
  MainButtonUi::_instance->CloseAllWnd();
  pass(0.4f);
  press(place);
  EXPECT_FALSE(seen("选择想要建造的东西"));
  EXPECT_TRUE(until([] { return bool(seen("点“添置”。")); }, 10));
}

// The hero has come all the same: nobody is to pay for another one.
TEST_F(GuideSteps, RecruitOnceAlthoughANewLevelClosesTheWindow) {
  constexpr int lesson = 8, recruits = 3, ticket = 4;
  command(str("item ", ticket, " 1"));
  MainButtonUi::_instance->openEmploy();
  frames(1);
  teach(lesson, recruits);
  ASSERT_TRUE(until([] { return bool(Guide::instance->TargetStart); }, 3));
  server.setDelay(2);
  click(Guide::instance->TargetStart);
  pass(1.5f);
  MainButtonUi::_instance->CloseAllWnd();
  pass(3);
  EXPECT_GT(Guide::guidelist[lesson], recruits);
  frames(1);
  EXPECT_FALSE(Guide::guiding) << "nobody is there to be welcomed";
}

// The camera that locks them may be called elsewhere.
TEST_F(GuideSteps, LetTouchesThroughAfterAWhile) {
  Guide::guidelist.clear();
  Guide::instance->showGuide(4, 1);
  Guide::instance->lockOperation();
  pass(4);
  EXPECT_TRUE(Guide::instance->GetEv()->lockstate);
  pass(2);
  EXPECT_FALSE(Guide::instance->GetEv()->lockstate);
}

// He has looked at the ruins, and only their repair is missing.
TEST_F(GuideSteps, AreNotAskedForAgainWhileAStationLiesInRuins) {
  constexpr int lesson = 7, repairs = 2;
  UBuildingManager::buildingforTypeDic.at(BuildingType::gaotie)->state = UBuilding::Broken;
  teach(lesson, repairs);
  frames(1);
  Guide::refused();
  EXPECT_FALSE(Guide::guiding);
  EXPECT_EQ(Guide::guidelist[lesson], repairs);
}

// A train comes back while he looks at the orders: that window stays his.
TEST_F(GuideSteps, CallNobodyAwayWhenTimeHasDoneThem) {
  constexpr int lesson = 7, travels = 12;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  teach(lesson, travels);
  frames(2);
  ASSERT_TRUE(Guide::guiding);
  click("close");
  frames(1);
  main->openExpress();
  frames(1);
  ASSERT_FALSE(Guide::guiding);
  protocol::TrainUpdataRes back;
  back.mutable_infos()->set_id(1);
  back.mutable_infos()->set_state(TrainState::Back);
  push(back);
  frames(2);
  EXPECT_FALSE(Guide::guiding);
  main->CloseAllWnd();
  EXPECT_TRUE(until([] { return Guide::guiding; }, 3));
  EXPECT_EQ(Guide::instance->GuideStep, travels + 1);
}

// The lesson of the station waits for the first train, and he has gone on with his town.
class FirstTrain : public GuideSteps {
 protected:
  static constexpr int lesson = 7, travels = 12;

  void SetUp() override {
    GuideSteps::SetUp();
    teach(lesson, travels);
    frames(2);
    click("close");
    frames(1);
    ASSERT_FALSE(Guide::guiding);
    server.setDelay(0);  // on a slow line his own pauses would be long enough
  }
  void comeBack() {
    protocol::TrainUpdataRes back;
    back.mutable_infos()->set_id(1);
    back.mutable_infos()->set_state(TrainState::Back);
    server.game().push(player, back);
    frames();
  }
  // As a new day or a new line brings it.
  void hearAll() {
    protocol::TrainListRes all;
    all.add_infos()->set_id(1);
    all.mutable_infos(0)->set_state(TrainState::Unloading);
    push(all);
  }
  static bool goesOn() { return Guide::guiding && Guide::instance->GuideStep == travels + 1; }
};

TEST_F(FirstTrain, CallsNobodyAwayFromTheMap) {
  comeBack();
  for (int turn = 0; turn < 6; ++turn, frames(0.7f)) {
    if (turn == 3) hearAll();
    moveMap(turn);
    EXPECT_FALSE(Guide::guiding);
  }
  EXPECT_TRUE(until(goesOn, 2));
}

TEST_F(FirstTrain, CallsNobodyAwayFromTheChat) {
  TalkManager::instance->onClickShow();
  comeBack();
  hearAll();
  frames(4);
  EXPECT_FALSE(Guide::guiding);
  TalkManager::instance->onClickHide();
  EXPECT_TRUE(until(goesOn, 3));
}

// He has asked for the market, and on a slow line it takes longer than his pause.
TEST_F(FirstTrain, IsNotThereBeforeTheWindowThatHeWaitsFor) {
  comeBack();
  server.setDelay(2.6);
  MainButtonUi::_instance->OpenMarket(nullptr);
  EXPECT_TRUE(until([] { return bool(MainButtonUi::opened<BaseWindow>(WindowType::Market)); }, 7));
}

// What waits for the same pause comes one after the other.
TEST_F(FirstTrain, AndTheMiniGamesComeOneAfterTheOther) {
  findMiniGames();
  comeBack();
  ASSERT_TRUE(until([] { return Guide::guiding || seen("东北大锅"); }, 4));
  frames(2);
  EXPECT_NE(goesOn(), bool(seen("东北大锅")));
  if (seen("东北大锅")) click("close");
  EXPECT_TRUE(until(goesOn, 4));
}

// They show themselves only once: not while she speaks, but then.
TEST_F(GuideSteps, KeepTheMiniGamesWaiting) {
  constexpr int lesson = 1, last = 20;
  teach(lesson, last);
  findMiniGames();
  frames(3);
  EXPECT_TRUE(Guide::guiding);
  tapOn(Screen::size() / 2, 2, 0.7f);
  ASSERT_TRUE(until([] { return bool(seen("收下")); }, 3));
  click("收下");
  EXPECT_TRUE(until([] { return bool(seen("东北大锅")); }, 4));
}

// While the server is asked nobody is sent back to what he has just loaded.
TEST_F(GuideSteps, PointAtNoWagonThatIsBeingLoaded) {
  constexpr int lesson = 7, loads = 5;
  teach(lesson, loads);
  ASSERT_TRUE(until([] { return bool(seen("点一下这节车厢。")); }, 5));
  frames(1);
  const Ref<SceneObject> wagon = Guide::instance->TargetStart;
  const auto goods = wagon->inParents<TrainBody>()->getItem();
  command(str("item ", goods->itemid(), " ", int(goods->num())));
  click(wagon);
  frames(1);
  server.setDelay(2);
  click("btnFill");
  EXPECT_FALSE(until([&] { return Guide::pointsAt(*wagon); }, 1.8f));
  EXPECT_TRUE(until([] { return bool(seen("接着装下一节。")); }, 3));
  EXPECT_FALSE(Guide::pointsAt(*wagon));
}

// It lies below the window that he has opened from it.
TEST_F(GuideSteps, GoOnBesideAnOpenChat) {
  constexpr int lesson = 7, loads = 5;
  TalkManager::instance->onClickShow();
  frames(1);
  teach(lesson, loads);
  ASSERT_TRUE(until([] { return bool(seen("点一下这节车厢。")); }, 5));
  frames(1);
  Guide::refused();
  click(Guide::instance->TargetStart);
  EXPECT_TRUE(until([] { return Guide::guiding; }, 1));
}

// He has loaded the wagon himself, and builds when the answer comes.
TEST_F(GuideSteps, OpenNoStationOverTheBuildMenu) {
  constexpr int lesson = 7, loads = 5;
  teach(lesson, loads);
  ASSERT_TRUE(until([] { return bool(seen("点一下这节车厢。")); }, 5));
  frames(1);
  const auto goods = Guide::instance->TargetStart->inParents<TrainBody>()->getItem();
  command(str("item ", goods->itemid(), " ", int(goods->num())));
  click(Guide::instance->TargetStart);
  frames(1);
  Guide::refused();
  server.setDelay(2);
  click("btnFill");
  pass(0.2f);
  click("close");
  pass(0.5f);
  MainButtonUi::_instance->OpenGenrepanel();
  EXPECT_FALSE(until([] { return Guide::guiding; }, 5));
}

// The hall that a step needs is open already: opening it again would close what the player has opened there.
TEST_F(GuideSteps, StayInTheMarketOnASlowLine) {
  constexpr int lesson = 16, furnishes = 8;
  MainButtonUi::_instance->OpenMarket(nullptr);
  ASSERT_TRUE(until([] { return bool(MainButtonUi::opened<BaseWindow>(WindowType::Market)); }, 5));
  frames(1);
  server.setDelay(2);
  teach(lesson, furnishes);
  ASSERT_TRUE(until([] { return bool(seen("点“添置”。")); }, 10));
  click("添置");
  frames(4);
  EXPECT_TRUE(seen("饲料货架"));
}

// A reward that comes when the player sets out goes with the windows, before he has closed it.
TEST_F(GuideSteps, AreThereAgainAfterAJourney) {
  const auto points = [] { return bool(seen("overlay")); };
  Guide::finishStep(2, 1);
  ASSERT_TRUE(until([] { return bool(seen("收下")); }, 3));
  click("收下");
  teach(2, 2);
  frames(1);
  Guide::refused();
  ASSERT_TRUE(until(points, 1));
  LoadingData::askForTown(neighbour);
  protocol::ItemShowRes reward;
  reward.set_showtype(1);
  push(reward);
  ASSERT_TRUE(seen("收下"));
  ASSERT_TRUE(until([] { return Tarn::UserData::IsVisitor && !covered(); }, 10));
  LoadingData::askForTown(Tarn::UserData::userId);
  ASSERT_TRUE(until([] { return !Tarn::UserData::IsVisitor && !covered(); }, 10));
  EXPECT_TRUE(until(points, 3));
}

TEST_F(GuideSteps, GoOnWhenTheyAreDone) {
  Guide& guide = *Guide::instance;
  Guide::guidelist.clear();
  guide.showGuide(4, 7);
  EXPECT_EQ(guide.GuideStep, 1) << "a lesson begins at its beginning";
  Guide::guidelist[4] = 2;
  guide.showGuide(4, 0);
  EXPECT_EQ(guide.GuideStep, 2);
  const int before = reports();
  guide.onStepOver(false, false, 99);
  guide.onStepOver(false, false, 99);
  EXPECT_EQ(guide.GuideStep, 3) << "done once";
  EXPECT_EQ(reports(), before) << "only some steps are told";

  guide.showGuide(4, 4);
  guide.onStepOver(true, false, 99);
  EXPECT_EQ(guide.GuideStep, 4) << "it waits for the server";
  EXPECT_EQ(reports(), before + 1);
  guide.StepOver();
  EXPECT_EQ(guide.GuideStep, 5);
  EXPECT_EQ(reports(), before + 2);

  Guide::guidelist[9] = 2;
  EXPECT_TRUE(Guide::checkNeedGuide(9, 0));
  guide.showGuide(9, 2);
  Tarn::UserData::ChgLevel = 12;
  guide.onStepOver(false, false, 99);
  EXPECT_FALSE(Guide::guiding);
  EXPECT_FALSE(Guide::checkNeedGuide(9, 0));
  EXPECT_EQ(Tarn::UserData::ChgLevel, 0);
}
