// The grab game: a claw on a swinging rope, a minute for each level, and points for what it brings up.
#include "core/MusicManager.h"
#include "engine/collider.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "minigame/gamePace.h"
#include "minigame/grab/CheckObjects.h"
#include "minigame/grab/GameManage.h"
#include "minigame/grab/Manager.h"
#include "minigame/grab/PlayerData.h"
#include "minigame/grab/fieldObjects.h"
#include "minigame/hub/MiniGameFrontNew.h"
#include "net/ClientSocket.h"
#include "server/items.h"
#include "tests/support/town.h"

using testing::Contains;

class GrabGame : public InTown {
 protected:
  static constexpr int ticket = 112;

  void SetUp() override {
    InTown::SetUp();
    command(str("item ", ticket, " ", 3 - int(player.of<Bag>().count(ticket))));
    MainButtonUi::_instance->OpenMiniGamesEntryNew();
    ASSERT_TRUE(until([] { return MiniGameFrontNew::instance && MiniGameFrontNew::instance->initover; }, 5));
    frames(0.5f);
    click("开始");
    frames(0.5f);
  }
  static GameManage& game() { return *Scene::find("GameManage")->get<GameManage>(); }
  static int combo() { return PlayerData::instance.score; }
  static bool resting() { return game().state == GameManage::State::Rock; }

  // Puts these things, and nothing else, under the rope.
  void bury(const std::vector<std::pair<const char*, Vec3>>& things) {
    game().secondChild->destroyChildren();
    for (const auto& [kind, place] : things) {
      const std::string address = str("Prefab/UI/MiniGame/Grab/", kind, ".prefab");
      SceneObject& thing = copy(*Assets::prefab(address), &*game().secondChild);
      thing.setPosition(place);
      if (Repeatedly* runs = thing.get<Repeatedly>()) runs->speed = 0;
    }
    game().renderConvert();
    for (const bool on : {false, true}) game().secondChild->setActive(on);
  }
  void launch() { press({200, 300}); }
  void aim(const std::vector<std::pair<const char*, Vec3>>& things) {
    bury(things);
    game().rope->turn(0);
    launch();
  }
  void grab(const std::vector<std::pair<const char*, Vec3>>& things) {
    aim(things);
    ASSERT_TRUE(until([] { return game().state == GameManage::State::Shorten; }, 5));
  }
  void fetch(const std::vector<std::pair<const char*, Vec3>>& things) {
    aim(things);
    ASSERT_TRUE(until([] { return resting(); }, 20));
  }
  void finish() {
    game().times = 0.1f;
    frames(0.5f);
  }
  // The claw takes its time, so that his last launch is long ago when the button comes that asks for a
  // ticket.
  void lose(Vec2 launched) {
    click("开抓");
    press(launched);
    frames(4);
    game().times = 0.1f;
    ASSERT_TRUE(until([] { return bool(seen("再来一次")); }, 2));
  }
};

TEST_F(GrabGame, PaysForWhatTheClawBringsUp) {
  picture("grab_target");
  EXPECT_TRUE(seen("<color=#FEF0E9>目标分数：</color>150"));
  launch();
  EXPECT_TRUE(resting()) << "the target is still being told";
  click("开抓");
  frames(1);
  picture("grab_field");
  const struct {
    const char* kind;
    int grade, combo;
  } cases[] = {{"Gold", 30, 0},       {"Diamond", 118, 1}, {"Mouse", 238, 2}, {"Rock", 248, -1},
               {"SmallGold", 268, 0}, {"BigGold", 323, 1}, {"Bomb", 323, -1}};
  for (const auto& [kind, grade, combo] : cases) {
    SCOPED_TRACE(kind);
    game().times = 50;
    fetch({{kind, {0, -4}}});
    EXPECT_EQ(game().grade, grade);
    EXPECT_EQ(GrabGame::combo(), combo);
  }
  finish();
  picture("grab_won");
  EXPECT_TRUE(seen("323\n290\n33"));
}

TEST_F(GrabGame, ACatchIsAsLargeAsItWasInTheGround) {
  click("开抓");
  const Ref<SceneObject> thing = game().secondChild->child(0);
  const Vec2 size = thing->size();
  game().rope->turn(std::atan2(thing->position().x, -thing->position().y) * 180 / 3.14159f);
  launch();
  ASSERT_TRUE(until([&] { return thing->parent()->name == "RopeCode"; }, 5));
  EXPECT_EQ(thing->size(), size);
  picture("grab_first");
}

TEST_F(GrabGame, ABombTakesWhatLiesAroundItAndAnEmptyClawTheCombo) {
  click("开抓");
  fetch({{"Gold", {0, -3}}});
  grab({{"Diamond", {0, -5}}});
  EXPECT_THAT(sounds(), testing::IsSupersetOf({"star_up", "reward"}));
  frames(0.2f);
  picture("grab_combo");
  EXPECT_TRUE(until([] { return resting(); }, 5));
  EXPECT_EQ(combo(), 1);
  fetch({});
  EXPECT_EQ(combo(), -1);

  grab({{"Bomb", {0, -4}}, {"Gold", {1, -4.5f}}, {"Gold", {-5, -4}}});
  picture("grab_bomb");
  EXPECT_EQ(game().secondChild->childCount(), 1);
  EXPECT_TRUE(until([] { return resting(); }, 2)) << "nothing is left to be pulled up";
  frames(1);
  EXPECT_EQ(game().object().parent()->position(), Vec3());
  picture("grab_bombed");
}

TEST_F(GrabGame, TheTownIsHeardAgainAfterwards) {
  const auto town = [] {
    const auto emitters = MusicBKSoundManager::Instance().object().inChildren<AudioSource>();
    return std::ranges::any_of(emitters, &AudioSource::playing);
  };
  click("开抓");
  EXPECT_FALSE(until(town, 60.5f)) << "nothing is silent for more than a minute there";
  EXPECT_THAT(sounds(), Contains("stage_lost"));
  click("离开");
  EXPECT_TRUE(until(town, 62));
}

TEST_F(GrabGame, ALevelThatWasPausedForMinutesCounts) {
  const Bag& bag = player.of<Bag>();
  const auto connected = [] { return Net::Connection::socket()->isConnected(); };
  for (const bool breaks : {false, true}) {
    SCOPED_TRACE(breaks ? "the line breaks meanwhile" : "the line stands");
    const int level = MiniGameFrontNew::instance->stage;
    click("开抓");
    click("pause");
    frames(120);
    if (breaks) server.game().drop();
    frames(120);
    ASSERT_TRUE(connected());
    click("继续");
    game().grade = game().target;
    finish();
    for (frames(1); seen("收下"); frames(1)) click("收下");
    click("下一关");
    frames(1);
    EXPECT_TRUE(seen(str("第", level + 1, "关")));
    EXPECT_EQ(bag.count(ticket), 2);
  }
}

// The time runs out while the player taps, and the button that pays for another round comes under his finger.
TEST_F(GrabGame, NobodyPaysForARoundUnseen) {
  const Bag& bag = player.of<Bag>();
  click("开抓");
  finish();
  frames(1);
  const Vec2 again = middleOf(*seen("再来一次"));
  click("再来一次");
  frames(0.5f);
  click("开抓");
  frames(1);
  const double left = bag.count(ticket);
  tapOn(again, 2, 0.4f);
  game().times = 0.1f;
  tapOn(again, 9, 0.4f);
  EXPECT_TRUE(seen("再来一次"));
  EXPECT_EQ(bag.count(ticket), left);
  frames(0.7f);
  tapOn(again, 1);
  frames(1);
  EXPECT_EQ(bag.count(ticket), left - 1) << "now he means it";
}

TEST_F(GrabGame, TheLastLaunchThatComesTooLateCostsNothing) {
  lose({200, 300});
  const double left = player.of<Bag>().count(ticket);
  tapOn(middleOf(*seen("再来一次")), 3, 0.25f);
  frames(0.5f);
  EXPECT_EQ(player.of<Bag>().count(ticket), left);
}

// He has come to it, or has waited there, and means it however quickly he taps.
TEST_F(GrabGame, WhoTapsOnAtTheButtonPlaysAgain) {
  const Bag& bag = player.of<Bag>();
  lose({200, 300});
  const Vec2 again = middleOf(*seen("再来一次"));
  launch();
  tapOn(again, 5, 0.3f);
  EXPECT_EQ(bag.count(ticket), 1);
  frames(1);
  lose(again + Vec2{40, 20});
  tapOn(again, 5, 0.3f);
  EXPECT_EQ(bag.count(ticket), 0);
}

TEST_F(GrabGame, WhoPlaysOnWithBothThumbsPaysNothing) {
  lose({200, 300});
  const double left = player.of<Bag>().count(ticket);
  const Vec2 again = middleOf(*seen("再来一次"));
  for (int i = 0; i < 10; ++i) {
    tapOn({200, 300}, 1, 0.25f);
    tapOn(again, 1, 0.25f);
  }
  EXPECT_EQ(player.of<Bag>().count(ticket), left);
}

TEST_F(GrabGame, WhoTapsBesideAButtonHitsItWithTheNextTap) {
  lose({200, 300});
  frames(4);
  const Vec2 leave = middleOf(*seen("离开"));
  tapOn(leave - Vec2{0, 130}, 1);
  tapOn(leave, 1);
  EXPECT_FALSE(seen("离开"));
}

TEST_F(GrabGame, LeadsFromLevelToLevel) {
  const Bag& bag = player.of<Bag>();
  EXPECT_EQ(bag.count(ticket), 2);
  click("开抓");
  grab({{"Diamond", {0, -4}}});
  frames(0.3f);
  picture("grab_catch");
  click("pause");
  const float left = game().times;
  frames(2);
  picture("grab_pause");
  EXPECT_EQ(game().times, left);
  click("继续");
  frames(0.2f);
  EXPECT_LT(game().times, left);

  game().times = 9.2f;
  frames(1);
  picture("grab_hurry");
  game().grade = game().target - 1;
  PlayerData::instance.score = -1;
  for (const Ref<SceneObject>& thing : game().secondChild->children()) thing->destroy();
  finish();
  picture("grab_lost");
  EXPECT_FALSE(seen("下一关"));
  frames(1);
  click("再来一次");
  frames(0.5f);
  EXPECT_EQ(bag.count(ticket), 1);
  EXPECT_TRUE(seen("第1关"));

  for (int level = 1; level <= 6; ++level) {
    EXPECT_TRUE(seen(str("第", level, "关")));
    click("开抓");
    frames(0.3f);
    picture(str("grab_level", level));
    game().grade = game().target;
    finish();
    EXPECT_EQ(Settings::getInt("PlayerLevel"), level + 1);
    EXPECT_FALSE(seen("再来一次"));
    while (seen("收下")) {
      click("收下");
      frames(1);
    }
    if (level < 6) {
      Manager& panel = *seen("下一关")->inParents<Manager>();
      panel.OnButtonNext();
      panel.OnButtonNext();
    }
    frames(1);
  }
  EXPECT_EQ(bag.count(ticket), 1) << "whoever wins goes on for nothing";
  EXPECT_EQ(Settings::getInt("PlayerScore"), PlayerData::instance.totalScore);
  click("离开");
  frames(0.5f);
  EXPECT_FALSE(Scene::find("GameManage"));
  EXPECT_TRUE(seen("开始"));
  EXPECT_EQ(gamePace, 1);
}

// On a phone's line the reward of the stage before comes while the next one tells its target.
TEST_F(GrabGame, WhatComesWhileALevelStandsStillCanBeClosed) {
  click("开抓");
  server.setDelay(0.8);
  game().grade = 600;  // enough for one of the day's rewards
  finish();
  click("下一关");
  ASSERT_TRUE(until([] { return seen("收下") && seen("第2关"); }, 10));
  SceneObject& mouse = copy(*Assets::prefab("Prefab/UI/MiniGame/Grab/Mouse.prefab"), &*game().secondChild);
  frames(1);
  picture("grab_reward");
  click("收下");
  frames(0.5f);
  EXPECT_FALSE(seen("收下"));
  EXPECT_EQ(mouse.position(), Vec3()) << "it waits for the player";
  click("开抓");
  frames(0.5f);
  EXPECT_NE(mouse.position(), Vec3());
}

TEST_F(GrabGame, TheSignOfALostLineGoesWhileALevelStandsStill) {
  server.game().setAway(true);
  server.game().drop();
  ASSERT_TRUE(until([] { return bool(seen("reconnecttip")); }, 60));
  server.game().setAway(false);
  EXPECT_TRUE(until([] { return !seen("reconnecttip"); }, 60));
}
