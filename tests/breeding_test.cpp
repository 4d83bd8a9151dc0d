// The farms from inside, as the player uses them.
#include "engine/desktopPhone.h"
#include "engine/figure.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "net/ClientSocket.h"
#include "net/msg.h"
#include "production/BreedItemManager.h"
#include "production/BreedManager.h"
#include "production/BreedProduceIcon.h"
#include "production/BreedSwitch.h"
#include "server/items.h"
#include "server/player.h"
#include "server/videos.h"
#include "startup/AdManager.h"
#include "task/Guide.h"
#include "tests/support/spending.h"
#include "ui/WindowManager.h"

using Type = BuildingType;
using Manager = UBuildingManager;
using Pen = BreedItemManager;
using testing::ElementsAre;

class Farm : public InTown {
 protected:
  static constexpr int gem = 1, gold = 2, chickenFeed = 2002, egg = 3001, milk = 3002, voucher = 8002;

  static int has(int item) { return InventoryManager::inquireAmount(item); }
  void own(int item, int count) {
    command("item " + std::to_string(item) + " " + std::to_string(count - has(item)));
  }
  static BreedManager& window() { return *BreedManager::instance; }
  static SceneObject& part(const char* name) { return *window().object().findDeep(name); }

  void enter(int type) {
    const Ref<UBuilding> farm = Manager::buildingforTypeDic.at(type);
    goTo(farm);
    tap(*farm);
    ASSERT_TRUE(until([] { return BreedManager::instance && window().object().active(); }, 3));
    frames(1.2f);
  }

  static Vec2 onScreen(const SceneObject& object) {
    return object.inParents<Canvas>()->toScreen(object.worldRect().center());
  }
  static Vec2 pen(int index) { return onScreen(window().pen(index).object()); }
  // The feed over the pens, one after the other; or an empty hand that begins at the first.
  void sweep(Vec2 from, const std::vector<int>& pens, float rests = step) {
    Input::touch(0, TouchPhase::Began, from);
    pass(rests);
    for (const int index : pens)
      for (const Vec2 to = pen(index); from != to;) {
        const Vec2 way = to - from;
        from = way.length() < 30 ? to : from + way * (30 / way.length());
        Input::touch(0, TouchPhase::Moved, from);
        frames();
      }
    Input::touch(0, TouchPhase::Ended, from);
    frames(1);
  }
  void feed(const std::vector<int>& pens, float rests = step) { sweep(onScreen(part("icon")), pens, rests); }

  static std::vector<int> states() {
    std::vector<int> all;
    for (int i = 0; i < 5; ++i) all.push_back(window().pen(i).statusValue);
    return all;
  }
};

TEST_F(Farm, AnimalsAreFedAndGiveEggs) {
  own(chickenFeed, 5);
  enter(Type::danjichang);
  picture("farm");
  EXPECT_THAT(states(), ElementsAre(Pen::Idle, Pen::Idle, Pen::Idle, Pen::Locked, Pen::Locked));
  constexpr float hesitates = 0.4f;
  feed({0, 1, 2, 3}, hesitates);
  picture("farm_fed");
  EXPECT_THAT(states(), ElementsAre(Pen::Making, Pen::Making, Pen::Making, Pen::Locked, Pen::Locked));
  EXPECT_EQ(has(chickenFeed), 2);
  frames(62);
  picture("farm_finished");
  EXPECT_THAT(states(), ElementsAre(Pen::Done, Pen::Done, Pen::Done, Pen::Locked, Pen::Locked));
  const int eggs = has(egg), experience = player.of<Profile>().experience;
  sweep(pen(0), {1, 2});
  EXPECT_THAT(states(), ElementsAre(Pen::Idle, Pen::Idle, Pen::Idle, Pen::Locked, Pen::Locked));
  EXPECT_EQ(has(egg), eggs + 3);
  EXPECT_GT(player.of<Profile>().experience, experience);
}

TEST_F(Farm, NothingIsFedBeforeItIsKnownWhichAnimalsAreHungry) {
  own(chickenFeed, 5);
  enter(Type::danjichang);
  feed({0});
  EXPECT_EQ(has(chickenFeed), 4);
  click("close");
  frames(1);
  server.setDelay(10);
  enter(Type::danjichang);
  EXPECT_EQ(states()[0], Pen::Making) << "the town knows it already";
  feed({0});
  EXPECT_EQ(has(chickenFeed), 4);
  server.setDelay(0);
  frames(10);
  EXPECT_EQ(window().pen(0).statusValue, Pen::Making);
}

TEST_F(Farm, FeedLastsForSoManyAnimalsAndCanBeBought) {
  own(chickenFeed, 2);
  enter(Type::danjichang);
  const Vec2 place = onScreen(part("icon"));
  feed({0, 1, 0, 2});
  EXPECT_TRUE(seen("材料不足"));
  picture("farm_missing");
  EXPECT_FALSE(BreedManager::currentProduce);
  EXPECT_EQ(onScreen(part("icon")), place);
  EXPECT_THAT(states(), ElementsAre(Pen::Making, Pen::Making, Pen::Idle, Pen::Locked, Pen::Locked));
  click("Buy");
  frames(1);
  EXPECT_EQ(has(chickenFeed), 1);
  feed({2});
  EXPECT_EQ(states()[2], Pen::Making);
}

// The line is down at its end, for so long that the player has to log in again.
TEST_F(Farm, AWatchedVideoBuysTimeAfterTheLogin) {
  constexpr int cowFeed = 2003;
  own(cowFeed, 1);
  enter(Type::nainiuchang);
  feed({0});
  DesktopPhone::chooseBy(nullptr);
  click(window().pen(0).object());
  click(*window().pen(0).object().findDeep("video"));
  frames(1);
  loseLogin([&] { click("看完了"); });
  comeBack(account);
  enter(Type::nainiuchang);
  EXPECT_EQ(states()[0], Pen::Done);
}

TEST_F(Farm, TimeCanBeBought) {
  own(chickenFeed, 5);
  enter(Type::danjichang);
  DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });  // to the end
  feed({0, 1, 2});
  click(window().pen(1).object());
  click(window().pen(0).object());
  picture("farm_speedUp");
  const std::tuple<const char*, int, int> ways[] = {
      {"currency", gem, 1}, {"repayObj", voucher, 1}, {"video", gem, 0}};
  for (int index = 0; const auto& [way, item, price] : ways) {
    own(item, 1);
    frames(1);
    const Pen& pen = window().pen(index++);
    click(pen.object());
    click(*pen.object().findDeep(way));
    frames(1.5f);
    EXPECT_EQ(pen.statusValue, Pen::Done) << way;
    EXPECT_EQ(has(item), 1 - price) << way;
  }
  click(window().pen(0).object());
  frames(1);
  feed({0});
  own(gem, 0);
  click(window().pen(0).object());
  click("currency");
  EXPECT_TRUE(seen("余额不足"));
}

// The clock says so before the server does.
TEST_F(Farm, WhatHasFinishedOffersEggsAndNoTime) {
  own(chickenFeed, 1);
  enter(Type::danjichang);
  feed({0});
  click(window().pen(0).object());
  const Ref<SceneObject> hurry = window().pen(0).object().findDeep("currency");
  const Text& price = *hurry->inChildren<Text>().at(0);
  ASSERT_EQ(price.text(), "1");
  server.setDelay(3);
  ASSERT_TRUE(until([&] { return !hurry->activeInScene() || price.text() != "1"; }, 70));
  EXPECT_FALSE(hurry->activeInScene());
  const int eggs = has(egg);
  click(window().pen(0).object());
  click("close");
  ASSERT_TRUE(until([&] { return has(egg) > eggs; }, 10));
  EXPECT_TRUE(seen("GetItem")) << "also who has left the farm sees what he gets";
}

TEST_F(Farm, FeedIsCountedDownOnASlowLine) {
  own(chickenFeed, 5);
  enter(Type::danjichang);
  server.setDelay(3);
  for (const int pen : {0, 1, 2}) feed({pen});
  for (float time = 0; time < 9; time += step) {
    ASSERT_EQ(has(chickenFeed), 2) << "after " << time;
    frames();
  }
  EXPECT_THAT(states(), ElementsAre(Pen::Making, Pen::Making, Pen::Making, Pen::Locked, Pen::Locked));
  click(window().pen(1).object());
  click("currency");
  EXPECT_FALSE(seen("currency")) << "it is paid";
}

TEST_F(Farm, AVideoMayLastLongerThanTheAnimalEats) {
  own(chickenFeed, 1);
  enter(Type::danjichang);
  feed({0});
  click(window().pen(0).object());
  DesktopPhone::chooseBy(nullptr);
  click(*window().pen(0).object().findDeep("video"));
  frames(62);
  ASSERT_EQ(states()[0], Pen::Done);
  click("看完了");
  frames(1);
  EXPECT_EQ(player.of<Videos>().left[AdManager::AdModule::SpeedUp], 5) << "it has brought nothing";
  const int eggs = has(egg);
  click(window().pen(0).object());
  frames(1);
  EXPECT_EQ(has(egg), eggs + 1);
}

// The lesson speaks of the first pen, and he has left the farm in the middle of it.
TEST_F(Farm, WhoHasLeftTheLessonChoosesHisPenHimself) {
  constexpr int lesson = 2, hurries = 10;
  own(chickenFeed, 3);
  enter(Type::danjichang);
  feed({0, 1});
  Guide::guidelist[lesson] = hurries;
  Guide::instance->showGuide(lesson, hurries);
  frames(1);
  window().close();
  frames(1);
  ASSERT_TRUE(Guide::teaches(lesson) && !Guide::guiding);
  enter(Type::danjichang);
  click(window().pen(1).object());
  const Ref<SceneObject> hurry = window().pen(1).object().findDeep("currency");
  EXPECT_TRUE(hurry->activeInScene());
  feed({2});  // and the server tells anew how all stand
  EXPECT_TRUE(hurry->activeInScene());
}

TEST_F(Farm, WhoIsToLeaveTheLessonMayTakeTheOtherEggsBefore) {
  constexpr int lesson = 2, leaves = 12;
  own(chickenFeed, 2);
  enter(Type::danjichang);
  feed({0, 1});
  Guide::guidelist[lesson] = leaves;
  Guide::instance->showGuide(lesson, leaves);
  frames(120);
  ASSERT_TRUE(Guide::awaits(Act::Closed, WindowType::Breed));
  ASSERT_EQ(window().pen(1).statusValue, Pen::Done);
  click(window().pen(1).object());
  frames(1);
  EXPECT_EQ(window().pen(1).statusValue, Pen::Idle);
}

TEST_F(Farm, OneMorePenCanBeBought) {
  own(gold, 59);
  enter(Type::danjichang);
  click(window().pen(3).object());
  EXPECT_TRUE(seen("余额不足"));
  own(gold, 60);
  click(window().pen(4).object());
  EXPECT_FALSE(seen("是否消耗60金币拓展")) << "the one before it carries the price";
  click(window().pen(3).object());
  EXPECT_TRUE(seen("是否消耗60金币拓展"));
  click("btnConfirm");
  frames(0.5f);
  EXPECT_TRUE(seen("拓展成功"));
  EXPECT_EQ(has(gold), 0);
  EXPECT_THAT(states(), ElementsAre(Pen::Idle, Pen::Idle, Pen::Idle, Pen::Idle, Pen::Locked));
}

// What the server refuses can be collected later.
TEST_F(Farm, NothingIsTakenIntoAFullWarehouse) {
  own(chickenFeed, 1);
  enter(Type::danjichang);
  feed({0});
  frames(62);
  const int eggs = has(egg), capacity = std::exchange(player.of<Bag>().capacity, 0);
  click(window().pen(0).object());
  frames(0.3f);
  EXPECT_TRUE(seen("仓库已满，请先整理"));
  EXPECT_EQ(states()[0], Pen::Done);
  player.of<Bag>().capacity = capacity;
  frames(1);
  click(window().pen(0).object());
  frames(0.5f);
  EXPECT_EQ(has(egg), eggs + 1);
}

TEST_F(Farm, ABrokenLineHidesNothing) {
  own(chickenFeed, 3);
  enter(Type::danjichang);
  server.game().silent = true;
  feed({0});
  server.game().silent = false;
  command("drop");
  const auto connected = [] { return Net::Connection::socket()->isConnected(); };
  ASSERT_TRUE(until([&] { return !connected(); }, 15) && until(connected, 15));
  frames(5);
  EXPECT_EQ(has(chickenFeed), 3) << "it never arrived";
  feed({0});
  EXPECT_EQ(states()[0], Pen::Making);
  EXPECT_EQ(has(chickenFeed), 2);
}

TEST_F(Farm, ALevelUpTakesTheFeedOutOfTheHand) {
  own(chickenFeed, 3);
  enter(Type::danjichang);
  const Vec2 from = onScreen(part("icon"));
  Input::touch(0, TouchPhase::Began, from);
  frames();
  Input::touch(0, TouchPhase::Moved, from + Vec2{60, 60});
  frames();
  ASSERT_TRUE(BreedManager::currentProduce);
  command("level 13");
  EXPECT_FALSE(BreedManager::currentProduce);
  EXPECT_FALSE(window().object().active());
}

TEST_F(Farm, EachKindHasItsOwnAnimals) {
  const std::tuple<int, const char*, int> kinds[] = {{Type::danjichang, "hen", chickenFeed},
                                                     {Type::nainiuchang, "", 2003},
                                                     {Type::yangzhuchang, "pig", 2004},
                                                     {Type::roujichang, "rooster", 2005},
                                                     {Type::yangyangchang, "sheep", 2006}};
  player.of<Profile>().level = 20;
  for (const auto& [type, skin, food] : kinds) {
    own(food, 2);
    MainButtonUi::_instance->openBreed(Manager::buildingforTypeDic.at(type), nullptr);
    frames(1.5f);
    feed({0, 1});
    Figure& animal = *window().pen(0).object().inChildren<Figure>().at(0);
    EXPECT_EQ(animal.skin, skin);
    EXPECT_EQ(has(food), 0);
    const bool hasEnoughAtHalf = type >= Type::yangzhuchang;
    EXPECT_EQ(animal.playing(), hasEnoughAtHalf ? "animation/making_a" : "animation/making");
    frames(hasEnoughAtHalf ? 155 : 1);
    if (hasEnoughAtHalf) EXPECT_EQ(animal.playing(), "animation/making_b") << type;
    picture("farm_" + std::to_string(type));
    MainButtonUi::_instance->closeBreed();
    frames(1);
  }
}

namespace {

void enterFarm(SpendsOnce& town) {
  town.visit(Type::danjichang);
}
SceneObject& firstPen() {
  return BreedManager::instance->pen(0).object();
}
void feedFirst(SpendsOnce& town) {
  const SceneObject &feed = *BreedManager::instance->object().findDeep("icon"), &pen = firstPen();
  const Canvas& canvas = *feed.inParents<Canvas>();
  const Vec2 from = canvas.toScreen(feed.worldRect().center());
  town.drag(from, canvas.toScreen(pen.worldRect().center()) - from);
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(
    Farm, SpendsOnce,
    testing::Values(SpendingButton{"Feed", MSG::BuildingSynthesisReq, enterFarm, "蛋鸡场", &feedFirst},
                    SpendingButton{"BuyTime", MSG::BuildingAccelerateReq,
                                   [](SpendsOnce& town) {
                                     enterFarm(town);
                                     feedFirst(town);
                                   },
                                   "蛋鸡场",
                                   [](SpendsOnce& town) {
                                     town.click(firstPen());
                                     if (town.seen("currency")) town.click("currency");
                                   }},
                    SpendingButton{"Collect", MSG::BuildingSynthesisCollectReq,
                                   [](SpendsOnce& town) {
                                     enterFarm(town);
                                     feedFirst(town);
                                     town.frames(62);
                                   },
                                   "蛋鸡场", [](SpendsOnce& town) { town.click(firstPen()); }}),
    SpendsOnce::name);
