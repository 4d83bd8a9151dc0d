// A factory from inside, as the player uses it.
#include "core/tables/production.h"
#include "core/timeText.h"
#include "core/tip.h"
#include "engine/desktopPhone.h"
#include "engine/figure.h"
#include "engine/image.h"
#include "engine/scripts.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "inventory/SkipItemUI.h"
#include "net/awaited.h"
#include "net/msg.h"
#include "production/FactoryItemManager.h"
#include "production/FactoryManager.h"
#include "production/FactoryOverItem.h"
#include "production/FactoryProduceIcon.h"
#include "production/FactoryStuffManager.h"
#include "production/FactorySwitch.h"
#include "production/Machine.h"
#include "production/PlantManager.h"
#include "production/SpeedUpTip.h"
#include "server/buffs.h"
#include "server/items.h"
#include "server/player.h"
#include "tests/support/spending.h"
#include "ui/WindowManager.h"

using Type = BuildingType;
using Manager = UBuildingManager;
using testing::Each;
using testing::ElementsAre;

class Factory : public InTown {
 protected:
  static constexpr int gem = 1, voucher = 8001, wheat = 1001, corn = 1002, egg = 3001, flour = 4001,
                       bread = 4002, popcorn = 4003, cake = 4012;

  static int has(int item) { return InventoryManager::inquireAmount(item); }
  static FactoryManager& window() { return *FactoryManager::instance; }
  static SceneObject& part(const char* name) { return *window().object().findDeep(name); }

  void enter(int type) {
    const Ref<UBuilding> factory = Manager::buildingforTypeDic.at(type);
    goTo(factory);
    tap(*factory);
    ASSERT_TRUE(until([] { return FactoryManager::instance && window().object().active(); }, 3));
    frames(1.2f);
  }

  static Vec2 onScreen(const SceneObject& object) {
    return object.inParents<Canvas>()->toScreen(object.worldRect().center());
  }
  static FactoryProduceIcon& product(int item) {
    for (FactoryProduceIcon* icon : window().object().inChildren<FactoryProduceIcon>())
      if (icon->id == item) return *icon;
    throw std::runtime_error("it isn't in the list");
  }
  void pull(int item, Vec2 way) { drag(onScreen(product(item).object()), way); }
  void make(int item) { pull(item, {20, 400}); }

  // What its places do, from the machine on.
  static std::vector<int> queue() {
    std::vector<int> states;
    for (FactoryItemManagerPlus* place : window().object().inChildren<FactoryItemManagerPlus>())
      place->type().is(Class::of<Machine>()) ? states.insert(states.begin(), place->statusValue)
                                             : states.insert(states.end(), place->statusValue);
    return states;
  }
  static std::vector<Ref<FactoryOverItem>> shelf() {
    std::vector<Ref<FactoryOverItem>> products;
    for (FactoryOverItem* product : window().object().inChildren<FactoryOverItem>())
      products.push_back(product);
    return products;
  }
  void sweepShelf() {
    const Vec2 from = onScreen(shelf().front()->object()), to = onScreen(shelf().back()->object());
    drag(from, to - from + Vec2{1, 0});
  }
  size_t asked(const std::string& message) const {
    return size_t(std::ranges::count_if(
        log, [&](const std::string& line) { return line.find("发送消息：" + message) != line.npos; }));
  }
};

TEST_F(Factory, MakesWhatIsDraggedOntoTheMachine) {
  enter(Type::shipinjiagongchang);
  picture("factory");
  make(flour);
  EXPECT_EQ(has(wheat), 9);
  EXPECT_NEAR(std::stoi(part("timeUI").get<Text>()->text()), 28, 1) << "with the buffs of a newcomer";
  make(bread);
  make(popcorn);
  EXPECT_THAT(queue(), ElementsAre(Machine::Making, Machine::Waiting, Machine::Waiting, Machine::Locked));
  picture("factory_busy");
  make(flour);
  EXPECT_TRUE(seen("生产队列已满"));
  EXPECT_EQ(has(wheat), 9);

  frames(95);
  EXPECT_THAT(queue(), ElementsAre(Machine::Making, Machine::Empty, Machine::Empty, Machine::Locked));
  ASSERT_EQ(shelf().size(), 2u);
  picture("factory_finished");
  const int flours = has(flour), breads = has(bread), experience = player.of<Profile>().experience;
  sweepShelf();
  EXPECT_TRUE(shelf().empty());
  EXPECT_EQ(has(flour), flours + 1);
  EXPECT_EQ(has(bread), breads + 1);
  EXPECT_GT(player.of<Profile>().experience, experience);
}

TEST_F(Factory, OnlyProductsPulledUpAreMade) {
  const int before = has(wheat);
  enter(Type::shipinjiagongchang);
  const Vec2 place = onScreen(product(flour).object());
  for (const Vec2 way : {Vec2{0, 50}, Vec2{300, 50}, Vec2{0, -200}}) {
    pull(flour, way);
    EXPECT_EQ(has(wheat), before) << way.x << ", " << way.y;
    EXPECT_EQ(onScreen(product(flour).object()), place) << "a short list isn't pulled along";
  }
  pull(flour, {-300, 200});
  EXPECT_LT(has(wheat), before) << "straight to the machine";
  click("close");
  frames(1);
  Tarn::UserData::level = 3;
  enter(Type::shipinjiagongchang);
  EXPECT_TRUE(seen("4级解锁"));
  make(bread);
  EXPECT_THAT(queue(), ElementsAre(Machine::Making, Machine::Empty, Machine::Empty, Machine::Locked));
}

TEST_F(Factory, WhatIsMissingCanBeBought) {
  enter(Type::shipinjiagongchang);
  command("item 1001 -10");
  make(flour);
  frames(0.5f);
  EXPECT_TRUE(seen("材料不足"));
  EXPECT_FALSE(FactoryManager::currentProduce);
  picture("factory_missing");
  click("Buy");
  frames(1);
  EXPECT_EQ(has(wheat), 3);
  make(flour);
  EXPECT_EQ(has(wheat), 0);
  EXPECT_EQ(queue().front(), Machine::Making);
}

TEST_F(Factory, NothingIsTakenIntoAFullWarehouse) {
  enter(Type::shipinjiagongchang);
  make(flour);
  make(flour);
  frames(62);
  Tarn::UserData::itemBagNum = InventoryManager::nowtotalnum + 1 - Tarn::UserData::itemBagNumTemp;
  const int before = has(flour);
  sweepShelf();
  EXPECT_TRUE(wasTold("仓库已满，请先整理"));
  EXPECT_EQ(has(flour), before + 1);
  EXPECT_EQ(shelf().size(), 1u);
}

// What the client thinks and what the server knows may differ.
TEST_F(Factory, WhatIsRefusedIsTakenBack) {
  enter(Type::shipinjiagongchang);
  player.of<Bag>().items[wheat].num = 1;
  ASSERT_EQ(has(wheat), 12);
  make(flour);
  frames(1);
  EXPECT_EQ(has(wheat), 1);
  EXPECT_EQ(queue().front(), Machine::Empty);

  command("item 1001 11");
  server.game().silent = true;
  make(flour);
  server.game().silent = false;
  EXPECT_EQ(queue().front(), Machine::Making);
  frames(4);
  EXPECT_EQ(has(wheat), 12);
  EXPECT_EQ(queue().front(), Machine::Empty);
}

// The answer to the opening comes in between.
TEST_F(Factory, WhatIsRefusedLateIsTakenBack) {
  server.setDelay(3);
  enter(Type::shipinjiagongchang);
  player.of<Bag>().items[wheat].num = 1;
  make(flour);
  frames(8);
  EXPECT_EQ(has(wheat), 1);
}

// Each answer knows less than what the player has done since.
TEST_F(Factory, WhatIsOrderedStaysInTheQueueOnASlowLine) {
  enter(Type::shipinjiagongchang);
  server.setDelay(3);
  for (int i = 0; i < 3; ++i) make(flour);
  for (float time = 0; time < 9; time += step) {
    ASSERT_THAT(queue(), ElementsAre(Machine::Making, Machine::Waiting, Machine::Waiting, Machine::Locked))
        << "after " << time;
    ASSERT_EQ(has(wheat), 3) << "after " << time;
    frames();
  }
  EXPECT_EQ(player.of<Bag>().count(wheat), 3);
}

TEST_F(Factory, ProductsAreTakenOneAfterTheOtherOnASlowLine) {
  enter(Type::shipinjiagongchang);
  for (const int item : {flour, bread, popcorn}) make(item);
  ASSERT_TRUE(until([] { return shelf().size() == 3; }, 250));
  const auto owned = [&](int item) { return int(player.of<Bag>().count(item)); };
  const int flours = owned(flour), breads = owned(bread), popcorns = owned(popcorn);
  server.setDelay(2);
  tapOn(onScreen(shelf()[1]->object()), 2);  // what lay behind it moves up
  ASSERT_EQ(shelf().size(), 1u);
  make(flour);
  for (float time = 0; time < 8; time += step) {
    ASSERT_EQ(shelf().size(), 1u) << "after " << time;
    ASSERT_EQ(queue().front(), Machine::Making) << "after " << time;
    frames();
  }
  EXPECT_THAT((std::vector{owned(flour), owned(bread), owned(popcorn)}),
              ElementsAre(flours, breads + 1, popcorns + 1));

  player.of<Bag>().capacity = 0;
  tapOn(onScreen(shelf()[0]->object()), 1);
  EXPECT_TRUE(shelf().empty());
  frames(4);
  EXPECT_EQ(shelf().size(), 1u) << "the server has no room for it";
}

TEST_F(Factory, WhoComesBackFindsWhatHeHasDoneOnASlowLine) {
  enter(Type::shipinjiagongchang);
  make(bread);
  ASSERT_TRUE(until([] { return shelf().size() == 1; }, 250));
  server.setDelay(6);
  tapOn(onScreen(shelf()[0]->object()), 1);
  for (int i = 0; i < 2; ++i) make(flour);
  click("close");
  frames(1);
  enter(Type::shipinjiagongchang);
  for (int i = 0; i < 2; ++i) make(flour);  // one is too many
  for (float time = 0; time < 12; time += step) {
    ASSERT_TRUE(shelf().empty()) << "after " << time;
    ASSERT_THAT(queue(), ElementsAre(Machine::Making, Machine::Waiting, Machine::Waiting, Machine::Locked))
        << "after " << time;
    frames();
  }
  EXPECT_EQ(has(wheat), player.of<Bag>().count(wheat));
}

// As when its disk is full.
TEST_F(Factory, AnOrderIsDroppedByAServerThatRefusesEverything) {
  enter(Type::shipinjiagongchang);
  server.game().silent = true;
  make(flour);
  protocol::TipRes refusal;
  refusal.set_id(Tip::notSaved);
  for (int request = 0; request < 2; ++request) push(refusal);  // for the order, and for what is left
  EXPECT_EQ(queue()[0], Machine::Empty);
}

TEST_F(Factory, EachFactoryGrowsByItself) {
  server.setDelay(3);
  for (const int type : {Type::shipinjiagongchang, Type::gaodianfang}) {
    MainButtonUi::_instance->openFactory(Manager::buildingforTypeDic.at(type), nullptr);
    frames(1.5f);
    click("lockNode");
    EXPECT_TRUE(seen("btnConfirm")) << "another one may be growing";
    click("btnConfirm");
  }
}

TEST_F(Factory, WhoLooksIntoAnotherOneMeanwhilePaysOnce) {
  enter(Type::shipinjiagongchang);
  for (const int item : {flour, popcorn, flour}) make(item);
  server.setDelay(5);
  for (int times = 0; times < 2; ++times)
    for (const int type : {Type::shipinjiagongchang, Type::gaodianfang}) {
      MainButtonUi::_instance->openFactory(Manager::buildingforTypeDic.at(type), nullptr);
      pass(0.8f);
      for (const char* button : {"lockNode", "btnConfirm", "btnSpeedUp", "currency"})
        if (seen(button)) click(button);
    }
  EXPECT_EQ(asked("BuildingUpgradeReq"), 2u) << "one for each";
  EXPECT_EQ(asked("BuildingAccelerateReq"), 1u) << "the second would be for the next order";
}

// Else a line that breaks afterwards would close whatever panel is open by then.
TEST_F(Factory, TimeThatWasPaidIsInNoDoubtOnceItIsAnswered) {
  const auto inDoubt = [] { return Net::Awaited::any(*Net::Connection::socket()); };
  enter(Type::shipinjiagongchang);
  make(flour);
  server.setDelay(1);
  for (const char* button : {"btnSpeedUp", "currency"}) click(button);
  EXPECT_TRUE(inDoubt());
  pass(1.2f);
  EXPECT_FALSE(inDoubt());
}

// What it changes is no news in each frame, and leaves what the player starts meanwhile.
TEST_F(Factory, AScriptMayChangeWhatIsShown) {
  Scripts scripts;
  scripts.run(R"(hotfix('FactoryManager.updateFactory(Shared<BuildingFactoryRes>)',
                        function(self, data) original(self, data:Clone()) end))",
              "test");
  enter(Type::shipinjiagongchang);
  server.setDelay(3);
  make(flour);
  frames(0.5f);
  EXPECT_EQ(queue().front(), Machine::Making);
}

TEST_F(Factory, AFullShelfStopsTheMachine) {
  enter(Type::shipinjiagongchang);
  command("item 1001 9");
  for (int i = 0; i < 7; ++i) {
    make(flour);
    frames(30);
  }
  frames(5);
  EXPECT_EQ(shelf().size(), 6u);
  EXPECT_EQ(queue().front(), Machine::Making);
  const size_t before = asked("BuildingSynthesisShowReq");
  frames(20);
  EXPECT_LE(asked("BuildingSynthesisShowReq"), before + 1) << "asking again changes nothing";
  sweepShelf();
  EXPECT_EQ(shelf().size(), 1u) << "what was in the machine has room now";
}

TEST_F(Factory, TimeCanBeBought) {
  enter(Type::shipinjiagongchang);
  DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });  // to the end
  const std::tuple<const char*, int, int> ways[] = {
      {"currency", gem, 1}, {"repayObj", voucher, 1}, {"video", gem, 0}};
  for (const auto& [way, item, price] : ways) {
    const int before = has(item);
    const size_t finished = shelf().size();
    make(flour);
    click("btnSpeedUp");
    frames(0.3f);
    picture("factory_speedUp");
    click(way);
    frames(1.5f);
    EXPECT_EQ(shelf().size(), finished + 1) << way;
    EXPECT_EQ(has(item), before - price) << way;
  }
  command("item 1 -" + std::to_string(has(gem)));
  make(flour);
  click("btnSpeedUp");
  click("currency");
  EXPECT_TRUE(seen("余额不足"));
}

TEST_F(Factory, WhatIsReadyCostsNothingMore) {
  enter(Type::shipinjiagongchang);
  make(flour);
  make(popcorn);
  click("btnSpeedUp");
  const int64_t end = FactoryManager::currentData->synthesisdata().endtime();
  ASSERT_TRUE(until([&] { return server.millis() >= end; }, 60));
  ASSERT_TRUE(seen("currency"));
  const int gems = has(gem);
  click("currency");
  frames(1);
  EXPECT_EQ(has(gem), gems) << "he has seen the price of the flour, not that of the popcorn";
  EXPECT_EQ(queue().front(), Machine::Making);
}

// Another window may be open by its end.
TEST_F(Factory, AVideoBuysTimeWhereItWasWatched) {
  const auto look = [this](int type) {
    MainButtonUi::_instance->openFactory(Manager::buildingforTypeDic.at(type), nullptr);
    frames(2);
  };
  enter(Type::shipinjiagongchang);
  make(flour);
  click("btnSpeedUp");
  DesktopPhone::chooseBy(nullptr);
  click("video");
  frames(0.5f);
  look(Type::siliaochang);
  click("看完了");
  frames(1);
  look(Type::shipinjiagongchang);
  EXPECT_EQ(shelf().size(), 1u);
}

TEST_F(Factory, AVideoMayLastLongerThanTheWork) {
  enter(Type::shipinjiagongchang);
  make(flour);
  click("btnSpeedUp");
  DesktopPhone::chooseBy(nullptr);
  click("video");
  ASSERT_TRUE(until([] { return shelf().size() == 1; }, 120));
  click("看完了");
  frames(1);
  EXPECT_FALSE(seen("找不到这座建筑"));
  make(flour);
  EXPECT_EQ(queue().front(), Machine::Making);
}

TEST_F(Factory, AClawBringsOneMorePlace) {
  enter(Type::shipinjiagongchang);
  click("lockNode");
  EXPECT_TRUE(seen("是否消耗2宝石拓展"));
  click("btnConfirm");
  frames(0.8f);
  picture("factory_claw");
  EXPECT_EQ(has(gem), 298);
  make(flour);
  EXPECT_EQ(has(wheat), 12) << "not meanwhile";
  frames(4);
  EXPECT_THAT(queue(),
              ElementsAre(Machine::Empty, Machine::Empty, Machine::Empty, Machine::Empty, Machine::Locked));
  picture("factory_larger");

  // The window may close in the middle of it.
  click("lockNode");
  click("btnConfirm");
  frames(0.6f);
  click("close");
  frames(1);
  enter(Type::shipinjiagongchang);
  EXPECT_EQ(queue().size(), 6u);
  EXPECT_EQ(part("pawNode").childCount(), 0);
  make(flour);
  EXPECT_EQ(has(wheat), 9);

  command("item 1 -" + std::to_string(has(gem)));
  click("lockNode");
  EXPECT_TRUE(seen("余额不足"));
}

TEST_F(Factory, ALevelUpTakesTheProductOutOfTheHand) {
  enter(Type::shipinjiagongchang);
  make(flour);
  frames(30);
  const Vec2 from = onScreen(product(flour).object());
  Input::touch(0, TouchPhase::Began, from);
  frames();
  for (const float way : {60.f, 200.f}) {
    Input::touch(0, TouchPhase::Moved, from + Vec2{0, way});
    frames();
  }
  picture("factory_drag");
  ASSERT_TRUE(FactoryManager::currentProduce);
  command("level 13");
  EXPECT_FALSE(FactoryManager::currentProduce);
  EXPECT_FALSE(window().object().active());
  Input::touch(0, TouchPhase::Ended, from + Vec2{0, 200});
  frames(1);
  EXPECT_EQ(has(wheat), 9) << "nothing more was begun";
}

TEST_F(Factory, TellsWhatBuffsHaveSaved) {
  enter(Type::shipinjiagongchang);
  make(bread);
  EXPECT_TRUE(wasTold("生产时间减少3秒"));
}

TEST_F(Factory, EachKindHasItsOwnLooks) {
  const auto looks = [&](int type) {
    MainButtonUi::_instance->openFactory(Manager::buildingforTypeDic.at(type), nullptr);
    frames(1.5f);
    const std::string skin = window().factorySwitch->machineObject->inChildren<Figure>().at(0)->skin;
    return skin + " " + part("titleBoard").get<Image>()->sprite->name;
  };
  const std::string food = looks(Type::shipinjiagongchang);
  EXPECT_TRUE(seen("食品加工厂"));
  EXPECT_EQ(looks(Type::fengmijiagongchang), food);
  EXPECT_TRUE(seen("蜂蜜加工厂"));
  EXPECT_NE(looks(Type::gaodianfang), food);
  picture("factory_cakes");
  Manager::buildingforTypeDic.at(Type::gaodianfang)->modelTheme = 3;
  EXPECT_EQ(looks(Type::gaodianfang), "gaodianfang btwz") << "no theme has been drawn for it";
}

TEST_F(Factory, ALongListIsScrolled) {
  Tarn::UserData::level = 20;
  auto& recipes = *SynthesisJsonData::dataBuildingDic.get(Type::siliaochang);
  recipes.push_back(recipes.front());  // one more than there is room for
  enter(Type::siliaochang);
  const ScrollView& list = *part("scrollRect").get<ScrollView>();
  EXPECT_FALSE(part("left").active());
  picture("factory_list");
  click(part("right"));
  frames(0.5f);
  EXPECT_EQ(list.position().x, 1);
  EXPECT_FALSE(part("right").active());
  pull(2004, {400, 10});
  frames(1);
  EXPECT_EQ(list.position().x, 0);
  EXPECT_EQ(queue().front(), Machine::Empty);
}

TEST_F(Factory, MaterialsLeadToWhereTheyAreMade) {
  const auto get = [&](int factory, int wanted, int material) {
    MainButtonUi::_instance->openFactory(Manager::buildingforTypeDic.at(factory), nullptr);
    frames(1.5f);
    product(wanted).OpenSkipUI();
    frames(0.8f);
    picture("factory_recipe");
    for (FactoryStuffManager* line : SkipItemUI::instance->object().inChildren<FactoryStuffManager>())
      if (line->itemId == material) click(*line->object().find("get"));
    frames(1.5f);
    EXPECT_FALSE(SkipItemUI::instance->object().active());
  };
  get(Type::gaodianfang, cake, flour);
  EXPECT_TRUE(seen("食品加工厂"));
  get(Type::shipinjiagongchang, popcorn, corn);
  EXPECT_FALSE(window().object().active());
  EXPECT_TRUE(PlantManager::_instance && PlantManager::_instance->object().active());
  MainButtonUi::_instance->closePlant();
  get(Type::gaodianfang, cake, egg);
  EXPECT_TRUE(MainButtonUi::Window[WindowType::Breed]->object().active());
  MainButtonUi::_instance->closeBreed();

  get(Type::shipinjiagongchang, bread, flour);
  EXPECT_TRUE(wasTold("这里就可以制作"));
  Manager::buildingforTypeDic.erase(Type::shipinjiagongchang);
  get(Type::gaodianfang, cake, flour);
  EXPECT_TRUE(wasTold("请先建造食品加工厂"));
}

// For windows in which each place tells everything.
TEST_F(Factory, ACellOfItsOwnDoesTheSame) {
  enter(Type::shipinjiagongchang);
  make(flour);
  FactoryItemManager& cell =
      *copy(*Assets::prefab("Prefab/UI/Factory/Cell.prefab"), &window().object()).get<FactoryItemManager>();
  const int id = window().operaBuilding->id;
  const SynthesisData job = Manager::building(id)->factoryData->synthesisdata();
  cell.init(flour, Machine::Making, id);
  cell.initState(0, Machine::Making, job.starttime() / 1000, job.endtime() / 1000);
  frames(0.5f);
  EXPECT_TRUE(seen("制作中"));
  picture("factory_cell");
  const int gems = has(gem);
  click(*cell.object().find("speedUpNode"));
  frames(0.5f);
  EXPECT_EQ(has(gem), gems - 1);
  EXPECT_EQ(shelf().size(), 1u);

  const int before = has(flour);
  cell.init(flour, FactoryItemManager::Finished, id);
  click(cell.object());
  frames(0.5f);
  EXPECT_EQ(has(flour), before + 1);
  cell.init(-1, Machine::Locked, id);
  cell.updateUnlockdata(gem, 2);
  click(cell.object());
  frames(1);
  EXPECT_TRUE(seen("是否消耗2宝石拓展"));
}

TEST(FactoryTexts, SayWhatIsLeft) {
  for (const auto& [seconds, text] : std::map<int, std::string>{
           {1, "1秒"}, {125, "2分钟5秒"}, {3600, "1小时0秒"}, {7205, "2小时5秒"}, {7265, "2小时1分钟"}})
    EXPECT_EQ(countdown(seconds, {.days = nullptr}), text);
  for (const auto& [seconds, text] :
       std::map<int, std::string>{{59, "59 秒"}, {3599, "59 分钟"}, {3600, "1 小时"}})
    EXPECT_EQ(largestPart(seconds, Machine::units), text);
}

namespace {

// With something in the machine that takes its time.
void enterBusyFactory(SpendsOnce& town) {
  constexpr int cake = 4012;
  town.visit(Type::gaodianfang);
  const FactoryManager& window = *FactoryManager::instance;
  for (FactoryProduceIcon* icon : window.object().inChildren<FactoryProduceIcon>())
    if (icon->id == cake)
      town.drag(icon->object().inParents<Canvas>()->toScreen(icon->object().worldRect().center()), {0, 400});
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(
    Factory, SpendsOnce,
    testing::Values(SpendingButton{"BuyTime", MSG::BuildingAccelerateReq, enterBusyFactory, "btnSpeedUp",
                                   [](SpendsOnce& town) {
                                     town.click("btnSpeedUp");
                                     town.frames(0.3f);
                                     if (town.seen("currency")) town.click("currency");
                                   }},
                    SpendingButton{"Collect", MSG::BuildingSynthesisCollectReq,
                                   [](SpendsOnce& town) {
                                     enterBusyFactory(town);
                                     town.click("btnSpeedUp");
                                     town.frames(0.3f);
                                     town.click("currency");
                                     town.frames(1.5f);
                                   },
                                   "close",
                                   [](SpendsOnce& town) {
                                     if (town.seen("product")) town.click("product");
                                   }},
                    SpendingButton{"Expand", MSG::BuildingUpgradeReq,
                                   [](SpendsOnce& town) { town.visit(Type::gaodianfang); }, "lockNode",
                                   [](SpendsOnce& town) {
                                     town.click("lockNode");
                                     town.frames(0.3f);
                                     if (town.seen("btnConfirm")) town.click("btnConfirm");
                                   }}),
    SpendsOnce::name);
