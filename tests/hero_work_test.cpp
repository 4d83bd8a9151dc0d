// Heroes at work: who may go where, what they change there, and the windows that send, show and sell them.
#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroWorking.h"
#include "hero/heroCard.h"
#include "hero/heroCellNode.h"
#include "server/heroes.h"
#include "server/items.h"
#include "server/workers.h"
#include "tests/support/spending.h"

using Type = BuildingType;

class HeroWork : public InTown {
 protected:
  static constexpr int farmer = 101, cook = 102, mechanic = 103, tailor = 105, scientist = 107, doctor = 109;
  static constexpr int flour = 4001, wheatSeed = 1001;

  // Their ids are counted from 1.
  HeroInfo& comes(int model, int star = 1, int level = 1) {
    Reply reply(server);
    hire(player, model, 1, reply);
    Roster& heroes = player.of<Roster>();
    heroes.favors[model].set_level(level);
    HeroInfo& hero = heroes.all.rbegin()->second;
    hero.set_star(star);
    return hero;
  }
  void open(const auto& button) {
    click(button);
    frames(1);
  }
  static int one(int type) { return UBuildingManager::buildingforTypeDic.at(type)->id; }
  void enterFactory(int type) {
    MainButtonUi::_instance->openFactory(UBuildingManager::building(one(type)), nullptr);
    frames(2);
  }
  void sends(int hero, int building) {
    protocol::HeroEnterBuildingReq request;
    request.set_heroid(hero);
    request.set_buildingid(building);
    Net::send(request);
    frames(0.3f);
  }
  int workplace(int hero) { return player.of<Roster>().all.at(hero).buildingid(); }
  long logged(const std::string& text) {
    return std::ranges::count_if(log, [&](const std::string& line) { return line.find(text) != line.npos; });
  }
  static std::string text(const std::string& name) { return seen(name)->get<Text>()->text(); }
};

TEST_F(HeroWork, AHeroIsSentToAFactoryAndCalledBack) {
  const int mill = one(Type::shipinjiagongchang);
  comes(mechanic, 3);
  comes(farmer);
  enterFactory(Type::shipinjiagongchang);
  open("btnWorkSite");
  frames(1);
  picture("work_heroes");
  EXPECT_EQ(text("workers"), "岗位 0/5");
  open("派遣");
  picture("work_sent");
  EXPECT_EQ(workplace(1), mill);
  EXPECT_TRUE(seen("调离"));
  EXPECT_EQ(text("workers"), "岗位 1/5");
  const std::string question = "发送消息：HeroRelationBuildingReq";
  const long asked = logged(question);
  EXPECT_GT(asked, 0);
  frames(3);
  EXPECT_EQ(logged(question), asked) << "nobody asks without end";

  open("close");
  EXPECT_EQ(seen("heroImage")->get<Image>()->sprite, AssetsManager::LoadHeroHeadSprite("TX_mechanic"));
  open("btnWorkSite");
  frames(1);
  open("调离");
  EXPECT_EQ(workplace(1), 0);
  EXPECT_TRUE(seen("派遣"));
}

// The filter hides him; his pane goes on telling the truth.
TEST_F(HeroWork, AHiddenHeroIsSentAndCalledBack) {
  const int mill = one(Type::shipinjiagongchang);
  comes(mechanic);
  comes(farmer);
  enterFactory(Type::shipinjiagongchang);
  open("btnWorkSite");
  open(Ref<SceneObject>(HeroWorking::instance->object().inChildren<heroCellNode>().at(0)->object()));
  const int chosen = HeroWorking::instance->curryHeroMessage->info->id();
  open("筛选");
  for (const char* rank : {"优秀", "稀有", "传奇"}) click(*seen(rank)->parent());
  open("确定");
  ASSERT_TRUE(HeroWorking::instance->object().inChildren<heroCellNode>().empty());
  open("派遣");
  EXPECT_EQ(workplace(chosen), mill);
  open("调离");
  EXPECT_EQ(workplace(chosen), 0);
  EXPECT_TRUE(seen("派遣"));
}

TEST_F(HeroWork, WhoWorksElsewhereIsMovedOnlyIfThePlayerWantsIt) {
  const int mill = one(Type::shipinjiagongchang), feed = one(Type::siliaochang);
  comes(mechanic);
  sends(1, feed);
  enterFactory(Type::shipinjiagongchang);
  open("btnWorkSite");
  frames(1);
  open("派遣");
  picture("work_elsewhere");
  ASSERT_TRUE(seen("角色工作中"));
  open("取消");
  EXPECT_EQ(workplace(1), feed);
  open("派遣");
  open("确定");
  EXPECT_EQ(workplace(1), mill);
}

TEST_F(HeroWork, NoPortraitLiesOverAButton) {
  for (int model = farmer; model <= 112; ++model) comes(model);
  enterFactory(Type::shipinjiagongchang);
  open("btnWorkSite");
  for (const heroCellNode* cell : HeroWorking::instance->object().inChildren<heroCellNode>()) {
    open(Ref<SceneObject>(cell->object()));
    const Ref<SceneObject> button = seen("places");
    const Rect face = button->worldRect();
    for (const float height : {0.1f, 0.5f, 0.9f}) {
      const Vec2 at = button->inParents<Canvas>()->toScreen({face.center().x, face.y + face.h * height});
      EXPECT_EQ(pressTaker(Input::topmost(at)), button) << text("heroName") << " at " << height;
    }
  }
}

// The places of a building, with the bond between those who work there.
TEST_F(HeroWork, FriendsWorkBetterTogether) {
  const int mill = one(Type::shipinjiagongchang);
  for (const int hero : {mechanic, tailor, doctor, farmer}) comes(hero);
  enterFactory(Type::shipinjiagongchang);
  open("btnWorkSite");
  frames(1);
  open("工作间");
  picture("work_places_empty");
  click("add");
  frames(0.5f);
  picture("work_candidates");
  for (int i = 0; i < 3; ++i) {
    click(HeroWorking::instance->object().inChildren<heroCard>().at(0)->dispatch->object());
    frames(1);
  }
  EXPECT_EQ(text("relationSkillTip"), "丰收的味道") << "the farmer is left";
  open("close");
  picture("work_places");
  EXPECT_EQ(skillsFor(player, mill).speed, 200 + 500 + 100);
  EXPECT_THAT(text("relationSkillTip"), testing::HasSubstr("7%"));
}

TEST_F(HeroWork, TheServerSendsNobodyToWhereHeCannotWork) {
  const int mill = one(Type::shipinjiagongchang);
  for (const int hero : {mechanic, mechanic, tailor, doctor, farmer, cook, scientist}) comes(hero);
  Player& neighbourhood = *resident(server, neighbour);
  const int foreign = neighbourhood.of<Standing>().buildings.begin()->first;
  for (const int building : {0, -1, 999999, foreign, one(Type::gengdi), one(Type::cangku)}) {
    sends(1, building);
    EXPECT_EQ(workplace(1), 0) << building;
  }
  for (int hero = 1; hero <= 7; ++hero) sends(hero, mill);
  EXPECT_EQ(workplace(2), 0) << "one of a kind";
  EXPECT_EQ(workplace(6), mill);
  EXPECT_EQ(workplace(7), 0) << "there are five places";
}

TEST_F(HeroWork, WhatIsMadeTakesLessTimeAndTeachesMore) {
  const int mill = one(Type::shipinjiagongchang), field = one(Type::gengdi);
  comes(mechanic, 5, 10);  // half as much experience again, and a tenth of the time
  comes(farmer, 5, 10);    // a fifth, for fields
  player.of<Bag>().items[wheatSeed].num = 100;
  const auto make = [&](int building, int recipe) {
    protocol::BuildingSynthesisReq request;
    request.set_buildingid(building);
    request.set_index(1);
    request.set_synthesisid(recipe);
    Net::send(request);
    frames(0.3f);
  };
  constexpr int daily = 500;  // what the day's present saves
  const auto takes = [](const protocol::SynthesisData& job) { return job.endtime() - job.starttime(); };
  make(mill, flour);
  make(mill, flour);
  EXPECT_EQ(takes(UBuildingManager::building(mill)->factoryData->synthesisdata()),
            30000 * (10000 - daily) / 10000);
  sends(1, mill);
  sends(2, mill);
  frames(29);
  const auto& told = *UBuildingManager::building(mill)->factoryData;
  ASSERT_EQ(told.finishlist_size(), 1);
  EXPECT_EQ(told.finishlist(0).exp(), 5) << "3 and a half of it";
  EXPECT_EQ(takes(told.synthesisdata()), 30000 * (10000 - daily - 1000) / 10000);
  EXPECT_EQ(skillsFor(player, field).speed, 2000) << "fields are looked after from anywhere";
  EXPECT_EQ(skillsFor(player, one(Type::siliaochang)).speed, 0);
}

TEST_F(HeroWork, SomethingExtraIsBroughtNowAndThen) {
  const int weaving = 103, hour = 3600'000;
  const int shop = player.of<Standing>().add({.type = weaving}), mill = one(Type::shipinjiagongchang);
  HeroInfo &lucky = comes(tailor, 5), &curious = comes(scientist);
  Reply reply(server);
  sendTo(player, lucky, shop, reply);
  sendTo(player, curious, mill, reply);
  int more = 0;
  for (int i = 0; i < 3000; ++i) more += workersBring(player, shop, flour, server.millis())[flour];
  EXPECT_NEAR(more, 3000 * 0.12, 110);
  const int field = one(Type::gengdi);
  EXPECT_TRUE(workersBring(player, field, flour, server.millis()).empty());
  int found = 0;
  for (const auto& [item, count] : workersBring(player, field, flour, server.millis() + hour)) found += count;
  EXPECT_EQ(found, 3600 / 580);
  EXPECT_TRUE(workersBring(player, field, flour, server.millis() + hour).empty());

  int64_t now = server.millis() + hour;
  const auto findsAfter = [&](int hours) {
    int all = 0;
    now += int64_t(hours) * hour;
    for (const auto& [item, count] : workersBring(player, field, flour, now)) all += count;
    return all;
  };
  EXPECT_NEAR(findsAfter(28), 28 * 3600 / 580, 1) << "from one evening to the next night";
  EXPECT_EQ(findsAfter(30 * 24), 30 * 3600 / 580) << "no warehouse has room for a month's";
}

TEST_F(HeroWork, HeroesAreRaisedAndSoldFromTheirCards) {
  comes(farmer);
  comes(farmer);
  comes(cook, 3);
  comes(mechanic);
  sends(4, one(Type::shipinjiagongchang));
  open("伙伴");
  open("管理");
  picture("hero_cards");
  open("田小满");
  EXPECT_TRUE(seen("提升星级"));
  open("close");
  open("编辑");
  open("自动选择");
  picture("hero_sale");
  EXPECT_EQ(text("transferPrice"), "400") << "neither the skilled one nor the one at work";
  click("田小满");
  EXPECT_EQ(text("transferPrice"), "200");
  click("田小满");
  const double coins = player.of<Bag>().count(Bag::Coin);
  open("出售");
  picture("hero_sale_question");
  open("取消");
  EXPECT_EQ(HeroManagerPlus::heroInfos.size(), 4u);
  open("出售");
  open("确定");
  EXPECT_EQ(player.of<Bag>().count(Bag::Coin), coins + 400);
  EXPECT_EQ(HeroManagerPlus::heroInfos.size(), 2u);
  open("调离");
  EXPECT_EQ(workplace(4), 0);
  picture("hero_sold");
  open("close");
  EXPECT_EQ(text("heroName"), "罗大勺") << "nobody who is gone";
}

TEST_F(HeroWork, OneSaleFollowsAnother) {
  comes(farmer);
  comes(mechanic);
  for (const char* button : {"伙伴", "管理", "编辑"}) open(button);
  for (const char* hero : {"田小满", "铁师傅"}) {
    open(hero);
    open("出售");
    open("确定");
    EXPECT_FALSE(seen(hero));
  }
  EXPECT_TRUE(player.of<Roster>().all.empty());
}

TEST_F(HeroWork, WhoIsMarkedForSaleStaysSoWhileAnotherIsCalledBack) {
  comes(farmer);
  comes(cook);
  comes(mechanic);
  sends(3, one(Type::shipinjiagongchang));
  for (const char* button : {"伙伴", "管理", "编辑", "田小满", "罗大勺", "调离"}) open(button);
  EXPECT_EQ(workplace(3), 0);
  EXPECT_EQ(text("transferPrice"), "400");
  player.of<Roster>().all.erase(2);
  push(protocol::HeroInfoDeleteRes());
  frames(1);
  open("出售");
  EXPECT_TRUE(seen("是否出售这1位伙伴？\n卖出后就找不回来了"));
  open("确定");
  EXPECT_EQ(player.of<Roster>().all.size(), 1u);
  for (const auto& [away, back] : {std::pair{"退出编辑", "编辑"}, {"种植", "全部"}}) {
    open("铁师傅");
    EXPECT_EQ(text("transferPrice"), "200");
    open(away);
    open(back);
    EXPECT_EQ(text("transferPrice"), "0") << "he begins anew";
  }
}

TEST_F(HeroWork, AllKindsAndTheirBondsCanBeLookedUp) {
  comes(cook, 2);
  comes(cook);
  sends(1, one(Type::shipinjiagongchang));
  open("伙伴");
  open("图鉴");
  picture("hero_models");
  EXPECT_EQ(text("buildingname"), "食品加工厂");
  open("铁师傅");
  EXPECT_TRUE(seen("还没有招募到这位伙伴"));
  EXPECT_EQ(text("cardRelationName"), "叮叮当当");
  open("close");
  open("默契");
  open("湖边的约定");
  picture("hero_bonds");
  EXPECT_TRUE(seen("三位成员都达到3星"));
}

static void openWorkingSite(SpendsOnce& town, std::initializer_list<int> heroes) {
  Reply reply(town.server);
  for (const int hero : heroes) hire(town.player, hero, 1, reply);
  MainButtonUi::_instance->openWorkingSite(UBuildingManager::buildingforTypeDic.at(Type::shipinjiagongchang));
  town.frames(2);
}
static void openStars(SpendsOnce& town, std::initializer_list<const char*> way) {
  Reply reply(town.server);
  hire(town.player, 102, 1, reply);
  town.command("item 24102 100");
  for (const char* button : way) {
    town.click(button);
    town.frames(1);
  }
}

INSTANTIATE_TEST_SUITE_P(
    Heroes, SpendsOnce,
    testing::Values(SpendingButton{"SendToWork", MSG::HeroEnterBuildingReq,
                                   [](SpendsOnce& town) { openWorkingSite(town, {103}); }, "派遣"},
                    SpendingButton{"FillAPlace", MSG::HeroEnterBuildingReq,
                                   [](SpendsOnce& town) {
                                     openWorkingSite(town, {103, 105, 109});
                                     town.click("工作间");
                                     town.frames(1);
                                     town.click("add");
                                     town.frames(1);
                                   },
                                   "派遣",
                                   [](SpendsOnce& town) {
                                     const SceneObject& site = HeroWorking::instance->object();
                                     town.click(site.inChildren<heroCard>().at(0)->dispatch->object());
                                   }},
                    SpendingButton{"RaiseAStar", MSG::HeroStarUpgradeReq,
                                   [](SpendsOnce& town) { openStars(town, {"伙伴", "升星"}); }, "confirm"},
                    SpendingButton{"RaiseAStarFromTheCards", MSG::HeroStarUpgradeReq,
                                   [](SpendsOnce& town) { openStars(town, {"伙伴", "管理", "罗大勺"}); },
                                   "btnUpgrade"}),
    SpendsOnce::name);
