// Heroes, as the player meets them: drawn out of a gift, looked through, fed and raised.
#include "badges/RedDotDataMgr.h"
#include "core/AssetsManager.h"
#include "engine/camera.h"
#include "engine/figure.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroSpineManager.h"
#include "hero/HeroUpgrade.h"
#include "hero/heroCellNode.h"
#include "net/ClientSocket.h"
#include "server/heroes.h"
#include "server/items.h"
#include "tests/support/town.h"

class Heroes : public InTown {
 protected:
  static constexpr int ticket = 4, jewel = 1, farmer = 101, cook = 102, pilot = 111, farmerPiece = 24101;
  static constexpr int snack = 3101, lunch = 3102;

  double held(int item) { return player.of<Bag>().count(item); }
  void open(const std::string& button) {
    click(button);
    frames(1);
  }
  void comes(int model, int count = 1) {
    Reply reply(server);
    hire(player, model, count, reply);
  }
  static std::vector<std::string> listed() {
    std::vector<std::string> names;
    for (const heroCellNode* cell : HeroManagerPlus::instance->object().inChildren<heroCellNode>())
      names.push_back(cell->object().findDeep("nameText")->get<Text>()->text());
    return names;
  }
  static std::string text(const std::string& name) { return seen(name)->get<Text>()->text(); }
};

TEST_F(Heroes, TenAreDrawnAndFoundInTheList) {
  open("招募");
  picture("hero_employ");
  open("奖池预览");
  picture("hero_pool");
  open("close");
  click("招募十次");
  frames(0.5f);
  picture("hero_shaking");
  frames(1.2f);
  picture("hero_dealt");

  std::vector<std::string> introduced;
  for (int i = 0; i < 200 && !seen("收下"); ++i) {
    frames(0.1f);
    if (i == 14) picture("hero_turning");
    if (!seen("欢迎你")) continue;
    frames(1);
    introduced.push_back(text("newName"));
    picture("hero_new");
    click("欢迎你");
    frames(0.5f);
  }
  picture("hero_drawn");
  EXPECT_EQ(held(ticket), 2);
  EXPECT_GE(introduced.size(), 1u) << "ten draws bring a hero at least";
  open("收下");
  EXPECT_FALSE(seen("收下"));
  open("close");

  open("伙伴");
  picture("hero_list");
  for (const std::string& name : introduced) EXPECT_THAT(listed(), testing::Contains(name));
}

TEST_F(Heroes, WhoeverLeavesTooEarlyHearsWhatHeHasDrawn) {
  const auto hurried = [&] {
    server.setDelay(3);
    click("招募十次");
    frames(3.2f);
    click("close");
  };
  const auto impatient = [&] {
    click("招募十次");
    frames(2);
    MainButtonUi::_instance->CloseAllWnd();
  };
  const std::pair<const char*, std::function<void()>> cases[] = {{"before the answer has come", hurried},
                                                                 {"before he has seen all cards", impatient}};
  command("item 4 20");
  for (const auto& [when, leaves] : cases) {
    SCOPED_TRACE(when);
    open("招募");
    leaves();
    ASSERT_TRUE(until([] { return bool(seen("获得奖励")); }, 5));
    server.setDelay(0);
    frames(1);
    picture("hero_left");
    click("收下");
    frames(3);
    EXPECT_FALSE(seen("获得奖励"));
    if (seen("太棒了")) click("太棒了");
  }
}

TEST_F(Heroes, APresentRaisesTheLevel) {
  comes(farmer);
  comes(pilot);
  comes(cook, 2);
  open("伙伴");
  EXPECT_THAT(listed(), testing::ElementsAre("飞哥", "田小满", "罗大勺", "罗大勺"));
  click("田小满");
  open("升级");
  picture("hero_levelup");
  click("便当");
  frames(1);
  click("便当");
  frames(1);
  picture("hero_fed");
  EXPECT_EQ(held(lunch), 10);
  open("完成");
  picture("hero_leveled");
  EXPECT_EQ(text("levelTip"), "2级");
  open("detail");
  picture("hero_detail");
  open("close");
  open("筛选");
  picture("hero_filter");
  open("close");
}

TEST_F(Heroes, WithoutHeroesTheListLeadsToTheDraw) {
  open("伙伴");
  picture("hero_empty");
  open("去招募");
  EXPECT_TRUE(seen("招募十次"));
}

TEST_F(Heroes, PiecesRaiseAStar) {
  comes(farmer);
  command("item 24101 10");
  open("伙伴");
  EXPECT_TRUE(seen("canUpdateTag"));
  open("升星");
  picture("hero_star");
  click("confirm");
  frames(1);
  EXPECT_EQ(held(farmerPiece), 0);
  EXPECT_FALSE(seen("提升星级"));
  EXPECT_EQ(HeroManagerPlus::heroInfos.begin()->second->star(), 2);
  EXPECT_FALSE(seen("canUpdateTag"));
  picture("hero_risen");
  frames(1);
  open("太棒了");

  open("升星");
  click("confirm");
  EXPECT_TRUE(seen("所需物品不足"));
}

TEST_F(Heroes, TheNextStarShowsItsOwnPriceAtOnce) {
  comes(farmer);
  command("item 24101 30");
  open("伙伴");
  open("升星");
  EXPECT_TRUE(seen("30/10"));
  server.setDelay(1.5);
  click("confirm");
  ASSERT_TRUE(until([] { return bool(seen("太棒了")); }));
  frames(1.2f);
  click("太棒了");
  frames(0.3f);
  click("升星");
  frames(0.3f);
  picture("hero_next_star");
  EXPECT_TRUE(seen("20/20"));
}

// However fast the player taps, and however late the server answers.
TEST_F(Heroes, APresentIsGivenOnce) {
  comes(pilot);
  open("伙伴");
  open("升级");
  const Ref<SceneObject> present = seen("小点心");
  server.game().silent = true;
  for (int i = 0; i < 3; ++i) click(present);
  server.game().silent = false;
  click(present);
  frames(1);
  EXPECT_EQ(held(snack), 11) << "the server has heard one of them";
}

// The counts go down with the presents and never back, whichever answer comes in between.
TEST_F(Heroes, PresentsAreCountedAsTheyAreGiven) {
  comes(pilot);
  open("伙伴");
  open("升级");
  const Ref<SceneObject> present = seen("小点心")->parent();
  const auto left = [&] { return present->findDeep("count")->get<Text>()->text(); };
  server.setDelay(1.5);
  for (int given = 1; given <= 6; ++given) {
    tapOn(middleOf(*present), 1, 0.1f);
    for (int wait = 0; wait < 12; ++wait, frames()) EXPECT_EQ(left(), str(12 - given));
  }
  for (int wait = 0; wait < 200; ++wait, frames()) EXPECT_EQ(left(), "6");
  EXPECT_EQ(held(snack), 6);
}

// Each new hero introduces himself once; a press opens the cards that are left, and those on them wait in
// line.
TEST_F(Heroes, NewHeroesIntroduceThemselves) {
  constexpr int farmerCard = 21101, cookCard = 21102, pilotCard = 21111;
  open("招募");
  protocol::HeroDrawRes drawn;
  for (const int item :
       {snack, farmerCard, farmerCard, snack, snack, cookCard, snack, farmerPiece, pilotCard})
    drawn.add_rewards()->set_rewardid(item);
  push(drawn);
  ASSERT_TRUE(until([] { return bool(seen("欢迎你")); }, 3));
  EXPECT_EQ(text("newName"), "田小满");
  frames(2);
  click("欢迎你");
  EXPECT_TRUE(until([] { return !seen("欢迎你"); }, 1));
  frames(0.5f);
  click("全部打开");
  frames(2);
  EXPECT_FALSE(seen("back"));
  for (const char* name : {"罗大勺", "飞哥"}) {
    EXPECT_EQ(text("newName"), name);
    click("欢迎你");
    frames(2);
  }
  protocol::GeneralTipRes achieved;
  achieved.set_tiptype(2);
  achieved.set_tipid(12007);
  push(achieved);
  EXPECT_FALSE(seen("太棒了")) << "one feast after the other";
  open("收下");
  EXPECT_FALSE(seen("恭喜获得"));
  open("太棒了");

  push(drawn);
  frames(8);
  EXPECT_TRUE(seen("收下")) << "nobody is new any more";
}

// The button that opens all of them is the one that puts them away.
TEST_F(Heroes, CardsThatAreOpenedAtOnceAreSeen) {
  open("招募");
  protocol::HeroDrawRes drawn;
  for (int i = 0; i < 10; ++i) drawn.add_rewards()->set_rewardid(snack);
  for (const float rhythm : {0.2f, 0.3f, 0.4f, 0.45f}) {
    SCOPED_TRACE(rhythm);
    push(drawn);
    frames(1);
    ASSERT_TRUE(seen("全部打开"));
    tapOn(middleOf(*seen("全部打开")), 3, rhythm);
    ASSERT_TRUE(seen("收下"));
    open("收下");
    EXPECT_FALSE(seen("收下"));
  }
}

TEST_F(Heroes, WhoCannotPayDrawsNothing) {
  player.of<Bag>().items[ticket].num = 0;
  command("item 4 0");
  command("item 1 100");  // 400 gems: enough for one draw, not for ten
  open("招募");
  EXPECT_THAT(seen("ten")->findDeep("label")->get<Text>()->text(), testing::HasSubstr("#e5532c>x450"));
  click("招募十次");
  EXPECT_TRUE(seen("材料不足"));
  frames(4);
  click("招募一次");
  frames(2);
  EXPECT_EQ(held(jewel), 350);
}

TEST_F(Heroes, AFactoryShowsWhoWorksThere) {
  comes(cook);
  const Ref<UBuilding> bakery = *std::ranges::find_if(UBuildingManager::buildingDic, [](const auto& one) {
                                   return one.second->buildingType == 101;
                                 })->second;
  protocol::HeroEnterBuildingReq request;
  request.set_heroid(1);
  request.set_buildingid(bakery->id);
  Net::send(request);
  MainButtonUi::_instance->openFactory(bakery, nullptr);
  frames(2);
  picture("hero_factory");
  EXPECT_EQ(seen("heroImage")->get<Image>()->sprite, AssetsManager::LoadHeroHeadSprite("TX_cook"));
}

// What the tables say of a skill, as the player reads it.
TEST_F(Heroes, SkillsAreSentences) {
  const struct {
    std::vector<std::string> properties;
    int skill, form;
    const char* text;
  } cases[] = {
      {{"speed--1--201--1250"}, 1, -1, "耕地的生产时间减少12.5%"},
      {{"speed--1--201--1205"}, 1, -1, "耕地的生产时间减少12.05%"},
      {{"speed--1--201--300", "speed--1--201--200"}, 1, -1, "耕地的生产时间减少5%"},
      {{"speed--1--201--300", "speed--1--x--200"}, 1, 1, "3%"},
      {{"more--1--201--500"}, 3, -1, "耕地有5%的机会多产出0份"},
      {{"find--1--201--60000:2:1"}, 4, -1, "耕地每60秒额外获得2份作物"},
      {{"find--1--201--60000:2:1"}, 4, 0, "耕地每秒额外获得份作物"},
      {{"speed--1--201--300"}, 99, -1, ""},
  };
  for (const auto& [properties, skill, form, text] : cases)
    EXPECT_EQ(HeroUpgrade::parseSkillDescribe(properties, skill, form, ""), text);
  EXPECT_EQ(HeroUpgrade::parseSkillDescribe({"speed--1--201--100"}, 1, 1, "#17BF53"),
            "<color=#17BF53>1%</color>");
}

TEST_F(Heroes, AnotherPlayerHasOthers) {
  comes(farmer);
  command("item 24101 10");
  open("伙伴");
  open("close");
  EXPECT_FALSE(RedDotDataMgr::Main_Hero_isRead);
  logInAgain(server.of<Accounts>().addReady("another", "secret"));
  EXPECT_TRUE(HeroManagerPlus::heroInfos.empty());
  EXPECT_TRUE(RedDotDataMgr::Main_Hero_isRead);
}

TEST_F(Heroes, AHeldPresentIsGivenAgainAndAgain) {
  comes(farmer);
  open("伙伴");
  open("升级");
  const Ref<SceneObject> present = seen("小点心");
  const Vec2 at = present->inParents<Canvas>()->toScreen(present->worldRect().center());
  Input::touch(0, TouchPhase::Began, at);
  pass(1.05f);
  EXPECT_EQ(held(snack), 12) << "it is sent when the finger has gone";
  EXPECT_EQ(text("level"), "2");
  Input::touch(0, TouchPhase::Ended, at);
  frames(1);
  EXPECT_EQ(held(snack), 12 - 6);
  EXPECT_EQ(HeroManagerPlus::heroFavors.at(farmer)->exp(), 6 * 10 - 50);
}

TEST_F(Heroes, TheListIsSortedAndFiltered) {
  constexpr int student = 104, tailor = 105;
  for (const int hero : {student, tailor, pilot}) comes(hero);
  open("伙伴");
  EXPECT_THAT(listed(), testing::ElementsAre("飞哥", "针线婆婆", "小鹿"));
  open("针线婆婆");
  open("rareSelect");
  EXPECT_THAT(listed(), testing::ElementsAre("小鹿", "针线婆婆", "飞哥"));
  EXPECT_EQ(text("heroName"), "针线婆婆") << "who is chosen stays so";
  open("筛选");
  click(*seen("传奇")->parent());
  open("确定");
  EXPECT_THAT(listed(), testing::ElementsAre("小鹿", "针线婆婆"));
}

// From his card to the celebration; then on to his neighbour.
TEST_F(Heroes, AreRaisedFromTheirCards) {
  comes(farmer);
  comes(cook);
  command("item 24101 30");
  open("伙伴");
  open("管理");
  open("田小满");
  picture("hero_train");
  EXPECT_EQ(text("favorExp"), "<color=#E8633E>0</color>/50");
  EXPECT_TRUE(seen("3星解锁属性"));
  EXPECT_FALSE(seen("lbtn"));

  server.setDelay(2);
  click("升星");
  frames(1);
  click("升星");  // nothing has come of it yet
  ASSERT_TRUE(until([] { return bool(seen("upgradeStars")); }, 4));
  frames(0.5f);
  server.setDelay(0);
  EXPECT_EQ(held(farmerPiece), 20) << "one star is paid";
  picture("hero_celebrated");
  click("太棒了");
  frames(0.5f);
  EXPECT_TRUE(seen("太棒了")) << "it stays for a second";
  frames(1);
  open("太棒了");
  EXPECT_FALSE(seen("upgradeStars"));
  EXPECT_FALSE(seen("2星解锁属性")) << "the window knows his second star";

  open("rbtn");
  EXPECT_EQ(text("heroName"), "罗大勺");
  EXPECT_FALSE(seen("rbtn"));
  open("升星");
  EXPECT_TRUE(seen("所需物品不足"));
}

// News of several heroes come together, and a level-up closes everything while one is celebrated.
TEST_F(Heroes, TheOneWhoHasRisenIsCelebrated) {
  comes(farmer);
  comes(cook);
  open("伙伴");
  open("管理");
  open("罗大勺");
  protocol::HeroInfoUpdataRes changed;
  for (const auto& [id, hero] : HeroManagerPlus::heroInfos) *changed.add_heros() = *hero;
  changed.mutable_heros(1)->set_star(2);
  push(changed);
  frames(1);
  EXPECT_EQ(text("upgradeName"), "罗大勺");
  MainButtonUi::_instance->CloseAllWnd();
  frames(0.5f);
  open("伙伴");
  EXPECT_FALSE(seen("upgradeName") || seen("提升星级"));
}

// On a slow line the player has gone on to another one.
TEST_F(Heroes, WhoHasRisenLeavesThePanelOfAnotherOpen) {
  comes(farmer);
  comes(cook);
  command("item 24101 10");
  open("伙伴");
  open("田小满");
  open("升星");
  server.setDelay(3);
  click("confirm");
  click(seen("starUpNode")->findDeep("close"));
  frames(0.5f);
  click("罗大勺");
  frames(0.3f);
  click("升星");
  ASSERT_FALSE(seen("太棒了"));
  ASSERT_TRUE(until([] { return bool(seen("太棒了")); }));
  server.setDelay(0);
  frames(2);
  picture("hero_celebrated_meanwhile");
  EXPECT_TRUE(seen("提升星级"));
  open("太棒了");
  EXPECT_TRUE(seen("提升星级"));
}

// The filter hides him; his pane goes on telling the truth.
TEST_F(Heroes, AHiddenHeroIsFedAndRaised) {
  comes(farmer);
  comes(pilot);
  command("item 24101 30");
  open("伙伴");
  open("田小满");
  open("筛选");
  click(*seen("优秀")->parent());
  open("确定");
  EXPECT_THAT(listed(), testing::ElementsAre("飞哥"));
  EXPECT_EQ(text("heroName"), "田小满");

  open("升级");
  click("便当");
  frames(1);
  click("便当");
  frames(1);
  open("完成");
  EXPECT_EQ(text("levelTip"), "2级");
  open("升星");
  click("confirm");
  frames(3);
  open("太棒了");
  open("升星");
  EXPECT_TRUE(seen("20/<color=#") || seen("20/20")) << "the price of his third star";
  EXPECT_EQ(HeroManagerPlus::instance->currentHeroMessage->info->star(), 2);
}

// On a slow line the player opens a panel for somebody whom he has just sold.
TEST_F(Heroes, PanelsGoWithTheirHero) {
  comes(farmer);
  open("伙伴");
  open("升级");
  player.of<Roster>().all.clear();
  protocol::HeroInfoDeleteRes sold;
  sold.add_heroid(1);
  push(sold);
  frames(1);
  EXPECT_FALSE(seen("完成"));
  EXPECT_TRUE(seen("去招募"));
}

// Whoever has blinked goes on breathing, in every window.
TEST_F(Heroes, PortraitsBlinkNowAndThen) {
  comes(farmer);
  open("伙伴");
  open("detail");
  for (HeroSpineManager* life : HeroManagerPlus::instance->object().inChildren<HeroSpineManager>()) {
    Figure& portrait = *life->object().get<Figure>();
    EXPECT_TRUE(until([&] { return !portrait.playing(1).empty(); }, 20));
    EXPECT_TRUE(until([&] { return portrait.playing(1).empty(); }, 1));
    EXPECT_EQ(portrait.playing(), "animation/idle");
  }
}

// The star is paid and given, but nobody hears of it until the line is back.
TEST_F(Heroes, AStarIsNotLostWithTheLine) {
  comes(farmer);
  command("item 24101 20");
  open("伙伴");
  open("升星");
  server.setDelay(2);
  click("confirm");
  frames(0.5f);
  server.game().drop();
  server.setDelay(0);
  EXPECT_TRUE(until([] { return HeroManagerPlus::heroInfos.begin()->second->star() == 2; }));
  EXPECT_EQ(held(farmerPiece), 10);
  frames(1);
  EXPECT_FALSE(seen("提升星级")) << "it told the old price";
}

// Nobody knows whether they were drawn until the line is given up.
TEST_F(Heroes, TenAreAskedForOnceOnASilentLine) {
  command("item 4 100");
  open("招募");
  server.game().silent = true;
  const auto line = Net::Connection::socket();
  while (line->isConnected()) open("招募十次");
  EXPECT_EQ(std::ranges::count(log, "发送消息：HeroDrawReq"), 1);
  server.game().silent = false;
  ASSERT_TRUE(until([&] { return Net::Connection::socket() != line; }));
  frames(3);
  open("招募十次");
  EXPECT_EQ(std::ranges::count(log, "发送消息：HeroDrawReq"), 2);
}
